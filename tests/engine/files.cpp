/*
 * Lists a folder that holds a link to itself, which must appear as a plain entry and not stop the
 * listing.
 */
#include "engine/data/Files.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::UnorderedElementsAre;

TEST(Files, AreListedBesideALinkThatLeadsNowhere)
{
    const std::string folder = testing::TempDir() + "listed/";
    // Leftovers of an earlier run would make create_symlink throw.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "inner");
    std::filesystem::create_symlink("circle", folder + "circle");
    engine::Files::get().writeText("text", folder + "inner/file");
    EXPECT_THAT(engine::Files::get().listRecursively(folder),
                UnorderedElementsAre(folder + "inner/", folder + "inner/file", folder + "circle"));
}
