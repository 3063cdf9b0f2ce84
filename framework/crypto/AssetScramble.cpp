/*
 * Masks file bytes by exclusive or and marks the result with a trailer. The settings are checked
 * before an object exists, the constructor then derives the table from the key, and both
 * directions run the same mask, as applying it twice restores the bytes.
 */
#include "framework/crypto/AssetScramble.h"

#include <algorithm>

namespace {
constexpr std::array<unsigned char, 3> trailer{0xAF, 0x5A, 0x76};
}

std::optional<AssetScramble> AssetScramble::create(const Settings::AssetScramble& settings)
{
    const int size = std::tuple_size_v<decltype(table_)>;
    const auto fits = [](int modulus) { return modulus >= 1 && modulus <= size; };
    if (settings.key.empty() || !fits(settings.tableModulus) || !fits(settings.maskModulus)) return std::nullopt;
    if (!fits(settings.periodBase) || !fits(settings.periodSpan)) return std::nullopt;
    // The longest period is base + span - 1, as the remainder goes up to span - 1: base 200 with
    // span 57 just reaches 256.
    if (settings.periodBase + settings.periodSpan - 1 > size) return std::nullopt;
    return AssetScramble(settings);
}

AssetScramble::AssetScramble(const Settings::AssetScramble& settings)
    : maskModulus_(settings.maskModulus), periodBase_(settings.periodBase), periodSpan_(settings.periodSpan)
{
    int sum = settings.start;
    for (std::size_t i = 0; i < table_.size(); ++i) {
        sum += static_cast<signed char>(settings.key[i % settings.key.size()]);
        table_[i] = static_cast<unsigned char>(sum % settings.tableModulus);
    }
}

bool AssetScramble::hasTrailer(const std::vector<unsigned char>& bytes)
{
    // The size is tested first, as stepping back three bytes from the end of a shorter vector is
    // invalid.
    return bytes.size() >= trailer.size() && std::equal(trailer.begin(), trailer.end(), bytes.end() - trailer.size());
}

void AssetScramble::scramble(std::vector<unsigned char>& bytes) const
{
    applyMask(bytes);
    bytes.insert(bytes.end(), trailer.begin(), trailer.end());
}

void AssetScramble::unscramble(std::vector<unsigned char>& bytes) const
{
    if (!hasTrailer(bytes)) return;
    bytes.erase(bytes.end() - trailer.size(), bytes.end());
    applyMask(bytes);
}

void AssetScramble::applyMask(std::vector<unsigned char>& bytes) const
{
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        // With base 3 and span 2, byte 4 has period 3 and takes table entry 1.
        const std::size_t period = periodBase_ + i % periodSpan_;
        bytes[i] ^= static_cast<unsigned char>((table_[i % period] + i) % maskModulus_);
    }
}
