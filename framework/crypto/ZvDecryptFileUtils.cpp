/*
 * Replaces the engine's file utilities with a variant whose byte reads pass through the inverse of
 * the scramble.
 */
#include "framework/crypto/ZvDecryptFileUtils.h"

#include "engine/core/Log.h"

bool ZvDecryptFileUtils::install(const Settings::AssetScramble& settings)
{
    const auto scramble = AssetScramble::create(settings);
    if (!scramble) {
        engine::Log::write(engine::Log::Error, "files", "the asset key or its numbers are unusable");
        return false;
    }

    std::unique_ptr<ZvDecryptFileUtils> files(new ZvDecryptFileUtils(*scramble));
    // The folders are copied before the new object takes the place of the present one. Empty ones
    // are skipped, so the new object keeps what it has.
    const engine::Files& before = engine::Files::get();
    if (!before.packageRoot().empty()) files->setPackageRoot(before.packageRoot());
    if (!before.writablePath().empty()) files->setWritablePath(before.writablePath());
    files->setSearchPaths(before.searchPaths());
    engine::Files::install(std::move(files));
    return true;
}

engine::Bytes ZvDecryptFileUtils::read(const std::string& name)
{
    engine::Bytes bytes = Files::read(name);
    scramble_.unscramble(bytes);
    return bytes;
}
