/*
 * Computes the sound of a Score as samples for two sides. One Player takes the notes in turn, sets
 * gain_ and start_ for each and adds its samples to what is there. Echo and room then work on the
 * sum. Last, the tail of a loop is folded back to its start, the peak is scaled to the wanted
 * volume, and the quiet end of any other score is cut off. Names must pass isInstrument or isDrum
 * beforehand, because the player uses what it looks up without a check.
 */
#include "tools/packer/Score.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace packer {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// One sine of a tone, at ratio times the frequency of the note. With sustain 0 it dies away about
// as exp(-fade * time / decay): fade 3 and decay 0.9 make that a time of 0.3 s instead of 0.9 s.
struct Partial {
    float ratio, level;
    float fade = 1; // how much faster than the first it dies away
};

// Times in seconds. A plucked sound dies away by itself (`decay`); one that is held stays at `sustain`.
struct Instrument {
    std::string_view name;
    float attack, decay, sustain, release;
    float spread = 0;  // the two sides are tuned apart by this part of the frequency
    float vibrato = 0; // depth as a part of the frequency
    float breath = 0;  // noise beside the tone
    std::vector<Partial> partials;
};

// harmonics(3, 1, 0.5) gives the ratios 1, 2, 3, the levels 1, 1/2, 1/3 and the fades 1, 1.5, 2.
std::vector<Partial> harmonics(int count, float falling, float fade)
{
    std::vector<Partial> partials;
    for (int i = 1; i <= count; ++i) partials.push_back({float(i), std::pow(float(i), -falling), 1 + fade * (i - 1)});
    return partials;
}

const std::vector<Instrument>& instruments()
{
    static const std::vector<Instrument> all = {
        {"musicbox",
         0.002f,
         0.9f,
         0,
         0.7f,
         0.0004f,
         0,
         0,
         {{1, 1}, {2, 0.16f, 1.5f}, {3.01f, 0.1f, 3}, {5.93f, 0.07f, 8}}},
        {"bell",
         0.002f,
         1.8f,
         0,
         1.6f,
         0.0008f,
         0,
         0,
         {{1, 1}, {2, 0.5f, 1.3f}, {2.41f, 0.28f, 1.8f}, {3.01f, 0.22f, 2.2f}, {4.52f, 0.14f, 3.5f}, {5.33f, 0.1f, 5}}},
        {"harp", 0.003f, 1.1f, 0, 0.6f, 0.0005f, 0, 0, harmonics(9, 1.7f, 0.55f)},
        {"guitar", 0.003f, 0.8f, 0, 0.25f, 0.0007f, 0, 0, harmonics(12, 1.25f, 0.5f)},
        {"piano", 0.004f, 1.4f, 0.02f, 0.22f, 0.0006f, 0, 0, harmonics(10, 1.55f, 0.35f)},
        {"marimba", 0.002f, 0.28f, 0, 0.3f, 0, 0, 0, {{1, 1}, {3.93f, 0.22f, 3.5f}, {9.2f, 0.06f, 9}}},
        {"flute", 0.06f, 0.4f, 0.8f, 0.12f, 0, 0.004f, 0.03f, {{1, 1}, {2, 0.22f}, {3, 0.07f}, {4, 0.02f}}},
        {"whistle", 0.03f, 0.3f, 0.9f, 0.08f, 0, 0.006f, 0.01f, {{1, 1}, {2, 0.04f}}},
        {"pad", 0.5f, 1, 0.85f, 0.9f, 0.0028f, 0.001f, 0, harmonics(6, 1.9f, 0)},
        {"strings", 0.18f, 0.8f, 0.85f, 0.35f, 0.0018f, 0.0025f, 0, harmonics(10, 1.35f, 0)},
        {"bass", 0.008f, 0.7f, 0.25f, 0.12f, 0, 0, 0, {{1, 1}, {2, 0.45f, 1.6f}, {3, 0.16f, 2.5f}, {4, 0.06f, 4}}},
        {"organ",
         0.02f,
         0.3f,
         0.95f,
         0.08f,
         0.0008f,
         0.0015f,
         0,
         {{1, 1}, {2, 0.5f}, {3, 0.25f}, {4, 0.2f}, {6, 0.08f}}},
        {"noise", 0.05f, 1, 1, 0.15f, 0, 0, 0, {}},
        {"drums", 0, 0, 0, 0, 0, 0, 0, {}},
    };
    return all;
}

