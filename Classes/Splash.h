#pragma once

#include <functional>

namespace engine {
class Scene;
}
class PBase;

// The first thing to be seen, for three seconds at least, while the scene that follows is built behind it.
engine::Scene* createSplash(std::function<PBase*()> nextScene);
