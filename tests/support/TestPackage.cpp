/*
 * Packs the test content on the first call and returns the same folder afterwards.
 */
#include "tests/support/TestPackage.h"

#include "tools/packer/Packer.h"

#include <filesystem>
#include <gtest/gtest.h>

const std::string& testPackage()
{
    static const std::string folder = [] {
        const std::string package = std::filesystem::absolute("build/test-package");
        const packer::Outcome outcome =
            packer::pack({.sources = "tests/content", .package = package, .cache = package + "-cache"});
        // Runs once per process, so complaints fail only the test that asks first.
        for (const std::string& complaint : outcome.complaints) ADD_FAILURE() << complaint;
        return package + "/";
    }();
    return folder;
}
