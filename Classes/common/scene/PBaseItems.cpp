/*
 * Shows what a player receives: one item in a popup, several items card by card, or all of them
 * side by side in a small panel. The list functions pack their arguments into a GetRewardEvnetData
 * and meet in showRewards; from there showNextReward opens a card, and closing the card calls it
 * again until endRewards is reached. The skip button goes to endRewards directly. widgets_ holds
 * what the lists share: the zOrders that need dimming, the number of running lists and the actions
 * waiting for them. A list that has begun must reach endRewards once, or the mask and the waiting
 * actions stay.
 */
#include "Classes/common/scene/PBaseWidgets.h"

#include "Classes/common/dialogs/GetRewardsDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/game/scene/draws/RandomBoxDialogs.h"
#include "Classes/game/scene/store/ItemAccess.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/draws/DrawDeals.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/ZvModalDialog.h"

namespace {

constexpr uint8_t MaskOpacity = 96;
constexpr int SkipButtonZ = 8999;
constexpr int Skipped = -1; // in the place of an index

// A guide that waits for the popups to end goes on instead of whoever opened them. The draw scene has to bring its
// controls back in any case.
void endPopups(const GetRewardEvnetData& data)
{
    // Asked before onFinished runs, because the callback may itself change the guide step, and
    // both lines below need the same answer.
    const bool guideWaits = GuideModel::getInstance()->isInterruptStep();
    if (data.onFinished && (!guideWaits || data.kind == DrawnRewards)) data.onFinished();
    if (guideWaits) GuideModel::getInstance()->completeStep();
}

constexpr float ListCell = 81;

// Builds one cell of the panel, 81 wide and 60.5 + 81 / 2 = 101 high. An item without an icon
// still gets its cell and keeps its place in the row.
QzLayer* createListCell(const ItemCount& reward)
{
    constexpr float IconY = 60.5f, CountY = 10, IconScale = 0.6f, CurrencyScale = 0.3f, PictureHeight = 67.5f;
    constexpr int CountStyle = 503;
    const auto& [itemId, amount] = reward;
    auto* cell = engine::create<QzLayer>();
    cell->setContentSize({ListCell, IconY + ListCell / 2});
    if (QzSprite* icon = PBase::createItemIcon(itemId)) {
        icon->setScale(isSpecialItem(itemId) ? CurrencyScale : IconScale);
        // Cards and backgrounds replace the fixed scale by one that makes them 67.5 high, so a
        // picture of 135 gets 0.5. The lower bound of 1 avoids a division by zero.
        if (isGreetingCardsItem(itemId) || isRoomBackground(itemId))
            icon->setScale(PictureHeight / std::max(icon->contentSize().height, 1.f));
        icon->setPosition(ListCell / 2, IconY);
        cell->addChild(icon);
    }
    if (!isSpecialItem(itemId)) return cell;
    Label* label = UILabelHelper::createLabelWithConfig("x" + std::to_string(amount), CountStyle);
    // Shrinks a long amount to the cell and leaves a short one as it is: 162 wide gives 0.5, 40
    // wide stays at 1.
    label->setScale(std::min(ListCell / label->contentSize().width, 1.f));
    label->setPosition(ListCell / 2, CountY);
    cell->addChild(label);
    return cell;
}

// Its tip points down, up, left or right.
QzSprite* createListPlate(Size list, int alignment)
{
    constexpr float rotations[] = {0, 180, 270, 90};
    const bool isUpright = alignment < 2;
    auto* plate = QzSpriteImageView::create("game/ui/system/competition/daily_tips.png");
    plate->setScale9Enabled(true);
    plate->setCapInsets({5, 5, 89, 115});
    // A sideways plate is turned by a quarter, so its sides are swapped beforehand. A list of 190
    // x 111 asks for 121 x 210, which covers 210 x 121 once rotated.
    plate->setContentSize(isUpright ? Size{list.width, list.height + 30} : Size{list.height + 10, list.width + 20});
    plate->setPosition(Vec2{list.width / 2, list.height / 2} + (isUpright ? Vec2{0, -10} : Vec2{5, 0}));
    plate->setRotation(rotations[std::clamp(alignment, 0, 3)]);
    return plate;
}

} // namespace

