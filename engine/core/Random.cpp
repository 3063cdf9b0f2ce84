#include "engine/core/Random.h"

#include <cstdlib>
#include <mutex>
#include <random>

namespace engine::Random {
namespace {

std::mutex mutex;

std::mt19937& generator()
{
    static std::mt19937 g{std::random_device{}()};
    return g;
}

} // namespace

void seed(unsigned seed) { std::srand(seed); }

int next() { return std::rand(); }

int between(int low, int high)
{
    const std::lock_guard lock(mutex);
    return std::uniform_int_distribution(std::min(low, high), std::max(low, high))(generator());
}

void seedUniform(uint32_t seed)
{
    const std::lock_guard lock(mutex);
    generator().seed(seed);
}

} // namespace engine::Random
