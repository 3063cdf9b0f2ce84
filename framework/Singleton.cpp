#include "framework/Singleton.h"

#include <vector>

namespace {

std::vector<void (*)()> endings;

} // namespace

void AccountModels::add(void (*end)()) { endings.push_back(end); }

void AccountModels::endAll()
{
    // A model that ends may ask for another one, which is then made and has to end as well.
    while (!endings.empty()) {
        const auto end = endings.back();
        endings.pop_back();
        end();
    }
}
