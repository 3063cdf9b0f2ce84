#pragma once

#include "engine/Application.h"

// A small scene that shows what the engine can do: dancing bows, a text, and a button with a sound.
class Showcase : public engine::Application {
public:
    bool launched() override;
    void enteringBackground() override;
    void backInForeground() override;
};
