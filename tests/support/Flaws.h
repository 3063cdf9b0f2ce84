#pragma once

#include <string>
#include <vector>

namespace engine {
class Node;
}

// What no finished screen has: a picture or a text that is missing, a "<name>" that nobody filled in, a button beyond
// the edge of the screen. Each in a few words.
std::vector<std::string> flawsOf(engine::Node* scene);
