# The application package is made from content/ by the packer, as part of the build. It is the same for every preset, so
# only one packs at a time. The stamp is as old as the beginning: what is edited meanwhile is packed the next time.
add_executable(pack tools/pack.cpp)
target_link_libraries(pack PRIVATE packer leaks)

set(PACKAGE ${CMAKE_SOURCE_DIR}/build/package)
file(GLOB_RECURSE content_sources CONFIGURE_DEPENDS content/*)
add_custom_command(
    OUTPUT ${CMAKE_BINARY_DIR}/content.stamp
    COMMAND flock ${CMAKE_SOURCE_DIR} sh -c
        [[touch "$1.begun" && "$0" --report content "$2" "$2-cache" && mv "$1.begun" "$1"]]
        $<TARGET_FILE:pack> ${CMAKE_BINARY_DIR}/content.stamp ${PACKAGE}
    DEPENDS pack settings.json ${content_sources}
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    COMMENT "Packing content/"
    VERBATIM)
add_custom_target(content DEPENDS ${CMAKE_BINARY_DIR}/content.stamp)

# The same game with 20 000 items, for tests of size.
add_custom_target(large_content
    COMMAND pack --large content ${CMAKE_SOURCE_DIR}/build/package-large ${CMAKE_SOURCE_DIR}/build/package-cache
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    VERBATIM)
