# Every .cpp file directly in the folders, which are named relative to the root given.
function(zuv_sources result root)
	list(TRANSFORM ARGN PREPEND ${root}/)
	list(TRANSFORM ARGN APPEND /*.cpp)
	file(GLOB files CONFIGURE_DEPENDS ${ARGN})
	set(${result} ${files} PARENT_SCOPE)
endfunction()

# zuv_precompile(name HEADERS header... USES library...)
#
# Headers that (nearly) every file of a library includes, compiled once. What is declared after this call starts from them.
# A file still names each header that it uses.
function(zuv_precompile name)
	cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "HEADERS;USES")
	file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
	add_library(${name} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}.cpp)
	target_link_libraries(${name} PRIVATE ${arg_USES})
	target_precompile_headers(${name} PRIVATE ${arg_HEADERS})
	set(ZUV_PRECOMPILED ${name} PARENT_SCOPE)

	# ccache takes the sum beside it for the precompiled header.
	set(header ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx${CMAKE_PCH_EXTENSION})
	add_custom_command(
		OUTPUT ${header}.sum DEPENDS ${header} VERBATIM
		COMMAND ${CMAKE_COMMAND} -E sha256sum ${header} > ${header}.sum)
	add_custom_target(${name}_sum DEPENDS ${header}.sum)
endfunction()

# The target starts from the latest zuv_precompile.
function(zuv_use_precompiled target)
	target_precompile_headers(${target} REUSE_FROM ${ZUV_PRECOMPILED})
	add_dependencies(${target} ${ZUV_PRECOMPILED}_sum)
endfunction()

set(ZUV_STANDARD_HEADERS
	<algorithm> <array> <chrono> <cmath> <coroutine> <deque> <filesystem> <functional> <map> <memory> <optional>
	<ranges> <set> <span> <sstream> <stdexcept> <string> <unordered_map> <variant> <vector> <fmt/format.h>)

# zuv_library(name FOLDERS folder... USES library...)
#
# Programs get a library's object files, not an archive: the linker would drop the files that only
# register kinds, and a use of a layer above would go unnoticed.
#
# With ZUV_GROUPS, libraries that are declared while ZUV_SETTLED is on compile eight files at a time, which takes less than half
# the processor's time: headers are read and templates made once for all of them.
function(zuv_library name)
	cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "FOLDERS;USES")
	zuv_sources(files ${CMAKE_CURRENT_SOURCE_DIR} ${arg_FOLDERS})
	add_library(${name} INTERFACE)
	target_include_directories(${name} INTERFACE ${CMAKE_CURRENT_SOURCE_DIR})
	target_link_libraries(${name} INTERFACE ${arg_USES})
	set(reach ${arg_FOLDERS})
	foreach(library ${arg_USES})
		if(TARGET ${library})
			get_property(below TARGET ${library} PROPERTY ZUV_REACH)
			list(APPEND reach ${below})
		endif()
	endforeach()
	list(REMOVE_DUPLICATES reach)
	set_target_properties(${name} PROPERTIES ZUV_FOLDERS "${arg_FOLDERS}" ZUV_REACH "${reach}")
	list(JOIN reach " " reach)
	foreach(folder ${arg_FOLDERS})
		set_property(GLOBAL APPEND_STRING PROPERTY ZUV_LAYERS "${folder} ${reach}\n")
	endforeach()
	if(files)
		add_library(${name}_objects OBJECT ${files})
		set(targets ${name}_objects)
		if(ZUV_GROUPS AND ZUV_SETTLED)
			zuv_group(${name}_objects ${files})
			# Not built: it gives each file its own entry in compile_commands.json, for clangd.
			add_library(${name}_single OBJECT EXCLUDE_FROM_ALL ${files})
			list(APPEND targets ${name}_single)
		endif()
		foreach(target ${targets})
			target_include_directories(${target} PRIVATE ${CMAKE_CURRENT_SOURCE_DIR})
			target_link_libraries(${target} PRIVATE ${arg_USES})
			zuv_use_precompiled(${target})
		endforeach()
		target_link_libraries(${name} INTERFACE $<TARGET_OBJECTS:${name}_objects>)
	endif()
endfunction()

# A file that keeps a GlobalState stays alone, as each calls it "reset". REGISTER_KINDS makes its names from the id set here.
function(zuv_group target)
	set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_BATCH_SIZE 8 UNITY_BUILD_UNIQUE_ID kindsRegistered)
	foreach(file ${ARGN})
		file(STRINGS ${file} states LIMIT_COUNT 1 REGEX "GlobalState reset")
		if(states)
			set_source_files_properties(${file} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
		endif()
	endforeach()
endfunction()

# zuv_program(name SOURCES file... USES library...)
function(zuv_program name)
	cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;USES")
	file(GLOB files CONFIGURE_DEPENDS ${arg_SOURCES})
	if(files)
		add_executable(${name} ${files})
		target_link_libraries(${name} PRIVATE ${arg_USES})
		zuv_use_precompiled(${name})
	endif()
endfunction()

add_custom_target(tests)

# zuv_test_run(name program [VARIABLE=value...])
function(zuv_test_run name program)
	add_test(NAME ${name} COMMAND ${program} --gtest_brief=1)
	set_tests_properties(${name} PROPERTIES TIMEOUT 3600 ENVIRONMENT "${ARGN}")
endfunction()

# zuv_test_shards(name program count [VARIABLE=value...])
#
# Runs the program that many times side by side, each time with a share of its tests.
function(zuv_test_shards name program count)
	foreach(shard RANGE 1 ${count})
		math(EXPR index "${shard} - 1")
		zuv_test_run(${name}_${shard} ${program} GTEST_TOTAL_SHARDS=${count} GTEST_SHARD_INDEX=${index} ${ARGN})
	endforeach()
endfunction()

# zuv_tests(name [FOLDERS folder...] [USES library...] [SHARDS count])
#
# The program <name>_tests. Without FOLDERS it holds the tests that mirror the library of that name.
# With SHARDS, its tests are dealt out to that many runs.
function(zuv_tests name)
	cmake_parse_arguments(PARSE_ARGV 1 arg "" "SHARDS" "FOLDERS;USES")
	if(NOT arg_FOLDERS)
		get_target_property(arg_FOLDERS ${name} ZUV_FOLDERS)
		list(APPEND arg_USES ${name})
	endif()
	zuv_sources(files ${CMAKE_CURRENT_SOURCE_DIR} ${arg_FOLDERS})
	if(files)
		add_executable(${name}_tests ${files})
		target_link_libraries(${name}_tests PRIVATE test_support ${arg_USES})
		zuv_use_precompiled(${name}_tests)
		add_dependencies(tests ${name}_tests)
		if(arg_SHARDS)
			zuv_test_shards(${name} ${name}_tests ${arg_SHARDS})
		else()
			zuv_test_run(${name} ${name}_tests)
		endif()
	endif()
endfunction()
