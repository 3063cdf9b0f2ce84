/*
 * Builds the list of a chapter's one-time rewards, with a status worked out for each level as its
 * row is made. A row keeps its level and status from the start, while its texts, icons and buttons
 * are made later, in fillView. A status set before then is merely stored, and fillView ends by
 * applying it. A tap on the claim button goes out through the row's callback; the row doesn't
 * change its own status.
 */
#include "Classes/game/scene/map/LevelBonusMenu.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

bool LevelBonusMenu::init(int chapter, QzLayer* pattern, const Rect& view)
{
    // Accepted beside 0, so the rows are still built; with another result init fails before a row
    // is made.
    constexpr int NoRows = -4;
    constexpr float BetweenRows = 18;
    std::vector<int> ready;
    const int result = DataManager::getInstance()->getOnetimeRewardReadyTaskListInChapter(chapter, ready);
    if (result != 0 && result != NoRows) return false;

    std::vector<LazyRow*> rows;
    for (const int serial : ChapterConfigHelper::getTaskWithOnetimeRewardInChapter(chapter)) {
        using enum LevelBonusMenuItem::Status;
        // Chapter 3 and serial 7 give level 307. The ready list holds such full ids, not serials.
        const int level = chapter * 100 + serial;
        // The ready list is asked first, so a level in it is Ready whatever canClaimTaskReward
        // says. For the rest a true from that means Claimed.
        const auto status = std::ranges::count(ready, level) > 0                    ? Ready
                            : GameManager::getInstance()->canClaimTaskReward(level) ? Claimed
                                                                                    : NotEarned;
        rows.push_back(engine::create<LevelBonusMenuItem>(pattern, level, status));
    }
    return LazyRowList::init(rows, view, BetweenRows);
}

bool LevelBonusMenuItem::init(QzLayer* pattern, int level, Status status)
{
    level_ = level;
    status_ = status;
    setName("present_" + std::to_string(level));
    return LazyRow::init(pattern);
}

void LevelBonusMenuItem::fillView()
{
    parts().write("reward_entry_task_label",
                  TaskConfigHelper::getTaskSerial(level_) + ' ' + TextHelper::translateEntryById("1015"));
    const std::vector<ItemCount> rewards = TaskConfigHelper::getTaskOneTimeRewardInfo(level_);
    // The first two rewards are shown, in the labels ending in 001 and 002; more are left out, and
    // with fewer a label isn't written.
    for (std::size_t i = 0; i < std::min<std::size_t>(rewards.size(), 2); ++i) {
        initSingleIcon(i == 0, rewards[i].itemId);
        parts().write("reward_entry_name00" + std::to_string(i + 1) + "_label",
                      ItemConfigHelper::getItemName(rewards[i].itemId, rewards[i].count));
    }
    notEarned_ = putButton(40006);
    claim_ = putButton(40005);
    notEarned_->setEnabled(false);
    onCellTap(claim_, [this] {
        // Looked up at the tap, so setOnClaim may come after the view is built, or not at all.
        if (onClaim_) onClaim_();
    });
    setItemStatus(status_);
}

// The two lie across each other, the first above left.
void LevelBonusMenuItem::initSingleIcon(bool isFirst, int itemId)
{
    auto* area = parts().find<QzLayer>("reward_entry_icon");
    QzSprite* icon = PBase::createItemIcon(itemId);
    if (!area || !icon) return;
    const Size room = area->contentSize(), size = icon->contentSize();
    const float share = ItemDataManager::getInstance()->getRecipeById(itemId) ? 0.8f : 0.7f;
    // The tighter side decides, and a small icon is never enlarged. With a share of 0.7, a 200 by
    // 100 icon in a 100 by 100 area gets min(0.35, 0.7, 1) = 0.35.
    icon->setScale(std::min({share * room.width / size.width, share * room.height / size.height, 1.f}));
    icon->useAnchor(isFirst ? Vec2{0, 1} : Vec2{1, 0});
    icon->setPosition(isFirst ? Vec2{1, room.height - 1} : Vec2{room.width - 1, 1});
    area->addChild(icon, isFirst ? 100 : 200);
}

TextButton* LevelBonusMenuItem::putButton(int style)
{
    TextButton* button = TextButton::createFromConfig(style, "game_arial");
    if (Node* place = parts().find("button_" + std::to_string(style))) {
        button->addByPlaceHolder(place);
        // Fitted by width alone; the height follows in proportion. Without a placeholder the
        // button keeps its own size in the row.
        button->setScale(place->contentSize().width / button->contentSize().width);
    } else
        addChild(button);
    button->setName(style == 40005 ? "claim_button" : "not_earned_button");
    return button;
}

void LevelBonusMenuItem::setItemStatus(Status status)
{
    status_ = status;
    // Without a view there are no buttons to switch yet; the stored status is enough for fillView.
    if (!hasView()) return;
    notEarned_->setVisible(status == NotEarned);
    claim_->setVisible(status == Ready);
    parts().show("reward_entry_claimed", status == Claimed);
}

void LevelBonusMenuItem::addSurroundingEffect()
{
    constexpr int SparkZ = 2000, SparkTag = 12000;
    constexpr float Corner = 9, Speed = 100;
    PBase* scene = PBase::getInstance();
    if (status_ != Ready || !scene) return;
    // claim_ is null until the view has been built, so this has to come before its size is read.
    loadView();
    const float right = claim_->contentSize().width - 1, top = claim_->contentSize().height - 1;
    Vec2 from{1, 1 + Corner};
    scene->playParticle("particles/bonus001.plist", claim_, from, SparkZ, SparkTag);
    Node* spark = claim_->childByTag(SparkTag);
    if (!spark) return;
    std::vector<Action*> round;
    // The path runs up the left side and clockwise, cutting the corners, and ends where it began
    // so that the loop doesn't jump. Dividing each length by Speed keeps the pace even: a stretch
    // of 182 units takes 1.82 seconds.
    for (const Vec2 to : {Vec2{1, top - Corner},
                          {1 + Corner, top},
                          {right - Corner, top},
                          {right, top - Corner},
                          {right, 1 + Corner},
                          {right - Corner, 1},
                          {1 + Corner, 1},
                          from})
        round.push_back(act::moveTo((to - std::exchange(from, to)).length() / Speed, to));
    spark->runAction(act::repeatForever(act::sequence(round)));
}

std::string LevelBonusMenuItem::generateNameText(const std::vector<ItemCount>& rewards)
{
    std::string text;
    for (const ItemCount& reward : rewards) {
        if (!text.empty()) text += '\n';
        // A single piece goes without its number, as in "Gold" rather than "1 Gold".
        if (reward.count > 1) text += std::to_string(reward.count) + ' ';
        text += ItemConfigHelper::getItemName(reward.itemId);
    }
    return text;
}