// --- one item ---

void PBase::showItemDetail(int itemId, int count, int zOrder, int showType, RibbonType ribbon, ButtonType button,
                           std::function<void()> onClosed)
{
    if (ribbon == RibbonType::None && isBoxItem(itemId)) return void(RandomBoxDetailDialog::showView(itemId, this));
    TipDialog* detail = ItemDetail::create(this, itemId, count, ribbon, button);
    // With no detail to close, onClosed runs at once, so a caller who chains on it goes on.
    if (!detail) return onClosed ? onClosed() : void();
    widgets_->itemDetail = detail;
    const bool hasOwnSound = button == ButtonType::Share;
    if (hasOwnSound) playDetailAudio(itemId, getGameNumber());
    detail->show(this, zOrder, true, MaskOpacity, showType, !hasOwnSound);
    detail->setOnDialogCloseByTipModalDialog(
        [this, onClosed = std::move(onClosed)](ZvModalDialog*) {
            // What sharing brings lies above what the guide waits for.
            const bool isShared = widgets_->share && widgets_->share->isVisible();
            if (!isShared && GuideModel::getInstance()->isInterruptStep()) GuideModel::getInstance()->completeStep();
            if (onClosed) runActionDelay(TipDialog::TimeToLeave, onClosed);
        },
        false);
}

// --- one after the other ---

void PBase::Widgets::beginList(PBase* scene, int zOrder)
{
    constexpr Color4 Dimmed{0, 0, 0, 96};
    // The mask lies one below the highest list. With lists at 100 and 300 it is at 299, and when
    // the upper one ends, endList moves it to 99.
    dimmingLists.insert(zOrder);
    scene->showMastLayer(*dimmingLists.rbegin() - 1, Dimmed);
}

void PBase::Widgets::endList(PBase* scene, int zOrder)
{
    if (const auto list = dimmingLists.find(zOrder); list != dimmingLists.end()) dimmingLists.erase(list);
    if (dimmingLists.empty())
        scene->hideMastLayer();
    else
        mask->setZOrder(*dimmingLists.rbegin() - 1);
}

void PBase::showItemDetailList(const std::vector<ItemCount>& rewards, int index, int zOrder,
                               std::function<void()> onFinished)
{
    showItemDetailListWithSkipBtn(rewards, false, false, index, zOrder, std::move(onFinished));
}

void PBase::showItemPurchaseDetailList(const std::vector<ItemCount>& rewards, int index, int zOrder,
                                       std::function<void()> onFinished)
{
    showItemPurchaseDetailListWithSkipBtn(rewards, false, false, index, zOrder, std::move(onFinished));
}

void PBase::showItemDetailListWithSkipBtn(const std::vector<ItemCount>& rewards, bool withSkip, bool showRewardsAtEnd,
                                          int index, int zOrder, std::function<void()> onFinished)
{
    showItemDetailListWithCustomData({0, withSkip, showRewardsAtEnd, zOrder, index, std::move(onFinished), rewards});
}

void PBase::showItemPurchaseDetailListWithSkipBtn(const std::vector<ItemCount>& rewards, bool withSkip,
                                                  bool showRewardsAtEnd, int index, int zOrder,
                                                  std::function<void()> onFinished)
{
    showItemPurchaseDetailListWithCustomData(
        {1, withSkip, showRewardsAtEnd, zOrder, index, std::move(onFinished), rewards});
}

void PBase::showItemDetailListWithCustomData(const GetRewardEvnetData& data)
{
    showRewards(data, data.kind == DrawnRewards ? RibbonType::Rarity : RibbonType::Reward);
}
void PBase::showItemPurchaseDetailListWithCustomData(const GetRewardEvnetData& data)
{
    showRewards(data, RibbonType::Purchase);
}

