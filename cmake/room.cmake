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

    add_library(${target} STATIC ${sources})
    target_include_directories(${target} PUBLIC ${visible})
    target_link_libraries(${target} PUBLIC ${ROOM_LINKS} PRIVATE ${ROOM_PRIVATE_LINKS})
    if(EXISTS ${CMAKE_SOURCE_DIR}/${name}/precompiled.h)
        target_precompile_headers(${target} PRIVATE ${CMAKE_SOURCE_DIR}/${name}/precompiled.h)
    endif()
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
