#pragma once

#include "Classes/game/lookbook/post/LookBookLogInfo.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <vector>

class PBase;
class TipDialog;

// A small picture of a whole post with its counters, which can be ticked.
class LookBookDeleteLogItem : public QzLayer {
public:
    bool init(QzLayer* pattern, LookBookLogInfo* post);
    const LookBookLogInfo& post() const { return *post_; }

    // Draws the picture, once.
    void onShow();
    void setChosen(bool chosen);
    bool isChosen() const;

private:
    Ref<LookBookLogInfo> post_;
};

// The player's own posts in a dialog, two on a page. Its layout has "look_img_layer" as their pattern and
// "look_page001" for the dots.
struct OwnPostPages {
    const char* area = nullptr;
    // A node of the layout that takes the first place.
    QzLayer* firstEntry = nullptr;
    // With the card that was tapped, and all of them.
    std::function<void(LookBookDeleteLogItem*, const std::vector<LookBookDeleteLogItem*>&)> onTap;

    // Asks the server until it answers, and fills the area.
    void loadInto(TipDialog* dialog, PBase* scene) const;
};
