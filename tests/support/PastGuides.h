#pragma once

#include "outside/LocalServers.h"
#include "outside/server/Guides.h"

// For tests that begin at the title and are about something else: whoever has logged in so far meets no guide. The time
// for it is while she chooses her look.
inline void putGuidesBehind(outside::LocalServers& servers)
{
    servers.game.change([](outside::World& world) {
        for (const auto& [device, code] : world.accounts) world.find(code)->guideStage = outside::AfterAllGuides;
    });
}
