/*
 * Builds a dialog with one cell for each item of a reward, copied from a pattern in the layout and
 * centred as a row.
 */
#include "events/ActivityRewardDetailDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "events/pieces/Cells.h"

#include <algorithm>

namespace {

// It wraps between words, and one that is too wide for the place makes all of it smaller.
void writeName(QzLayer* place, const std::string& name)
{
    // With each word on its own line, the label is as wide as its longest word. The real name is
    // then wrapped at that width or at the room, whichever is larger, and scaled to fit. A word of
    // 120 in a room of 100 gives a scale of 0.83, and one of 60 leaves it at 1.
    std::string words = name;
    std::ranges::replace(words, ' ', '\n');
    engine::Label* label = UILabelHelper::createLabel(place, words);
    const float widest = label->contentSize().width, room = place->contentSize().width;
    label->setText(name);
    label->setHAlign(engine::HAlign::Center);
    TextHelper::setLabelDisplayWidth(label, std::max(widest, room));
    label->setScale(room / std::max(widest, room));
}

class RewardDetail : public TipDialog {
public:
    bool init(const std::vector<ItemCount>& items, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/dailytask/dailytask_reward_view_popup.json", scene)) return false;
        setDialogTouchRect("view_bg");
        writeOwnText("title_name_label");

        constexpr float Step = 100;
        auto* pattern = need<QzLayer>("item_layer");
        // The row is centred on the pattern: three items stand at -100, 0 and 100, two at -50 and
        // 50.
        float offset = -Step * static_cast<float>(std::ssize(items) - 1) / 2;
        for (const ItemCount& item : items) {
            // The exchange passes on the present offset and moves it one step for the next cell.
            const LayoutPart cell = copyBeside(pattern, {std::exchange(offset, offset + Step), 0});
            PBase::initItemIcon(cell.sprite("item_icon"), item.itemId);
            // A single item keeps the label as the pattern has it.
            if (item.count > 1) cell.write("item_num_label", "x" + std::to_string(item.count));
            writeName(cell.find<QzLayer>("item_name_label"), ItemConfigHelper::getItemName(item.itemId));
        }
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

} // namespace

void ActivityRewardDetailDialog::showView(const std::vector<ItemCount>& items, PBase* scene)
{
    if (auto* dialog = engine::create<RewardDetail>(items, scene)) dialog->show(scene);
}
