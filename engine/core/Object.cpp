/*
 * Implements reference counting, the flag behind Weak, and the pool of references to be returned
 * later.
 */
#include "engine/core/Object.h"

namespace engine {
namespace {

std::vector<const Object*>& pool()
{
    static auto* objects = new std::vector<const Object*>;
    return *objects;
}

} // namespace

Object::~Object()
{
    // The flag is shared, so a Weak can still read it after the object is gone.
    if (alive_) *alive_ = false;
}

void Object::release() const
{
    // fetch_sub returns the count before the subtraction, so 1 means this was the last reference.
    if (count_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
}

void Object::autorelease() { pool().push_back(this); }

std::shared_ptr<const bool> Object::lifeline() const
{
    if (!alive_) alive_ = std::make_shared<bool>(true);
    return alive_;
}

void ReleasePool::drain()
{
    // Dying objects may hand further ones to the pool.
    static auto* batch = new std::vector<const Object*>;
    while (!pool().empty()) {
        batch->swap(pool());
        for (const Object* object : *batch) object->release();
        batch->clear();
    }
}

} // namespace engine