// Starts a list. The shared copy is the cursor: its startIndex moves with the cards, while the
// copy held by the skip button keeps the original values.
void PBase::showRewards(const GetRewardEvnetData& data, RibbonType ribbon)
{
    const auto state = std::make_shared<GetRewardEvnetData>(data);
    widgets_->beginList(this, data.zOrder);
    // Counted down in goOnAfterRewards. With showRewardsAtEnd that happens when GetRewardsDialog
    // calls back, so actions given to afterRewards wait for that dialog too.
    ++widgets_->rewardLists;
    if (data.withSkip)
        showSkipButton([this, data, state] {
            // Has to be set before skipRewards closes the open card: the closing schedules
            // showNextReward, which must find the mark and stop, or the list would end twice.
            state->startIndex = Skipped;
            skipRewards(data);
        });
    showNextReward(state, ribbon);
}

// Shows the card at the cursor and moves the cursor on. With three rewards and a start at 0 the
// calls use 0, 1 and 2, and the fourth finds 3 and ends the list. An empty list ends in the first
// call.
void PBase::showNextReward(const std::shared_ptr<GetRewardEvnetData>& data, RibbonType ribbon)
{
    if (data->startIndex == Skipped) return;
    const auto index = static_cast<std::size_t>(data->startIndex++);
    if (index >= data->rewards.size()) return endRewards(*data);
    const auto [itemId, count] = data->rewards[index];
    TipDialog* detail = ItemDetail::create(this, itemId, count, ribbon, ButtonType::Share);
    // An item without a detail is passed over. The cursor has already moved, so this cannot loop
    // on the same item.
    if (!detail) return showNextReward(data, ribbon);
    widgets_->itemDetail = detail;
    // Kept apart from itemDetail, which showItemDetail may meanwhile point at another popup that
    // the skip button must not close.
    if (data->withSkip) widgets_->skippedCard = detail;
    playDetailAudio(itemId, getGameNumber());
    detail->show(this, data->zOrder, true, 0, PopsIn, false);
    detail->setOnDialogCloseByTipModalDialog(
        [this, data, ribbon](ZvModalDialog*) {
            runActionDelay(TipDialog::TimeToLeave, [this, data, ribbon] { showNextReward(data, ribbon); });
        },
        false);
}

void PBase::endRewards(const GetRewardEvnetData& data)
{
    widgets_->endList(this, data.zOrder);
    if (data.withSkip) hideSkipButton();
    // Owns a copy of the data, because it may run after the list's own state is gone. goOn comes
    // first, so waiting actions run before onFinished.
    auto end = [data, goOn = whileShown([this] { goOnAfterRewards(); })]() mutable {
        goOn();
        endPopups(data);
    };
    if (data.showRewardsAtEnd)
        GetRewardsDialog::showView(data.rewards, end);
    else
        end();
}

void PBase::afterRewards(std::function<void()> action)
{
    if (widgets_->rewardLists > 0)
        widgets_->afterRewards.push_back(std::move(action));
    else
        action();
}

void PBase::goOnAfterRewards()
{
    --widgets_->rewardLists;
    std::deque<std::function<void()>>& waiting = widgets_->afterRewards;
    // The count is checked again before the next action, since an action may open a new list; the
    // rest then wait for that one.
    while (widgets_->rewardLists == 0 && !waiting.empty()) {
        // Taken out of the queue before the call, because the action may append to the queue.
        const auto next = std::move(waiting.front());
        waiting.pop_front();
        next();
    }
}

// Takes a copy, as it switches on the dialog with all rewards: a player who skips the cards still
// sees what they showed.
void PBase::skipRewards(GetRewardEvnetData data)
{
    playButtonEffect();
    if (TipDialog* open = widgets_->skippedCard) open->closeDialog();
    data.showRewardsAtEnd = true;
    endRewards(data);
}

