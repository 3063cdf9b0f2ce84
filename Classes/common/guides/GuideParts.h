#pragma once

#include "framework/nodes/QzLayer.h"

#include <optional>
#include <string>

class NaiveRichText;

// What the guides of the tables and the scripted ones have in common.
namespace guides {

constexpr int ZOrder = 100000; // in their scene, above all else

// Where the player sees it, in world space.
Rect boxOf(QzBase* target);
// A tap that reaches it whatever lies above: at the point if that is on it, else in its middle. False when it doesn't
// take the tap.
bool press(QzBase* target, std::optional<Vec2> point = {});
// As long as the layer is seen, no dialog or scene below it hears of the back key.
void holdBackKey(Node* layer);

// A frame that pulses around a rectangle.
Node* createFocusFrame(const Rect& around);

// What the speaker says, beside her picture.
class Comment : public QzLayer {
public:
    enum Kind { Floating, Bottom };
    // One at the bottom is in its place at once.
    bool init(Kind kind, const std::string& speaker, int labelStyle);
    void setText(const std::string& text);
    // Its middle comes as near to the point as the edges of the screen allow.
    void floatAt(Vec2 point);

private:
    int style_ = 0;
    Rect textArea_;
    NaiveRichText* text_ = nullptr; // child
};

} // namespace guides
