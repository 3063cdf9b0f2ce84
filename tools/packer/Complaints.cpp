/*
 * Keeps complaints in a set behind one mutex, so threads may add them at the same time, and
 * neither their order nor repeats change what lines() returns.
 */
#include "tools/packer/Complaints.h"

namespace packer {

void Complaints::add(const Place& place, std::string what)
{
    std::lock_guard lock(mutex_);
    all_.emplace(place.file, place.line, std::move(what));
}

bool Complaints::empty() const
{
    std::lock_guard lock(mutex_);
    return all_.empty();
}

std::vector<std::string> Complaints::lines() const
{
    std::lock_guard lock(mutex_);
    std::vector<std::string> result;
    for (const auto& [file, line, what] : all_) result.push_back(Place{file, line}.text() + ": " + what);
    return result;
}

} // namespace packer
