#include "Classes/game/scene/store/album/OutfitScrollMenu.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/LabelChange.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/figure/OutfitModel.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/nodes/ProgressNode.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int RewardButton = 10014;

} // namespace

void showOutfitReward(const LayoutPart& part, const OutfitBase& outfit, bool isClaimed)
{
    const auto [itemId, count] = outfit.outfitReward;
    QzSprite* icon = part.sprite("outfit_entry_reward_icon");
    if (PBase::initItemIcon(icon, itemId)) icon->setScale(isSpecialItem(itemId) ? 0.3f : 0.42f);
    const std::string text = count >= 1 ? "x" + std::to_string(count) : ItemConfigHelper::getItemName(itemId);
    part.write("outfit_entry_reward_count_label", isClaimed ? "" : text);
    part.show("outfit_entry_reward_icon", !isClaimed);
    part.show("outfit_entry_money_bg", !isClaimed);
    part.show("outfit_entry_reward_claimed", isClaimed);
    part.writeOwnText("claimed_label");
}

// --- a row ---

bool OutfitScrollMenuItem::init(QzLayer* design)
{
    design_ = design;
    design->setVisible(false);
    auto* frame = engine::create<QzLayer>();
    frame->setContentSize(design->contentSize());
    addChild(frame);
    QzListCell::init(frame, design->contentSize());
    setCustomizeTouchRect({{}, cellSize}, true);
    noClickMoveEffect();
    setTouchSwallowsTouches(false);
    return true;
}

void OutfitScrollMenuItem::setLoadData(const CusLoadData& record)
{
    CusScrollLayerItem::setLoadData(record);
    setName("outfit_" + std::to_string(getOutfitBase()->id));
    status_ = presentStatus();
}

OutfitScrollMenuItem::ClaimStatus OutfitScrollMenuItem::presentStatus() const
{
    OutfitBase* outfit = getOutfitBase();
    return !outfit->isCollectDone() ? Incomplete : outfit->isRewarded ? Claimed : Claimable;
}

void OutfitScrollMenuItem::refresh()
{
    status_ = presentStatus();
    if (!loaded) return;
    setRewardClaimStatus(status_);
    showMarks();
    initProgress(false);
    loadModelUpdate();
}

QzBase::TouchCallback OutfitScrollMenuItem::calls(const Handler& handler)
{
    return [this, &handler](Node*, QzTouchEvent& event) {
        const auto* list = static_cast<const QzLayer*>(parent()->parent());
        if (const Handler call = handler; call && list->showsPoint(event.touch.location())) call(this);
    };
}

void OutfitScrollMenuItem::setEvents(Handler onClick, Handler onRewardClick)
{
    onClick_ = std::move(onClick);
    onRewardClick_ = std::move(onRewardClick);
    setOnClick(calls(onClick_));
}

void OutfitScrollMenuItem::onItemEnter()
{
    if (std::exchange(loaded, true)) return;
    face_ = LayoutPart::copy(design_, content->nodeInstance());
    const OutfitBase* outfit = getOutfitBase();
    face_.write("outfit_entry_name_label", outfit->name);
    if (outfit->isClip) setClipArea({3, 0, cellSize.width - 6, cellSize.height});
    showReward();
    showMarks();
    initProgress(false);
    scheduleOnce(
        "loadModelUpdate", [this](float) { loadModelUpdate(); }, 1 / 60.f);
}

void OutfitScrollMenuItem::showReward()
{
    if (Node* place = face_.find("botton_10014")) {
        rewardButton_ = TextButton::createFromConfig(RewardButton, "game_arial");
        rewardButton_->addByPlaceHolder(place);
        rewardButton_->setName("claim_" + std::to_string(getOutfitBase()->id));
        rewardButton_->setTouchSwallowsTouches(true);
        rewardButton_->setOnClick(calls(onRewardClick_));
    }
    setRewardClaimStatus(status_);
}

void OutfitScrollMenuItem::setRewardClaimStatus(ClaimStatus status)
{
    status_ = status;
    showOutfitReward(face_, *getOutfitBase(), status == Claimed);
    if (!rewardButton_) return;
    rewardButton_->setVisible(status != Claimed);
    rewardButton_->setGrayEnabled(status == Incomplete);
    rewardButton_->setClickEffectType(status == Claimable ? TextButton::Highlight : TextButton::NoEffect);
}

