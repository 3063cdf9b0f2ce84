#pragma once

#include <atomic>
#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

// Counted objects. A factory gives an object that lives until the end of the frame unless somebody adds it to a
// node or holds it in a Ref. Counts change atomically, so workers may hold and release; the release pool belongs to
// the main thread.
namespace engine {

class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    void retain() const { count_.fetch_add(1, std::memory_order_relaxed); }
    void release() const;
    // Gives the caller's own reference to the release pool, which returns it at the end of the frame.
    void autorelease();
    int referenceCount() const { return count_.load(std::memory_order_relaxed); }

    // A flag that turns false when the object dies. Made at the first call, on the main thread.
    std::shared_ptr<const bool> lifeline() const;

private:
    mutable std::atomic<int> count_{1};
    mutable std::shared_ptr<bool> alive_;
};

// Holds one reference.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object)
    {
        if (object_) object_->retain();
    }
    Ref(const Ref& other) : Ref(other.object_) {}
    Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(other.get()) {}
    ~Ref()
    {
        if (object_) object_->release();
    }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(object_, other.object_);
        return *this;
    }
    // Takes over a reference that the caller owns, as `new` gives it.
    static Ref adopt(T* object)
    {
        Ref result;
        result.object_ = object;
        return result;
    }
    // Leaves the reference to the release pool, as factories do for their callers.
    T* handOver()
    {
        object_->autorelease();
        return std::exchange(object_, nullptr);
    }

    T* get() const { return object_; }
    operator T*() const { return object_; }
    T* operator->() const { return object_; }
    T& operator*() const { return *object_; }

private:
    T* object_ = nullptr;
};

// Watches an object without keeping it alive. Main thread only.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) : object_(object), alive_(object ? object->lifeline() : nullptr) {}

    T* get() const { return alive_ && *alive_ ? object_ : nullptr; }
    operator T*() const { return get(); }
    T* operator->() const { return get(); }

private:
    T* object_ = nullptr;
    std::shared_ptr<const bool> alive_;
};

// Allocates, runs `init` with the arguments and hands the object to the release pool. A failed initialiser gives null.
template <class T, class... Args>
T* create(Args&&... args)
{
    Ref<T> object = Ref<T>::adopt(new T);
    return object->init(std::forward<Args>(args)...) ? object.handOver() : nullptr;
}

// Members are held with one reference each.
template <class T>
using ObjectList = std::vector<Ref<T>>;
template <class Key, class T>
using ObjectMap = std::map<Key, Ref<T>>;

namespace ReleasePool {
// Returns the references collected since the last call. The director calls it at the end of each frame.
void drain();
} // namespace ReleasePool

} // namespace engine
