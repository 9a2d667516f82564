# The files that a picture names: the shared style, and its neighbours.
function(files_of_picture picture result)
    cmake_path(GET picture PARENT_PATH folder)
    file(STRINGS ${picture} uses REGEX "href=\"[^#\"]")
    string(REGEX MATCHALL "href=\"[^#\"]+" uses "${uses}")
    list(TRANSFORM uses REPLACE "href=\"" "${folder}/")
    list(TRANSFORM uses REPLACE ".*/style\\.xml$" "${CMAKE_SOURCE_DIR}/content/art/style.xml")
    set(${result} ${uses} PARENT_SCOPE)
endfunction()

# part_of_content(target files...): the steps that follow wait for the target, and run again when one of the files changes.
function(part_of_content target)
    set_property(GLOBAL APPEND PROPERTY content_targets ${target})
    set_property(GLOBAL APPEND PROPERTY content_files ${ARGN})
endfunction()

# built_content(target folder): what programs read in place of the folder, at the same place below the build. Art is
# drawn from SVG by tools/draw; sounds are made by tools/make_sound; everything else is linked.
function(built_content target folder)
    set(from ${CMAKE_SOURCE_DIR}/${folder})
    set(to ${CMAKE_BINARY_DIR}/${folder})
    file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${from} ${from}/*)
    file(GLOB_RECURSE left_over RELATIVE ${to} ${to}/*)
    set(made "")
    foreach(file ${files})
        cmake_path(GET file PARENT_PATH parent)
        file(MAKE_DIRECTORY ${to}/${parent})
        if(file MATCHES "\\.svg$")
            cmake_path(REPLACE_EXTENSION file png OUTPUT_VARIABLE picture)
            files_of_picture(${from}/${file} uses)
            add_custom_command(OUTPUT ${to}/${picture} DEPENDS ${from}/${file} ${uses} tools/draw
                COMMAND ${CMAKE_SOURCE_DIR}/tools/draw ${from}/${file} ${to}/${picture})
            list(APPEND made ${to}/${picture})
            list(REMOVE_ITEM left_over ${picture})
        elseif(file MATCHES "\\.(sox|abc)$")
            cmake_path(REPLACE_EXTENSION file ogg OUTPUT_VARIABLE sound)
            add_custom_command(OUTPUT ${to}/${sound} DEPENDS ${from}/${file} tools/make_sound
                COMMAND ${CMAKE_SOURCE_DIR}/tools/make_sound ${from}/${file} ${to}/${sound})
            list(APPEND made ${to}/${sound})
            list(REMOVE_ITEM left_over ${sound})
        else()
            file(CREATE_LINK ${from}/${file} ${to}/${file} SYMBOLIC)
            list(REMOVE_ITEM left_over ${file})
            set_property(GLOBAL APPEND PROPERTY content_files ${from}/${file})
        endif()
    endforeach()
    foreach(file ${left_over})
        file(REMOVE ${to}/${file})
    endforeach()
    add_custom_target(${target} ALL DEPENDS ${made})
    part_of_content(${target} ${made})
endfunction()

# packed_levels(target folder): the levels in packs, as the game reads them. It needs the program that packs them.
function(packed_levels target folder)
    file(GLOB_RECURSE levels CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.json)
    set(packs ${CMAKE_BINARY_DIR}/content/resources/LevelPacks/SagaPack1.zip)
    add_custom_command(OUTPUT ${packs} DEPENDS ${levels} pack_levels
        COMMAND pack_levels ${CMAKE_SOURCE_DIR}/${folder} ${CMAKE_BINARY_DIR}/content)
    add_custom_target(${target} ALL DEPENDS ${packs})
    part_of_content(${target} ${packs})
endfunction()

# made_content(target COMMAND program arguments... DEPENDS files...): a program that adds to the build's copy of the
# content, once the pictures in it are drawn. A folder that it makes in `bundles/` becomes a bundle, and the SVG in it is
# drawn; a file that it puts into `delivered/` is delivered by the server. It removes what it no longer makes.
function(made_content target)
    cmake_parse_arguments(MADE "" "" "COMMAND;DEPENDS" ${ARGN})
    set(content ${CMAKE_BINARY_DIR}/content)
    list(GET MADE_COMMAND 0 program)
    get_property(files GLOBAL PROPERTY content_files)
    get_property(targets GLOBAL PROPERTY content_targets)
    add_custom_command(OUTPUT ${content}/${target}.made DEPENDS ${program} ${MADE_DEPENDS} ${files} VERBATIM
        COMMAND ${MADE_COMMAND}
        COMMAND ${CMAKE_SOURCE_DIR}/tools/draw_folder ${content}/bundles
        COMMAND ${CMAKE_COMMAND} -E touch ${content}/${target}.made)
    add_custom_target(${target} ALL DEPENDS ${content}/${target}.made)
    add_dependencies(${target} ${targets})
    part_of_content(${target} ${content}/${target}.made)
endfunction()

# shipped_content(target): the last step, after all others: the build settings, the hashes and the bundles in the build's
# copy of the content, and the folder `delivered/` beside it.
function(shipped_content target)
    set(settings ${CMAKE_BINARY_DIR}/content/resources/gameConfig.json)
    get_property(files GLOBAL PROPERTY content_files)
    get_property(targets GLOBAL PROPERTY content_targets)
    add_custom_command(OUTPUT ${settings} DEPENDS ${files} pack_content
        COMMAND pack_content ${CMAKE_BINARY_DIR}/content ${CMAKE_BINARY_DIR}/delivered
        COMMAND chmod -R a+rX ${CMAKE_BINARY_DIR}/content ${CMAKE_BINARY_DIR}/delivered) # our programs write for one user
    add_custom_target(${target} ALL DEPENDS ${settings})
    add_dependencies(${target} ${targets})
endfunction()
