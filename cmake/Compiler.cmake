# A newer compiler warns of more, but whoever only wants to play needn't care.
add_compile_options(-Wall -Wextra $<$<NOT:$<CONFIG:Release>>:-Werror> -Wno-missing-field-initializers -Wno-overloaded-virtual)
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")

if(CHECKED)
    add_compile_options(-Wdeprecated-this-capture) # by default only since Clang 19
    add_compile_options(-O0 -gline-tables-only -fsanitize=address,undefined -fno-sanitize-recover=undefined
        -fno-omit-frame-pointer -fsanitize-blacklist=${CMAKE_SOURCE_DIR}/cmake/sanitizer-exceptions.txt)
    add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE AND CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp" -fdebug-compilation-dir=.)
    add_compile_options($<$<CONFIG:Debug>:-fdebug-prefix-map=../../=>) # a debugger starts at the root
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/compile)
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()