const Instrument* findInstrument(std::string_view name)
{
    const auto found = std::ranges::find(instruments(), name, &Instrument::name);
    return found == instruments().end() ? nullptr : &*found;
}

// The same numbers in every run.
class Noise {
public:
    explicit Noise(uint32_t seed) : state_(seed * 2654435761u + 1) {}

    float next()
    {
        state_ = state_ * 1664525u + 1013904223u;
        return static_cast<int32_t>(state_) / 2147483648.f;
    }

private:
    uint32_t state_;
};

// A filter that lets a band of frequencies through.
class Band {
public:
    Band(float frequency, float width) : q_(width) { retune(frequency); }

    // At a sixth of the sample rate f_ is 2 * sin(30°) = 1. The limit holds it there, because much
    // larger values would make the feedback grow without bound. low_ and band_ are kept, so the
    // sound runs on through a change.
    void retune(float frequency) { f_ = 2 * std::sin(pi * std::min(frequency, sampleRate / 6.f) / sampleRate); }

    float next(float input)
    {
        low_ += f_ * band_;
        band_ += f_ * (input - low_ - q_ * band_);
        return band_;
    }

private:
    float f_ = 0, q_, low_ = 0, band_ = 0;
};

struct Drum {
    std::string_view name;
    float length;                    // seconds
    float from, to, fall, tone;      // a falling tone: Hz, Hz, how fast, level
    float band, width, decay, noise; // filtered noise: Hz, width, how fast it dies, level
};

// The pitch is to + (from - to) * exp(-fall * time): the kick starts at 150 Hz and after 1/30 s is
// at 46 + 104 / e, about 84 Hz.
constexpr Drum drums[] = {
    {"kick", 0.35f, 150, 46, 30, 1, 900, 1, 90, 0.15f},
    {"tom", 0.4f, 190, 110, 14, 0.9f, 700, 1, 40, 0.1f},
    {"snare", 0.25f, 230, 170, 30, 0.45f, 2600, 1.1f, 22, 0.8f},
    {"clap", 0.22f, 0, 0, 0, 0, 1500, 0.7f, 26, 1.2f},
    {"hat", 0.08f, 0, 0, 0, 0, 7000, 0.9f, 70, 0.7f},
    {"shaker", 0.12f, 0, 0, 0, 0, 5600, 0.6f, 32, 0.6f},
    {"tick", 0.05f, 1900, 1500, 60, 0.5f, 5000, 1, 120, 0.2f},
    {"cymbal", 1.6f, 0, 0, 0, 0, 6500, 1.2f, 3.2f, 0.5f},
};

// Adds samples to both sides, the note's place among them kept by the caller.
class Player {
public:
    explicit Player(std::size_t length)
    {
        for (auto& side : sound_) side.resize(length);
    }

    void play(const Score::Voice& voice, const Score::Note& note, uint32_t seed)
    {
        // Pan moves the note along a quarter circle, so the power of both sides together stays the
        // same: in the middle each gain is cos(45°) * √2 = 1 times the level, at the far left they
        // are √2 and 0 times.
        const float angle = (std::clamp(voice.pan, -1.f, 1.f) + 1) * pi / 4, level = voice.volume * note.strength;
        gain_ = {level * std::cos(angle) * std::numbers::sqrt2_v<float>,
                 level * std::sin(angle) * std::numbers::sqrt2_v<float>};
        start_ = static_cast<std::size_t>(note.start * sampleRate);
        if (!note.drum.empty()) return playDrum(note, seed);

        // A copy, so that what the voice changes doesn't reach the next note. A negative value in
        // the voice keeps that of the instrument.
        Instrument instrument = *findInstrument(voice.instrument);
        if (voice.attack >= 0) instrument.attack = voice.attack;
        if (voice.release >= 0) instrument.release = voice.release;
        if (voice.vibrato >= 0) instrument.vibrato = voice.vibrato * 0.02f;
        // 0.5 leaves the partials as they are, 0 mutes all but the first, and 1 doubles all but
        // the first.
        const float bright = voice.bright >= 0 ? voice.bright * 2 : 1;
        for (std::size_t i = 1; i < instrument.partials.size(); ++i) instrument.partials[i].level *= bright;

        for (const float frequency : note.frequencies) {
            if (instrument.name == "noise")
                playNoise(instrument, note, frequency, seed);
            else
                playTone(instrument, note, frequency, seed);
        }
    }

