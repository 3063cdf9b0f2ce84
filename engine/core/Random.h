#pragma once

#include <cstdint>

namespace engine::Random {

// The plain generator, used modulo n; seeded at launch and again at the first sound.
void seed(unsigned seed);
int next();

// One shared 32-bit generator for uniform numbers, both ends included.
int between(int low, int high);
void seedUniform(uint32_t seed);

} // namespace engine::Random
