add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -Wno-overloaded-virtual)
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")

if(CHECKED)
    add_compile_options(-O0 -gline-tables-only -fsanitize=address,undefined -fno-sanitize-recover=undefined
        -fno-omit-frame-pointer -fsanitize-blacklist=${CMAKE_SOURCE_DIR}/cmake/sanitizer-exceptions.txt)
    add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE AND CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    # What ccache needs to know to work with precompiled headers.
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()
