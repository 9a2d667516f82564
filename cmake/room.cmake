# compiled_together(target sources...): adds the sources to the target, those of one folder in a few groups. Most of a
# source's time goes into headers that its neighbours read too. CMake's own unity builds would mix the folders.
function(compiled_together target root)
    if(NOT COMPILE_TOGETHER)
        target_sources(${target} PRIVATE ${ARGN})
        return()
    endif()
    target_precompile_headers(${target} PRIVATE ${common_headers})
    set(folders ${ARGN})
    list(TRANSFORM folders REPLACE "/[^/]*$" "")
    list(REMOVE_DUPLICATES folders)
    foreach(folder ${folders})
        file(GLOB sources RELATIVE ${root} ${folder}/*.cpp)
        list(TRANSFORM sources REPLACE ".+" "#include \"\\0\"\n")
        list(LENGTH sources count)
        math(EXPR groups "(${count} + ${largest_group} - 1) / ${largest_group}")
        math(EXPR size "(${count} + ${groups} - 1) / ${groups}")
        file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${folder})
        foreach(group RANGE 1 ${groups})
            math(EXPR first "(${group} - 1) * ${size}")
            list(SUBLIST sources ${first} ${size} includes)
            list(JOIN includes "" text)
            set(file ${CMAKE_BINARY_DIR}/together/${name}_${group}.cpp)
            file(CONFIGURE OUTPUT ${file} CONTENT "${text}")
            target_sources(${target} PRIVATE ${file})
        endforeach()
    endforeach()
endfunction()
set(largest_group 12)
set(common_headers <algorithm> <array> <cmath> <coroutine> <deque> <functional> <map> <memory> <optional> <set> <span>
    <stdexcept> <string> <thread> <unordered_map> <unordered_set> <variant> <vector> <boost/describe.hpp>)

# room(name LINKS ... PRIVATE_LINKS ...): a library of all sources below the folder `name`.
# Includes are written from the root. Each room gets an include folder that holds nothing but a
# link to it, so a file sees the headers of the rooms that it links, and no others.
function(room name)
    cmake_parse_arguments(ROOM "" "" "LINKS;PRIVATE_LINKS" ${ARGN})
    string(REPLACE "/" "_" target ${name})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${name}/*.cpp)
    if(name STREQUAL "base")
        list(FILTER sources EXCLUDE REGEX "/base/pack/")
    endif()

    set(visible ${CMAKE_BINARY_DIR}/include/${target})
    cmake_path(GET name PARENT_PATH parent)
    file(MAKE_DIRECTORY ${visible}/${parent})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${name} ${visible}/${name} SYMBOLIC)

    add_library(${target} STATIC)
    compiled_together(${target} ${CMAKE_SOURCE_DIR} ${sources})
    target_include_directories(${target} PUBLIC ${visible})
    target_link_libraries(${target} PUBLIC ${ROOM_LINKS} PRIVATE ${ROOM_PRIVATE_LINKS})
endfunction()

# Builds the shaders below a folder into a room.
function(embed_shaders room folder)
    file(GLOB_RECURSE shaders CONFIGURE_DEPENDS ${folder}/*.glsl)
    set(source ${CMAKE_BINARY_DIR}/${room}_shaders.cpp)
    add_custom_command(OUTPUT ${source}
        COMMAND ${CMAKE_COMMAND} -DFOLDER=${CMAKE_SOURCE_DIR}/${folder} -DOUTPUT=${source}
            -P ${CMAKE_SOURCE_DIR}/cmake/embed.cmake
        DEPENDS ${shaders} cmake/embed.cmake)
    target_sources(${room} PRIVATE ${source})
endfunction()
