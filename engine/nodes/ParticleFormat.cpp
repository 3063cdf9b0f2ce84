/*
 * Turns a map of property values into a ParticleFormat and back. Tables pair a key with a pointer
 * to the member it fills, one table for each value type; read() and write() walk the same tables
 * with opposite conversions, so a row added there works in both directions. The picture, the area
 * and the gravity are in no table and need a line of their own in both methods.
 */
#include "engine/nodes/ParticleFormat.h"

#include "engine/data/PropertyList.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

namespace engine {

namespace {

using Format = ParticleFormat;

// A system beyond them would hold up the game.
constexpr int MostParticles = 10'000;
constexpr float MostBirths = 100'000; // a second

template <class Member>
struct Field {
    const char* key;
    Member Format::*member;
};

constexpr Field<int> wholes[] = {{"count", &Format::count}};
constexpr Field<bool> flags[] = {{"additive", &Format::additive}, {"follow", &Format::follow}};
constexpr Field<float> numbers[] = {
    {"duration", &Format::duration},   {"rate", &Format::rate},
    {"life", &Format::life},           {"lifeSpread", &Format::lifeSpread},
    {"speed", &Format::speed},         {"speedSpread", &Format::speedSpread},
    {"angle", &Format::angle},         {"angleSpread", &Format::angleSpread},
    {"pull", &Format::pull},           {"pullSpread", &Format::pullSpread},
    {"swirl", &Format::swirl},         {"swirlSpread", &Format::swirlSpread},
    {"startSize", &Format::startSize}, {"startSizeSpread", &Format::startSizeSpread},
    {"endSize", &Format::endSize},     {"endSizeSpread", &Format::endSizeSpread},
    {"rotation", &Format::rotation},   {"rotationSpread", &Format::rotationSpread},
    {"spin", &Format::spin},           {"spinSpread", &Format::spinSpread},
};
constexpr Field<Color4> colors[] = {
    {"startColor", &Format::startColor},
    {"startColorSpread", &Format::startColorSpread},
    {"endColor", &Format::endColor},
    {"endColorSpread", &Format::endColorSpread},
};

std::string colorText(Color4 color)
{
    // Two digits for each of four channels, and the closing zero.
    char text[9];
    std::snprintf(text, sizeof text, "%02x%02x%02x%02x", color.r, color.g, color.b, color.a);
    return text;
}

// Wants all eight digits, because the channels are cut from fixed places in one number. "ff000080"
// gives red 255 and alpha 128, but "ff0000" is read as 00ff0000: green 255 with alpha 0. Text that
// doesn't start with a hex digit, or a number too big for 32 bits, leaves the value at 0.
Color4 colorFrom(const std::string& text)
{
    uint32_t value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value, 16);
    return Color4(value >> 24, value >> 16 & 0xff, value >> 8 & 0xff, value & 0xff);
}

std::string pairText(float x, float y) { return "{" + Value(x).asText() + "," + Value(y).asText() + "}"; }

} // namespace

ParticleFormat ParticleFormat::read(const ValueMap& values)
{
    ParticleFormat format;
    // One loop serves the four tables: the member pointer picks the field, the converter its type.
    // Keys that aren't in the map leave the field as the constructor set it.
    const auto each = [&](const auto& fields, const auto& convert) {
        for (const auto& field : fields)
            if (const auto found = values.find(field.key); found != values.end())
                format.*field.member = convert(found->second);
    };
    each(wholes, [](const Value& value) { return value.asInt(); });
    each(flags, [](const Value& value) { return value.asBool(); });
    each(numbers, [](const Value& value) { return value.asFloat(); });
    each(colors, [](const Value& value) { return colorFrom(value.asText()); });
    if (const auto found = values.find("picture"); found != values.end()) format.picture = found->second.asText();
    if (const auto found = values.find("area"); found != values.end())
        format.area = PropertyList::sizeFrom(found->second.asText());
    if (const auto found = values.find("gravity"); found != values.end())
        format.gravity = PropertyList::pointFrom(found->second.asText());
    // Limits come last, when the file's values are in. A count of 25 000 becomes 10 000, a
    // negative one 0. The limit on the rate also bounds the birth loop in Particles::update(),
    // which takes a turn for each particle due, even when there is no room for it.
    format.count = std::clamp(format.count, 0, MostParticles);
    format.rate = std::clamp(format.rate, 0.f, MostBirths);
    return format;
}

ValueMap ParticleFormat::write() const
{
    // A fresh object supplies the defaults, so they stand in the header alone. Changing one there
    // also changes what a file without that key means.
    const ParticleFormat defaults;
    // The picture is written even when it is empty; the other keys appear only when they differ.
    ValueMap values{{"picture", picture}};
    const auto each = [&](const auto& fields, const auto& convert) {
        for (const auto& field : fields)
            if (!(this->*field.member == defaults.*field.member))
                values.emplace(field.key, convert(this->*field.member));
    };
    each(wholes, [](int value) { return Value(value); });
    each(flags, [](bool value) { return Value(value); });
    each(numbers, [](float value) { return Value(value); });
    each(colors, [](Color4 value) { return Value(colorText(value)); });
    if (area != defaults.area) values.emplace("area", pairText(area.width, area.height));
    if (gravity != defaults.gravity) values.emplace("gravity", pairText(gravity.x, gravity.y));
    return values;
}

} // namespace engine
