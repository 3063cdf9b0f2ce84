#pragma once

#include "config/Settings.h"

#include <array>
#include <optional>
#include <vector>

// The scramble over packaged files: each byte is combined with a mask that depends on its position and the asset key,
// and a trailer of three bytes marks the file. The packer writes such files, the client's file reads undo them. An
// object never changes, so threads may share it.
class AssetScramble {
public:
    // None for settings that no scramble can be made from: without a key, with a modulus out of range or a period that
    // leaves the table.
    static std::optional<AssetScramble> create(const Settings::AssetScramble& settings);

    static bool hasTrailer(const std::vector<unsigned char>& bytes);

    void scramble(std::vector<unsigned char>& bytes) const;
    // Bytes without the trailer stay as they are.
    void unscramble(std::vector<unsigned char>& bytes) const;

private:
    explicit AssetScramble(const Settings::AssetScramble& settings);
    void applyMask(std::vector<unsigned char>& bytes) const;

    std::array<unsigned char, 256> table_{};
    std::size_t maskModulus_, periodBase_, periodSpan_;
};
