/*
 * Shows one page as two tabs by toggling the visibility of the layout nodes that panels_ names.
 * init() stores those names, and adaptOnResolution() and showTab() read them. The dot on the
 * rewards tab is worked out when doShowEvent() runs, not when the player changes tabs.
 */
#include "events/pieces/InfoAndGiftsView.h"

#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "framework/layouts/QzLayerJson.h"

bool InfoAndGiftsView::init(const PageRequest& request, const std::string& layoutPath, Panels panels)
{
    // Stored before the base init(), so that an override reached from there already finds the
    // names.
    panels_ = std::move(panels);
    return ActivityViewBase::init(request, layoutPath);
}

void InfoAndGiftsView::adaptOnResolution()
{
    ActivityViewBase::adaptOnResolution();
    for (const std::string& name : panels_.onRight) keepToEdge(name, {1, 0});
}

void InfoAndGiftsView::initView()
{
    ActivityViewBase::initView();
    initSwitch();
}

void InfoAndGiftsView::doShowEvent()
{
    ActivityViewBase::doShowEvent();
    refreshSwitchCountView();
}

void InfoAndGiftsView::showDescription(const std::string& prefix)
{
    auto* picture = need<QzSprite>(prefix + "_txt_img");
    // Without a path the sprite is hidden and no texture is loaded.
    picture->setVisible(!activityTemplate->txt.empty());
    if (picture->isVisible()) picture->loadSpriteTexture(activityTemplate->txt);
    putRichText(need<QzLayer>(prefix + "_text_label01"), activityTemplate->info1);
    // The second text is optional: a layout without its layer needs no dropdown node either.
    if (QzLayer* place = layout->getSubLayer(prefix + "_text_label02"))
        putScrollingText(place, activityTemplate->info2, need<Node>(prefix + "_dropdown"));
}

void InfoAndGiftsView::initSwitch()
{
    showLayoutTexts();
    onTap("info_switch_layer", [this] { showTab(false); })->noClickMoveEffect();
    onTap("gift_switch_layer", [this] { showTab(true); })->noClickMoveEffect();
    showTab(false);
}

void InfoAndGiftsView::showTab(bool gifts)
{
    need<Node>(panels_.info)->setVisible(!gifts);
    for (const std::string& name : panels_.gifts) need<Node>(name)->setVisible(gifts);
    // Both buttons are redrawn at each change, so exactly one has the "01" picture of an open tab.
    const auto showButton = [this](const char* name, const std::string& picture, bool isOpen) {
        need<QzSprite>(name)->loadSpriteTexture("game/ui/system/activity/common/" + picture +
                                                (isOpen ? "01.png" : "02.png"));
    };
    showButton("info_switch_btn", "btn_info_switch", !gifts);
    showButton("gift_switch_btn", "btn_gift_new", gifts);
}

void InfoAndGiftsView::refreshSwitchCountView()
{
    need<Node>("gift_switch_count_icon")->setVisible(ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
}
