#pragma once

#include "engine/core/Application.h"

#include <cstdint>
#include <functional>

class PBase;

// The game as the phone or the desktop sees it: how it starts, goes to the background and comes back. It puts the file
// utilities in place that read the scrambled package, so it must exist before the first file is read.
class GameApplication : public engine::Application {
public:
    // What follows the splash; without one, the title.
    using FirstScene = std::function<PBase*()>;
    explicit GameApplication(FirstScene firstScene = {});
    ~GameApplication() override;

    bool launched() override;
    void enteringBackground() override;
    void backInForeground() override;

private:
    void reloadSoon(bool withPurchases);

    FirstScene firstScene_;
    int64_t backgroundStart_ = 0;
};
