set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)

if(NOT CMAKE_BUILD_TYPE)
	set(CMAKE_BUILD_TYPE Release CACHE STRING "" FORCE)
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g${ZUV_DEBUG_INFO} -DNDEBUG")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g${ZUV_DEBUG_INFO} -D_GLIBCXX_ASSERTIONS")

# No fused multiply-add: a seed must mean the same match on every processor.
# g++ 12 warns falsely with -Wrestrict when strings are joined.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wno-restrict -ffp-contract=off)

if(ZUV_DEBUG_LOG)
	add_compile_definitions(QM_DEBUG)
endif()

if(ZUV_SANITISE)
	add_compile_options(-Og -fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
	add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
	set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
	add_link_options(-fuse-ld=mold)
endif()
