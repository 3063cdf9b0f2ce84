#pragma once

#include <utility>

// What there is one of: made when it is first asked for, and anew after destroyInstance().
//
//     class AudioHelper : public Singleton<AudioHelper>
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

// What ends when the player logs out.
class AccountModels {
public:
    static void add(void (*end)());
    // The youngest first.
    static void endAll();
};

// A singleton that belongs to the account that is logged in: whoever logs in next gets a new one.
//
//     class LimitTaskModel : public AccountModel<LimitTaskModel>
template <class T>
class AccountModel : public Singleton<T> {
protected:
    AccountModel() { AccountModels::add(&Singleton<T>::destroyInstance); }
    ~AccountModel() = default;
};
