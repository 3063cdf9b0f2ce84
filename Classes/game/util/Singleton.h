#pragma once

#include <utility>

// What there is one of while a player is logged in: made when it is first asked for, forgotten at the log-out.
//
//     class LimitTaskModel : public Singleton<LimitTaskModel>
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