    Stereo take() { return std::move(sound_); }

private:
    void add(std::size_t index, float left, float right)
    {
        index += start_;
        if (index >= sound_[0].size()) return;
        sound_[0][index] += left * gain_[0];
        sound_[1][index] += right * gain_[1];
    }

    // Loudness at a time after the start of the note.
    static float envelope(const Instrument& instrument, float time, float length)
    {
        const float attack = std::max(instrument.attack, 0.001f);
        // After the end of the note this stands still, so the release fades from the level reached
        // there, even in the middle of the attack.
        const float held = std::min(time, length);
        float level =
            instrument.sustain + (1 - instrument.sustain) * std::exp(-std::max(0.f, held - attack) / instrument.decay);
        // Half a cosine wave takes the level from 0 to full without a sudden bend.
        if (held < attack) level *= 0.5f - 0.5f * std::cos(pi * held / attack);
        // After the release time the level is down by exp(-5), to less than 1 percent, so the
        // callers stop computing samples there.
        if (time > length) level *= std::exp(-5 * (time - length) / std::max(instrument.release, 0.005f));
        return level;
    }

    void playTone(const Instrument& instrument, const Score::Note& note, float frequency, uint32_t seed)
    {
        // Very low and very high notes would otherwise stand out.
        const float loudness = std::clamp(std::pow(440 / frequency, 0.25f), 0.6f, 1.3f) * 0.3f;
        const std::size_t count = static_cast<std::size_t>((note.length + instrument.release) * sampleRate);
        // Counted in octaves, so the pitch moves evenly to the ear: from 440 to 880 Hz it is 1,
        // and halfway exp2(0.5) gives 622 Hz.
        const float glide = note.glideTo > 0 ? std::log2(note.glideTo / frequency) : 0;
        Noise noise(seed);
        Band breath(frequency * 2, 0.8f);

        // Pitch and envelope change slowly, so they are computed for short stretches; within one, each partial is a
        // point that turns around a circle.
        constexpr std::size_t stretch = 64;
        struct Turning {
            float x = 1, y = 0;
        };
        // Kept from one stretch to the next, so that each partial runs on without a jump.
        std::vector<std::array<Turning, 2>> turning(instrument.partials.size());
        float before = 0;
        for (std::size_t first = 0; first < count; first += stretch) {
            const float time = float(first + stretch) / sampleRate;
            const float level = envelope(instrument, time, note.length) * loudness;
            const float swing = std::min(1.f, time / 0.6f) * std::sin(2 * pi * 5.2f * time) * instrument.vibrato;
            const float pitch = frequency * std::exp2(glide * std::min(1.f, time / note.length)) * (1 + swing);

            std::array<std::array<float, stretch>, 2> samples{};
            for (std::size_t p = 0; p < instrument.partials.size(); ++p) {
                const Partial& partial = instrument.partials[p];
                // Partials above half the sample rate can't be represented and would come back as
                // false lower tones, so the limit stays below that.
                if (pitch * partial.ratio > 0.4f * sampleRate) continue;
                const float amount = partial.level * std::exp(-(partial.fade - 1) * time / instrument.decay);
                for (int side = 0; side < 2; ++side) {
                    // With spread 0.0028 a tone of 440 Hz is about 438.8 Hz on the left and 441.2
                    // Hz on the right.
                    const float apart = 1 + (side ? instrument.spread : -instrument.spread);
                    const float angle = 2 * pi * pitch * partial.ratio * apart / sampleRate;
                    const float c = std::cos(angle), s = std::sin(angle);
                    Turning& point = turning[p][side];
                    for (std::size_t i = 0; i < stretch; ++i) {
                        samples[side][i] += amount * point.y;
                        // Turns the point by the angle of one sample, which saves a sine per
                        // sample. The braces compute both parts from the old point before it is
                        // overwritten.
                        point = {point.x * c - point.y * s, point.x * s + point.y * c};
                    }
                    // Rounding slowly changes the distance from the centre, and with it the volume
                    // of the partial; this sets it back to 1.
                    const float length = std::hypot(point.x, point.y);
                    point = {point.x / length, point.y / length};
                }
            }
            for (std::size_t i = 0; i < stretch; ++i) {
                // Moves in a straight line and reaches level at the last i, where the next stretch
                // begins, so the volume has no steps.
                const float now = before + (level - before) * (i + 1) / stretch;
                const float air = instrument.breath > 0 ? breath.next(noise.next()) * instrument.breath : 0;
                add(first + i, now * (samples[0][i] + air), now * (samples[1][i] + air));
            }
            before = level;
        }
    }

