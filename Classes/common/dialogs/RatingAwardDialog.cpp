/*
 * Opens a popup with the player's level, an experience bar that fills up and a row of rewards that
 * grow in one after the other. showView() builds the dialog and shows it; init() fills the layout
 * and starts the timed actions, and onShow() arranges the closing once the modal host is there.
 * Level and experience are read from what the player owns, so the gain must have been added
 * before. The caller's callback runs when the dialog starts to close.
 */
#include "Classes/common/dialogs/RatingAwardDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "engine/animation/Action.h"
#include "framework/lists/QzScrollLayer.h"

namespace {

constexpr float ShowTime = 0.3f, BetweenRewards = 0.12f; // seconds: the dialog, then one reward after the other
constexpr float CellsInView = 3.5f;                      // when not all fit: the half one says that there are more

class Dialog : public TipDialog {
public:
    bool init(const std::vector<ItemCount>& rewards, int experience, std::function<void()> onClosed, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/rating/rating_reward_popup.json", scene)) return false;
        onClosed_ = std::move(onClosed);
        setDialogTouchRect("bg_reward");
        showLevel(experience);
        createList(rewards);
        showLayoutTexts();
        return true;
    }

private:
    // The owned experience must include the gain already: with 500 owned and 40 gained the bar
    // starts at the share for 460 and, after ShowTime, runs up to the share for 500.
    void showLevel(int gained)
    {
        const int level = owned(ItemId::PlayerLevel);
        const int experience = owned(ItemId::Experience);
        write("level_label", "Lv." + std::to_string(level));
        write("exp_num_label", "+" + std::to_string(gained));

        ProgressNode* bar = barOf(need<QzSprite>("exp_bar"));
        bar->setPercentage(ExpConfigHelper::percentOfLevel(experience - gained, level));
        bar->runAction(act::sequence(
            {act::delay(ShowTime), act::progressTo(0.6f, ExpConfigHelper::percentOfLevel(experience, level))}));
    }

    void createList(const std::vector<ItemCount>& rewards)
    {
        auto* model = need<QzLayer>("reward_item_layer");
        auto* area = need<QzLayer>("reward_item_scroll_rect");
        model->setVisible(false);
        const Size room = area->contentSize();
        const bool fits = model->contentSize().width * static_cast<float>(rewards.size()) <= room.width;
        const float width = fits ? model->contentSize().width : room.width / CellsInView;
        auto* content = engine::create<QzLayer>();
        content->setContentSize({std::max(room.width, width * static_cast<float>(rewards.size())), room.height});
        content->useAnchor(0, 0);

        float wait = ShowTime;
        // Centre of the first cell. In a room of 700 four cells of 160 fit, so x starts at (700 -
        // 640 + 160) / 2 = 110 and the row is centred. Six would need 960: each then gets 700 /
        // 3.5 = 200, the content grows to 1200 and x starts at 100.
        float x = (content->contentSize().width - width * static_cast<float>(rewards.size()) + width) / 2;
        for (const ItemCount& reward : rewards) {
            Node* cell = model->clone(false, false)->nodeInstance();
            cell->useAnchor(0.5f, 0.5f);
            cell->setPosition(x, room.height / 2);
            cell->setVisible(true);
            content->addChild(cell);
            PBase::initItemIcon(dynamic_cast<QzSprite*>(cell->findByName("reward_item_icon")), reward.itemId);
            if (reward.count > 1) LayoutPart(cell).write("reward_num_label", std::to_string(reward.count));
            if (Node* mark = cell->findByName("s_drop")) mark->setVisible(false);
            cell->setScale(0.01f);
            // The first one and the gold can be heard, too.
            const char* key = reward.itemId == ItemId::Gold ? "Common:coin"
                              : &reward == &rewards.front() ? "Common:get"
                                                            : nullptr;
            // Null for a silent reward. Gold is asked about first, so a first reward that is gold
            // plays only the coin.
            Action* sound = key ? act::call([key] { AudioHelper::getInstance()->playGameEffect(key); }) : nullptr;
            cell->runAction(
                act::sequence({act::delay(wait), sound, act::ease(act::scaleTo(0.3f, 1), Easing::BackOut)}));
            wait += BetweenRewards;
            x += width;
        }
        auto* list = engine::create<QzHScrollLayer>();
        list->initWithItems({QzScrollItem::create(content, content->contentSize().width, room.height)}, {{}, room},
                            {.effectOpacity = 180, .effectColor = Gray});
        area->addChild(list);
    }

    void onShow() override
    {
        // The order matters: this call sets a close handler of its own, which the next one
        // replaces. The other way round onClosed_ would be lost. The false below leaves out the
        // close sound.
        setClickOutsideCloseByTipModalDialog(true);
        setOnDialogCloseByTipModalDialog(
            [this](ZvModalDialog*) {
                if (onClosed_) onClosed_();
            },
            false);
    }

    std::function<void()> onClosed_;
};

} // namespace

// Without the layout nothing is shown, and onClosed doesn't run.
void RatingAwardDialog::showView(const std::vector<ItemCount>& rewards, int experience, std::function<void()> onClosed,
                                 PBase* scene)
{
    if (auto* dialog = engine::create<Dialog>(rewards, experience, std::move(onClosed), scene)) dialog->show(scene);
}
