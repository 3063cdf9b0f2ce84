#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>
#include <vector>

namespace gxlib {

class GXTextTipsItem;

// Messages on banners that slide in near the lower edge of the screen. None is dropped: they wait and come in pairs,
// the second one pushing the first one up. It covers the screen of its scene and takes no touches.
class GXTextTipsList : public QzLayer {
public:
    GXTextTipsList();
    ~GXTextTipsList() override;
    bool init();

    // With the markup of rich texts.
    void showTips(const std::string& text) { showTipsList({text}); }
    void showTipsList(const std::vector<std::string>& texts);

    void onEnter() override;
    void onLeave() override;
    void update(float elapsed) override;

private:
    ObjectList<GXTextTipsItem> banners_; // oldest first; children
};

} // namespace gxlib
