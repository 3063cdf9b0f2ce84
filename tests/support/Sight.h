#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "engine/core/Geometry.h"

#include <optional>
#include <string>
#include <vector>

class ZvModalDialog;
namespace engine {
class Node;
}

// What a finger can get at on the screen as it is now. It doesn't outlast a frame.
class Sight {
public:
    Sight();

    struct Spot {
        engine::Node* node;
        engine::Vec2 point; // on it, where nothing lies above
        bool takesTaps, takesDrags;
    };
    // From back to front.
    std::vector<Spot> spots() const;
    // Where a tap reaches the node, one of its parts, or the button that it is a part or the place of.
    std::optional<engine::Vec2> pointOn(const engine::Node* node) const;

    // The topmost, or null.
    ZvModalDialog* dialog() const { return dialog_; }
    // All that can be seen, from back to front.
    const std::vector<engine::Node*>& nodes() const { return nodes_; }

    // The scene takes touches, and no dialog is coming or going.
    bool isAtRest() const;
    // None while the next one loads.
    static GameNumber scene();
    // The scene with its event's page and its topmost dialog: "ChapterMap: level_in".
    std::string place() const;

private:
    // The file of the first layout at or below the node, without folder and ending.
    static std::string layoutIn(const engine::Node* node);
    void look(engine::Node* node);
    std::optional<engine::Vec2> freePointOf(std::size_t listener) const;

    std::vector<engine::Node*> nodes_, listeners_;
    ZvModalDialog* dialog_ = nullptr;
};