void OutfitScrollMenuItem::showMarks()
{
    const OutfitBase* outfit = getOutfitBase();
    const auto ofEvent =
        std::ranges::find_if(outfit->parts, [](const DressItem* part) { return !part->eventTag.empty(); });
    ItemMarks::showEventBadge(face_.sprite("item_event"), ofEvent == outfit->parts.end() ? nullptr : *ofEvent);
    face_.show("dye_icon", outfit->canDyeing());
    face_.show("all_collected_icon", status_ != Incomplete);
    face_.show("unset_icon", status_ == Incomplete);
    face_.onClick("unset_icon", calls(onWish_), true);
    for (const char* name : {"unset_label", "sat_label"}) face_.writeOwnText(name);
    setLuck(isWishedFor_);
}

void OutfitScrollMenuItem::setLuck(bool isWishedFor) { face_.show("sat_icon", isWishedFor_ = isWishedFor); }

void OutfitScrollMenuItem::initProgress(bool animated)
{
    constexpr float Duration = 0.5f;
    const OutfitBase* outfit = getOutfitBase();
    const auto collected = static_cast<float>(outfit->getPlane());
    const std::string total = "/" + std::to_string(outfit->parts.size());
    const float percent = outfit->parts.empty() ? 0 : collected * 100 / static_cast<float>(outfit->parts.size());
    Label* label = face_.write("outfit_entry_collection_label", std::to_string(outfit->getPlane()) + total);
    ProgressNode* bar = face_.bar("ouftit_entry_progressfull");
    if (bar) bar->setPercentage(animated ? 0 : percent);
    if (bar && animated) bar->runAction(act::progressTo(Duration, percent));
    if (label && animated) label->runAction(LabelChange::create(Duration, 0, collected, ("%.0f" + total).c_str()));
}

void OutfitScrollMenuItem::loadModelUpdate()
{
    Node* place = face_.find("outfit_entry_model");
    OutfitModel* model = OutfitModel::create(GameManager::getInstance()->playerData.getSkin(), getOutfitBase(), true);
    if (!place || !model) return;
    place->removeAllChildren();
    place->addChild(model);
}

// --- the list ---

OutfitScrollMenu* OutfitScrollMenu::in(QzLayer* area, QzLayer* design)
{
    auto* list = engine::create<OutfitScrollMenu>(CusScrollType::Horizontal, Rect({}, area->contentSize()),
                                                  engine::create<OutfitScrollMenuItem>(design), true);
    area->addChild(list);
    return list;
}

void OutfitScrollMenu::setOutfits(const std::vector<OutfitBase*>& outfits)
{
    clear();
    CustomTextureManager::getInstance()->removeUnusedTextures();
    std::vector<CusLoadData> records;
    for (OutfitBase* outfit : outfits) records.push_back({.record = outfit});
    setItems(records);
}

std::vector<OutfitScrollMenuItem*> OutfitScrollMenu::rows() const
{
    std::vector<OutfitScrollMenuItem*> all;
    for (int i = 0; auto* row = getItem<OutfitScrollMenuItem>(i); ++i) all.push_back(row);
    return all;
}

OutfitScrollMenuItem* OutfitScrollMenu::getRowById(int outfitId) const
{
    for (OutfitScrollMenuItem* row : rows())
        if (row->getOutfitBase()->id == outfitId) return row;
    return nullptr;
}

void OutfitScrollMenu::playEnterAni()
{
    constexpr float OneAfterAnother = 0.1f, Flight = 0.1f, Rest = 0.2f, Beyond = 100;
    stopAllActions();
    setScrollEnabled(false);
    float delay = 0;
    for (OutfitScrollMenuItem* row : rows()) {
        if (!isInScreen(row)) continue;
        row->onItemEnter();
        const Vec2 place = row->position();
        row->setX(place.x - getItemPos(row->index).x + viewLength() + Beyond);
        row->runAction(act::sequence({act::delay(delay), act::ease(act::moveTo(Flight, place), Easing::ExpoOut),
                                      act::delay(Rest), act::call([row] { row->initProgress(true); })}));
        delay += OneAfterAnother;
    }
    runActionDelay(delay, [this] { setScrollEnabled(true); });
}
