#pragma once

#include "engine/core/Object.h"

#include <string>

class PBase;
class QzLayer;

// The name of whatever only passes by. No picture that she shares shows it.
inline constexpr char PassingMessage[] = "passing_message";

// The floating tips of a scene: a text in a bubble rises from the middle and fades away. A tip that comes while the
// last one is still starting, or while three are up, is dropped, unless she has to read it.
class TextTips : public engine::Object {
public:
    static TextTips* create(PBase* scene);
    bool init(PBase* scene);

    // "<br>" breaks the line.
    void showTips(std::string text);
    // As soon as there is room; until then all others are dropped.
    void showInAnyCase(std::string text);

private:
    bool hasRoom() const;
    void rise(std::string text);
    void showWaiting();
    QzLayer* createTipsLayer(const std::string& text) const;

    PBase* scene_ = nullptr; // which owns this
    int showingCount_ = 0;
    bool ready_ = true;
    std::string waiting_;
};