    void playNoise(const Instrument& instrument, const Score::Note& note, float frequency, uint32_t seed)
    {
        const std::size_t count = static_cast<std::size_t>((note.length + instrument.release) * sampleRate);
        const float glide = note.glideTo > 0 ? std::log2(note.glideTo / frequency) : 0;
        Noise left(seed), right(seed + 77);
        Band bands[] = {{frequency, 0.35f}, {frequency, 0.35f}};
        for (std::size_t i = 0; i < count; ++i) {
            const float time = float(i) / sampleRate;
            if (i % 64 == 0 && glide != 0) {
                const float now = frequency * std::exp2(glide * std::min(1.f, time / note.length));
                for (Band& band : bands) band.retune(now);
            }
            const float level = envelope(instrument, time, note.length) * 0.25f;
            add(i, level * bands[0].next(left.next()), level * bands[1].next(right.next()));
        }
    }

    void playDrum(const Score::Note& note, uint32_t seed)
    {
        const Drum& drum = *std::ranges::find(drums, note.drum, &Drum::name);
        Noise noise(seed);
        Band band(drum.band, drum.width);
        float phase = 0;
        const std::size_t count = static_cast<std::size_t>(drum.length * sampleRate);
        for (std::size_t i = 0; i < count; ++i) {
            // rest falls from 1 to 0 over the drum's own length, so the drum ends in silence; the
            // length of the note plays no part.
            const float time = float(i) / sampleRate, rest = 1 - time / drum.length;
            // Summed up sample by sample, because the frequency keeps falling; multiplying the
            // current frequency by the time would give a wrong pitch.
            phase += 2 * pi * (drum.to + (drum.from - drum.to) * std::exp(-drum.fall * time)) / sampleRate;
            const float tone = drum.tone * std::sin(phase) * rest * rest;
            const float hiss = drum.noise * band.next(noise.next()) * std::exp(-drum.decay * time) * rest;
            add(i, (tone + hiss) * 0.5f, (tone + hiss) * 0.5f);
        }
    }

    Stereo sound_;
    std::array<float, 2> gain_{};
    std::size_t start_ = 0;
};

// Works in place, so an echo is echoed again: strength 0.5 gives repeats of 1/2, 1/4, 1/8. The
// shares 0.3 and 0.7 add up to 1, so strength alone decides how fast they fade, and they fade only
// below 1.
void addEcho(Stereo& sound, float time, float strength)
{
    const std::size_t delay = static_cast<std::size_t>(time * sampleRate);
    if (delay == 0 || strength <= 0) return;
    // The echoes change sides.
    for (std::size_t i = delay; i < sound[0].size(); ++i) {
        const float left = sound[0][i - delay], right = sound[1][i - delay];
        sound[0][i] += strength * (0.3f * left + 0.7f * right);
        sound[1][i] += strength * (0.7f * left + 0.3f * right);
    }
}

