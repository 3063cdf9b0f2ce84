#pragma once

#include <utility>

// What there is one of: made when it is first asked for, and anew after destroyInstance(), which a log-out calls for
// all that belongs to a player.
//
//     class LimitTaskModel : public Singleton<LimitTaskModel>
//
// With a private constructor it says `friend Singleton;`.
template <class T>
class Singleton {
public:
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    static T* getInstance()
    {
        if (!instance_) instance_ = new T;
        return instance_;
    }
    static void destroyInstance() { delete std::exchange(instance_, nullptr); }

protected:
    Singleton() = default;
    ~Singleton() = default;

private:
    static inline T* instance_ = nullptr;
};
