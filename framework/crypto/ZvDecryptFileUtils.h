#pragma once

#include "engine/data/Files.h"
#include "framework/crypto/AssetScramble.h"

// The game's file utilities: reading a whole file as bytes undoes the scramble of packaged files, so tables, layouts
// and pictures may be stored either way. Files read as text or raw come as they are stored.
class ZvDecryptFileUtils : public engine::Files {
public:
    // Takes the place of the present file utilities and keeps their folders and search paths. Call it before other
    // threads read files. False, and nothing changes, for settings that no scramble can be made from.
    static bool install(const Settings::AssetScramble& settings);

    engine::Bytes read(const std::string& name) override;

private:
    explicit ZvDecryptFileUtils(const AssetScramble& scramble) : scramble_(scramble) {}

    AssetScramble scramble_;
};
