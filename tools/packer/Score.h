#pragma once

#include "tools/packer/Outline.h"

#include <array>
#include <string>
#include <vector>

namespace packer {

// A sound as its score tells it: voices of notes, and how the whole is played.
struct Score {
    struct Note {
        float start = 0, length = 1;    // seconds
        std::vector<float> frequencies; // Hz; several sound together
        float glideTo = 0;              // Hz at the end; 0 = stays
        float strength = 1;
        std::string drum; // instead of frequencies
    };
    struct Voice {
        std::string instrument;
        float volume = 0.7f, pan = 0;
        // Changes to the instrument; below 0 = as it is.
        float attack = -1, release = -1, bright = -1, vibrato = -1;
        std::vector<Note> notes;
    };

    std::vector<Voice> voices;
    float length = 0; // seconds; of a loop: until it begins again
    bool loop = false;
    float volume = 0.8f;
    float echoTime = 0, echoStrength = 0;
    float room = 0;
};

Score readScore(const std::vector<Block>& blocks, Complaints& complaints);

constexpr int sampleRate = 44100;
// Left and right, equally long.
using Stereo = std::array<std::vector<float>, 2>;

bool isInstrument(std::string_view name);
bool isDrum(std::string_view name);
Stereo play(const Score& score);

// As an Ogg Vorbis file.
std::vector<unsigned char> encode(const Stereo& sound);

} // namespace packer
