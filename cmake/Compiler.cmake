add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers)

# GCC 12 takes harmless joins of strings for overlapping copies.
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    add_compile_options(-Wno-restrict -Wno-stringop-overflow -Wno-array-bounds)
    # And empty optionals for values that nobody set.
    add_compile_options($<$<CONFIG:Release>:-Wno-maybe-uninitialized>)
endif()

if(CHECKED)
    add_compile_options(-O0 -g1 -fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # What ccache needs to know to work with precompiled headers.
    set(CMAKE_PCH_INSTANTIATE_TEMPLATES OFF)
    add_compile_options(-fpch-preprocess)
    set(CCACHE ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
    set(CMAKE_C_COMPILER_LAUNCHER ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()
