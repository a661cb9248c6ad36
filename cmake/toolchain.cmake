set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)

set(CMAKE_CXX_SCAN_FOR_MODULES OFF)

try_run(temporaries_result temporaries_built SOURCES ${CMAKE_CURRENT_LIST_DIR}/awaited_temporaries.cpp CXX_STANDARD 20)
if(NOT temporaries_built OR NOT temporaries_result EQUAL 0)
	message(FATAL_ERROR
		"${CMAKE_CXX_COMPILER} cannot be trusted with coroutines: beside a co_await it copies temporaries bit by bit or "
		"destroys them twice, as g++ 12 does, and the game would corrupt its memory. Use clang 19 or later: delete "
		"${PROJECT_BINARY_DIR} and run ./play, or set CXX=clang++-19.")
endif()

if(NOT CMAKE_BUILD_TYPE)
	set(CMAKE_BUILD_TYPE Release CACHE STRING "" FORCE)
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g${ZUV_DEBUG_INFO} -DNDEBUG")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g${ZUV_DEBUG_INFO} -D_GLIBCXX_ASSERTIONS")

# No fused multiply-add: a seed must mean the same match on every processor.
# FIELDS cannot know whether it overrides. A precompiled header needs -pthread in all of its users or in none.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wno-inconsistent-missing-override -pthread -ffp-contract=off)

if(ZUV_DEBUG_LOG)
	add_compile_definitions(QM_DEBUG)
endif()

if(ZUV_SANITISE)
	add_compile_options(-Og -fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
	add_link_options(-fsanitize=address,undefined)
endif()

if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
	# libstdc++ 12 calls a deprecated function of its own in stable_sort.
	add_compile_options("SHELL:-Xclang -fno-pch-timestamp" -Wno-deprecated-declarations)
endif()

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
	# Without this leave, ccache passes over whatever uses a precompiled header. CCACHE_DEPEND spares it the preprocessor,
	# a quarter of the first build, and CCACHE_PCH_EXTSUM the reading of 60 MB for each file: see zuv_precompile.
	set(CMAKE_CXX_COMPILER_LAUNCHER
		env CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
	add_link_options(-fuse-ld=mold)
endif()
