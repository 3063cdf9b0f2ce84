/*
 * Shows a post full screen and switches between three looks: panels over the picture, the picture
 * alone, and the list of clothes. init builds the layout, the clothes list and the messages before
 * showPost, which fills them; reload goes through showPost again for another post, so whatever
 * belongs to one post has to be reset there. The layer slides in from the right and out again, and
 * is disabled while it moves.
 */
#include "Classes/game/lookbook/detail/LookBookShowLogInfoLayer.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/lookbook/pages/ScreenFit.h"
#include "Classes/game/scene/dressup/LookPiecesList.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/ZvToolbar.h"

#include <algorithm>

namespace {

constexpr float SlideTime = 0.5f;

// Its middle, so many screens to the right of that of the screen.
Vec2 placeAt(float screens)
{
    // On a window 640 wide, 0 gives x = 320, the middle, and 1 gives 960, a full screen further
    // right.
    const Size window = View::get().windowSize();
    return {window.width * (0.5f + screens), window.height / 2};
}

} // namespace

bool LookBookShowLogInfoLayer::init(LookBookPageBase* page, LookBookLogInfo* post)
{
    layout_ = QzLayerJson::create("game/json/UI/System/lookbook/lb_diary_check.json");
    if (!layout_ || !QzLayer::init()) return false;
    page_ = page;
    post_ = post;
    setName("post_detail");
    setContentSize(View::get().windowSize());
    setClipArea({{}, contentSize()});
    useAnchor(0.5f, 0.5f);
    setPosition(placeAt(0));
    layout_->useAnchor(0.5f, 0.5f);
    layout_->setPosition(placeAt(0));
    addChild(layout_);
    adaptOnResolution();

    onButton("btn_back", [this] { close(); });
    onButton("btn_hidden", [this] { playButtonEffect(), setLook(Look::PictureOnly); });
    onButton("player_look", [this] { setLook(Look::Clothes); });
    onTap("bg_img", [this] { onPictureTap(); })->noClickMoveEffect();
    // Panels keep their taps from the picture.
    for (const char* name : {"dressup_frame_bg", "diary_text_bg", "diary_message_bg"})
        onTap(name, [] {})->noClickMoveEffect();
    // The back key undoes one step at a time: it closes the layer only from the plain panels, and
    // otherwise does what a tap on the picture does.
    addChild(ZvToolbar::createBackKey([this] {
        if (!isEnabled() || page_->isCovered()) return;
        if (look_ == Look::Panels && !areMessagesOpen_)
            close();
        else
            onPictureTap();
    }));

    clothes_ = LookPiecesList::create(page, need<QzLayer>("scroll_item_layer"), need<Node>("scroll_rect_layer"));
    initDiaryTextLayer();
    initMessageLayer();
    showPost();
    return true;
}

void LookBookShowLogInfoLayer::adaptOnResolution()
{
    moveShadesToEdges(*this);
    ScreenFit{.top = {"btn_back", "lb_event_vote_layer", "btn_hidden", "player_look"},
              .bottom = {"panels_layer"},
              .left = {"btn_back", "btn_hidden", "player_look"},
              .right = {"lb_event_vote_layer", "dressup_frame"}}
        .apply(*this, *page_);
    const float width = LookBookComposition::PictureSize.width;
    // Widens the panels with the extra room but never shrinks them: for a picture 640 wide and 64
    // more, (640 + 64) / 640 gives 1.1; without extra room it stays 1.
    need<Node>("panels_layer")->setScale(std::max(1.f, (width + roomBeyondDesign().width) / width));
}

// --- the post ---

void LookBookShowLogInfoLayer::showPost()
{
    // A background that the catalogue doesn't know is replaced by the default one.
    const bool isKnown = ItemDataManager::getInstance()->getRoomBgById(post_->backgroundId);
    PBase::loadRoomBgImage(isKnown ? post_->backgroundId : RoomBase::DefaultBackground, need<QzSprite>("bg_img"));
    Node* stage = need<Node>("model_layer");
    stage->removeAllChildren();
    post_->putOnStage(stage);
    need<Node>("vote_icon")->setVisible(post_->isInRunningEvent() && post_->eventVoterId != 0);
    showClothes();
    showOwner();
    showCoOwner();
    showCounts();
    setLook(Look::Panels);
}

// What the owner's models wear, each piece once, and what stands around them.
void LookBookShowLogInfoLayer::showClothes()
{
    std::vector<int> items;
    for (const auto& [key, node] : post_->nodes) {
        if (isDressItem(key)) items.push_back(key);
        // Only keys up to FirstModel can be models, and one without an outfit is passed over, as
        // at() would throw for it. A piece that two models wear is found in items the second time
        // and left out.
        if (key > LookBookComposition::FirstModel || !post_->modelOutfits.contains(key)) continue;
        for (const auto& [slot, item] : post_->modelOutfits.at(key).clothesMap())
            if (std::ranges::find(items, item) == items.end()) items.push_back(item);
    }
    clothes_->showPieces(items, ItemSortMethod::AsGiven);
    for (RoomScrollItem* entry : clothes_->entries()) entry->setNewTag(false);
}

// post_ changes first, since the calls below read it. The half-written answer, the old rows and
// hasMessages_ belong to the former post and go before the new messages are asked for.
void LookBookShowLogInfoLayer::reload(LookBookLogInfo* post)
{
    post_ = post;
    hideMessageLayer(false);
    setReplyPlayerMsgInfo(0, {});
    messages_->removeAllItems();
    hasMessages_ = false;
    updateComCountView(post->attribute.commentCount);
    showPost();
    onGetMsgInfoReq(0, true);
}

// --- what lies over the picture ---

void LookBookShowLogInfoLayer::setLook(Look look)
{
    look_ = look;
    for (const char* name : {"btn_back", "btn_hidden", "player_look", "lb_event_vote_layer", "panels_layer",
                             "top_blackbg", "buttom_blackbg"})
        need<Node>(name)->setVisible(look == Look::Panels);
    need<Node>("dressup_frame")->setVisible(look == Look::Clothes);
}

void LookBookShowLogInfoLayer::onPictureTap()
{
    // With the panels showing, a tap only closes the messages, and does nothing if they are
    // closed. From the other two looks it leads back to the panels.
    if (look_ == Look::Panels) return hideMessageLayer(true);
    if (look_ == Look::PictureOnly) playButtonEffect();
    setLook(Look::Panels);
}

// --- coming and going ---

void LookBookShowLogInfoLayer::playEnterAnim(std::function<void()> done)
{
    setPosition(placeAt(1));
    setEnabled(false, true);
    runAction(act::sequence({act::moveTo(SlideTime, placeAt(0)), act::call([this, done = std::move(done)] {
                                 // The caller's callback runs before the layer takes input again.
                                 done();
                                 setEnabled(true, true);
                             })}));
}

void LookBookShowLogInfoLayer::close()
{
    playButtonEffect();
    // Without this a second tap during the slide could close the layer again and tell the page
    // twice.
    setEnabled(false, true);
    page_->onLogInfoLayerClosed();
    runAction(act::sequence({act::moveTo(SlideTime, placeAt(1)), act::removeSelf()}));
    CustomTextureManager::getInstance()->removeUnusedTextures();
}

void LookBookShowLogInfoLayer::onLeave()
{
    QzLayer::onLeave();
    dropCallbacks();
}