// The sound of a room: many dense echoes that lose their treble.
void addRoom(Stereo& sound, float amount)
{
    if (amount <= 0) return;
    for (int side = 0; side < 2; ++side) {
        const std::vector<float> dry = sound[side];
        std::vector<float> wet(dry.size());
        // Echo lines side by side, each a ring that returns what was stored line.size() samples
        // ago. Their lengths differ so that the echoes don't coincide, and the second side has 23
        // samples more, which sets the sides apart.
        for (const int delay : {1557, 1617, 1491, 1422, 1277, 1356}) {
            std::vector<float> line(delay + side * 23);
            float dull = 0;
            for (std::size_t i = 0; i < dry.size(); ++i) {
                float& stored = line[i % line.size()];
                wet[i] += stored;
                // Follows the echo sluggishly, which takes away some treble in each round; the
                // factor 0.82 below makes the rounds die away.
                dull += 0.7f * (stored - dull);
                stored = dry[i] * 0.12f + dull * 0.82f;
            }
        }
        // These work one after the other and spread each echo into many, without favouring a
        // frequency. out needs the old stored value, so it is computed first.
        for (const int delay : {225, 556, 441}) {
            std::vector<float> line(delay + side * 23);
            for (std::size_t i = 0; i < wet.size(); ++i) {
                float& stored = line[i % line.size()];
                const float out = stored - 0.5f * wet[i];
                stored = wet[i] + 0.5f * out;
                wet[i] = out;
            }
        }
        for (std::size_t i = 0; i < dry.size(); ++i)
            sound[side][i] = dry[i] * (1 - 0.3f * amount) + wet[i] * amount * 1.5f;
    }
}

} // namespace

bool isInstrument(std::string_view name) { return findInstrument(name); }
bool isDrum(std::string_view name) { return std::ranges::find(drums, name, &Drum::name) != std::end(drums); }

Stereo play(const Score& score)
{
    constexpr float longestTail = 6;
    const std::size_t length = std::max<std::size_t>(1, static_cast<std::size_t>(score.length * sampleRate));
    Player player(length + static_cast<std::size_t>(longestTail * sampleRate));
    uint32_t seed = 0;
    for (const Score::Voice& voice : score.voices)
        for (const Score::Note& note : voice.notes) player.play(voice, note, ++seed);
    Stereo sound = player.take();
    addEcho(sound, score.echoTime, score.echoStrength);
    addRoom(sound, score.room);

    float peak = 0;
    for (std::vector<float>& side : sound) {
        // In a loop of 2 s the sample at 2.5 s is added at 0.5 s, and a tail longer than the loop
        // goes round several times. This has to happen before the peak is measured, as it can
        // raise it.
        if (score.loop) {
            // What rings on after the end is heard at the start.
            for (std::size_t i = length; i < side.size(); ++i) side[i % length] += side[i];
            side.resize(length);
        }
        for (const float sample : side) peak = std::max(peak, std::abs(sample));
    }
    // One factor for both sides keeps their balance. Complete silence is left alone, as it would
    // mean dividing by 0.
    if (peak > 0)
        for (std::vector<float>& side : sound)
            for (float& sample : side) sample *= score.volume / peak;

    if (!score.loop) {
        const auto isHeard = [](float sample) { return std::abs(sample) > 0.0005f; };
        std::size_t end = 1;
        // base() of the reverse iterator points just behind the last sample that is heard. The
        // side that is heard longer decides, so both stay equally long, and silence leaves 1
        // sample.
        for (const std::vector<float>& side : sound)
            end = std::max<std::size_t>(end, std::find_if(side.rbegin(), side.rend(), isHeard).base() - side.begin());
        for (std::vector<float>& side : sound) side.resize(end);
    }
    return sound;
}

} // namespace packer
