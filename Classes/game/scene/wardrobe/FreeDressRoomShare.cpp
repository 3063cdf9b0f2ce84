// A picture of the figure in the middle of her room, with her greeting and without any button.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/game/scene/wardrobe/FreeDressRoom.h"

void FreeDressRoom::onShareButtonClick()
{
    playButtonEffect();
    AppsflyerHelper::trackEvent("touchshare", {{"path", 1}});
    showCoverLayer(false); // nothing else begins while she walks
    moveFigureToMiddle([this] {
        hideCoverLayer();
        // The greeting follows her a frame later.
        runActionDelay(0, [this] {
            showShareLayer(nullptr, {}, 0);
            if (!getShareLayer()) onShareLayerClosed(nullptr);
        });
    });
}

// What she says belongs to the picture.
std::vector<Node*> FreeDressRoom::controls()
{
    std::vector<Node*> controls = RoomBase::controls();
    std::erase(controls, need<Node>("greeting_display_layer"));
    for (const char* name : {"long_collapse_button", "long_pen"}) controls.push_back(need<Node>(name));
    return controls;
}

void FreeDressRoom::onShareLayerBefore(Node*)
{
    m_hiddenForPicture = hideControls();
    setTouchEffectLayerVisible(false);
}

void FreeDressRoom::onShareLayerClosed(Node*)
{
    for (const Ref<Node>& control : std::exchange(m_hiddenForPicture, {})) control->setVisible(true);
    setTouchEffectLayerVisible(true);
    moveFigureBack();
}
