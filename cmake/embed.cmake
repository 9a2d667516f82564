# cmake -DFOLDER=... -DOUTPUT=... -P embed.cmake: writes a source file that holds all shaders below the folder.
file(GLOB_RECURSE files RELATIVE ${FOLDER} ${FOLDER}/*.glsl)
set(text "#include \"engine/drawing/gpu/shader_files.h\"\n\nconst std::vector<Engine::ShaderFile> Engine::shaderFiles = {\n")
foreach(file ${files})
    file(READ ${FOLDER}/${file} source)
    string(REGEX REPLACE "\\.glsl$" "" name ${file})
    string(APPEND text "{\"${name}\", R\"glsl(${source})glsl\"},\n")
endforeach()
file(WRITE ${OUTPUT} "${text}};\n")
