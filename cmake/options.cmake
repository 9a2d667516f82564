# Flags that every room shares.

# A phone and a server must compute the same board: no fused operations, no fast-math.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    add_compile_options(-Wno-subobject-linkage) # raised for coroutines with a lambda in sources compiled together
else()
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp") # or ccache finds nothing that used a precompiled header
endif()

if(CHECKED)
    add_compile_options(-Og -g1 -Werror -fno-omit-frame-pointer
        -fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all)
    # The checkers add millions of addresses. At a fixed place they need not be moved at the start of every test.
    add_link_options(-fsanitize=address,undefined -no-pie)
    add_compile_definitions(CHECKED _GLIBCXX_ASSERTIONS)
    if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
        add_compile_options(-Wno-maybe-uninitialized) # raised falsely under the checkers
    endif()
elseif(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow) # raised falsely for texts put together
endif()

find_program(MOLD mold)
if(MOLD AND NOT CMAKE_CROSSCOMPILING)
    add_link_options(-fuse-ld=mold)
endif()

# Without the sloppiness ccache stores nothing that used a precompiled header. It serves one working copy, because Clang's
# precompiled headers hold absolute paths.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
