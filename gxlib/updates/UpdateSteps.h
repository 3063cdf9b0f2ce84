/*
 * Names the steps of an update and declares the function that reports them.
 */
#pragma once

#include <string>

namespace gxlib {

// The steps of an update, as analytics number them.
enum class UpdateStep {
    PackageAsked = 1,
    PackageFetched = 3,
    PackageUnpacked = 4,
    PackageNotUnpacked = 5,
    // This step and the next two must stay neighbours, since track knows them by their range: a
    // step numbered between 6 and 8 counts as one of files.
    FilesAsked = 6,
    FilesFetched = 7,
    FileFailed = 8,
    PackageDamaged = 10,
    VersionAsked = 15,
    VersionRead = 16,
    ManifestAsked = 17,
    ManifestRead = 18,
    WrongDigest = 19,
    ManagerAsked = 30,
    ManagerReady = 31,
    ManagerFailed = 32,
    VersionFailed = 33,
    ManifestFailed = 34,
    Outdated = 35,
    UpToDate = 36,
    PackageUnpacking = 37,
    PackageInstalled = 38,
    FilesInstalled = 39,
};

void track(UpdateStep step, const std::string& detail = {}, const std::string& secondDetail = {});

} // namespace gxlib
