/*
 * Keeps a pointer to the Application built last; its destructor clears it unless another has taken
 * its place.
 */
#include "engine/core/Application.h"

namespace engine {
namespace {
Application* current = nullptr;
}

Application::Application() { current = this; }

Application::~Application()
{
    if (current == this) current = nullptr;
}

Application* Application::get() { return current; }

} // namespace engine