void PBase::showSkipButton(std::function<void()> onClick)
{
    Ref<QzSprite>& button = widgets_->skipButton;
    if (!button) {
        button = QzSprite::create("game/ui/common/button/skip.png");
        if (!button) return;
        button->setName("skip_button");
        const Size size = button->contentSize();
        button->setPosition(m_visibleSize.width - size.width,
                            m_visibleSize.height - 2 * size.height - roomBeyondDesign().height / 2 + m_marginTop);
        addChild(button, SkipButtonZ);
    }
    // The button is created once and reused, so the current list replaces the click handler of the
    // one before.
    button->setOnClick([onClick = std::move(onClick)](Node*, QzTouchEvent&) { onClick(); });
    button->setVisible(true);
    button->setEnabled(true);
}

void PBase::hideSkipButton()
{
    if (!widgets_->skipButton) return;
    widgets_->skipButton->setEnabled(false);
    widgets_->skipButton->setVisible(false);
}

void PBase::showItemAccess(int itemId, int zOrder, int showType, std::function<void(ZvModalDialog*)> onClosed,
                           std::function<void(ItemBase*, ItemBaseAccess)> onChosen)
{
    ItemAccess* access = ItemAccess::create(itemId, this, std::move(onChosen));
    if (!access) return;
    access->show(this, zOrder, true, MaskOpacity, showType);
    access->setOnDialogCloseByTipModalDialog(std::move(onClosed));
}

// --- rewards in other places ---

QzLayer* PBase::createItemListLayer(const std::vector<ItemCount>& rewards, int alignment)
{
    constexpr float Gap = 8, Edge = 10, Height = 111;
    const auto count = static_cast<float>(rewards.size());
    // Three rewards need 2 * 10 + 3 * 81 + 2 * 8 = 279. The max keeps an empty list from counting
    // a gap of -1.
    const Size size{2 * Edge + ListCell * count + Gap * std::max(count - 1, 0.f), rewards.empty() ? 0 : Height};
    auto* panel = engine::create<QzLayer>();
    panel->setIgnoresAnchor(false);
    panel->setContentSize(size);
    panel->addChild(createListPlate(size, alignment), 0);
    float x = Edge;
    for (const ItemCount& reward : rewards) {
        QzLayer* cell = createListCell(reward);
        // exchange hands out the old x and stores the next one: 10, 99, 188.
        cell->setPosition(std::exchange(x, x + ListCell + Gap), 0);
        panel->addChild(cell, 1);
    }
    return panel;
}

void PBase::runRewardAction(QzSprite* sprite, int actionTag)
{
    struct Wobble {
        float degrees, duration;
    };
    constexpr Wobble wobbles[] = {{13, 0.12f}, {11, 0.09f}, {9, 0.06f}, {7, 0.03f}, {5, 0.01f}};

    sprite->stopActionsByTag(actionTag);
    // Swings around the saved rotation, because an action stopped halfway leaves the sprite
    // turned, and the tilt would add up over repeated calls.
    const float rest = sprite->getSavedRotation();
    std::vector<Action*> steps;
    // A wobble goes out, back, out the other way and back, with angle and time shrinking from one
    // to the next. The five take 4 * 0.31 = 1.24 seconds, so with the pause a round lasts 2.74.
    for (const Wobble& wobble : wobbles)
        for (const float degrees : {-wobble.degrees, 0.f, wobble.degrees, 0.f})
            steps.push_back(act::rotateTo(wobble.duration, rest + degrees));
    steps.push_back(act::delay(1.5f));
    sprite->runAction(act::repeatForever(act::sequence(steps)))->setTag(actionTag);
}

void PBase::playDetailAudio(int itemId, GameNumber scene)
{
    // The first match wins: in the dress store even gold sounds like a purchase. Items other than
    // gold and diamonds go by star: up to 3, exactly 4, or above.
    const auto sound = [&] {
        if (scene == GameNumber::DressStore) return "Common:coin_buy";
        if (itemId == ItemId::Gold) return "Common:coin";
        if (itemId == ItemId::Diamonds) return "Common:gem";
        const int star = GameQuestions::get().itemStar(itemId);
        return star <= 3 ? "Common:get" : star == 4 ? "Common:getRare" : "Common:getEpic";
    };
    AudioHelper::getInstance()->playGameEffect(sound());
}
