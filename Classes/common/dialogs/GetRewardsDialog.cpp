/*
 * Shows rewards as a scrolling list with up to five cells in a row. init() loads the layout, then
 * createList() copies the layout's model cell for each reward, has fill() choose its marks, and
 * shrinks the panel when the rows need less than the room they have. Once shown, the dialog closes
 * on a tap outside it, and its closing runs onClosed_.
 */
#include "Classes/common/dialogs/GetRewardsDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "framework/lists/QzScrollLayer.h"

namespace {

constexpr std::size_t InRow = 5;
constexpr float Gap = 15;
constexpr uint8_t MaskOpacity = 96;

// Clothes and recipes show their stars. So does what comes alone, unless it is a currency; anything else says how many.
void fill(const LayoutPart& cell, ItemCount reward)
{
    const GameQuestions& player = GameQuestions::get();
    const bool isWorn = isDressItem(reward.itemId) || isRecipe(reward.itemId);
    // A special item shows its number even for 1, and other items that aren't worn do so from 2
    // on. Three of a plain item show "3" and no stars, one shows its stars, and two of the same
    // dress show stars and no number.
    const bool hasAmount = isSpecialItem(reward.itemId) || (!isWorn && reward.count > 1);
    PBase::initItemIcon(cell.sprite("item_icon"), reward.itemId);
    cell.show("item_owned_icon", isWorn && player.itemCount(reward.itemId) <= 1);
    ItemMarks::showStars(cell.sprite("item_start"), hasAmount ? 0 : player.itemStar(reward.itemId));
    if (hasAmount) cell.write("item_num_label", std::to_string(reward.count));
}

} // namespace

GetRewardsDialog* GetRewardsDialog::create(PBase* scene, const std::vector<ItemCount>& rewards,
                                           std::function<void()> onClosed)
{
    return engine::create<GetRewardsDialog>(scene, rewards, std::move(onClosed));
}

void GetRewardsDialog::showView(const std::vector<ItemCount>& rewards, std::function<void()> onClosed)
{
    PBase* scene = PBase::getInstance();
    if (!scene) return;
    if (GetRewardsDialog* dialog = create(scene, rewards, std::move(onClosed)))
        dialog->show(scene, ZOrder, true, MaskOpacity);
}

bool GetRewardsDialog::init(PBase* scene, const std::vector<ItemCount>& rewards, std::function<void()> onClosed)
{
    // The layout has to be loaded first, since everything after this looks up nodes in it.
    if (!TipDialog::init("game/json/UI/System/tips/reward_popup.json", scene)) return false;
    onClosed_ = std::move(onClosed);
    createList(rewards);
    showLayoutTexts();
    // Comes after createList(), which may have shrunk this panel.
    setDialogTouchRect("reward_bg");
    return true;
}

void GetRewardsDialog::createList(const std::vector<ItemCount>& rewards)
{
    auto* model = need<QzLayer>("item_layer");
    auto* area = need<QzLayer>("item_scroll_layer");
    model->setVisible(false);
    const Size cell = model->contentSize(), room = area->contentSize();
    const auto columns = static_cast<float>(std::min(rewards.size(), InRow));
    // Centres the widest row; one Gap is added back because the last cell has none after it. With
    // a room of 700, cells of 100 and five columns, start is (700 - 575 + 15) / 2 = 70. A shorter
    // last row begins at the same x, so it lines up on the left.
    const float start = (room.width - columns * (cell.width + Gap) + Gap) / 2;

    ObjectList<QzScrollItem> rows;
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        // True for the first reward, so rows.back() below has a row to give. Twelve rewards make
        // rows of 5, 5 and 2.
        if (i % InRow == 0) {
            auto* row = engine::create<QzLayer>();
            row->setContentSize({room.width, cell.height + Gap});
            row->useAnchor(0, 0);
            row->setX(area->boundingBox().left());
            rows.emplace_back(QzScrollItem::create(row, room.width, cell.height + Gap));
        }
        Node* copy = model->clone(false, false)->nodeInstance();
        copy->useAnchor(0, 0);
        copy->setX(start + static_cast<float>(i % InRow) * (cell.width + Gap));
        // The model was hidden above, and its copy may be hidden too.
        copy->setVisible(true);
        rows.back()->getContentNode()->addChild(copy);
        fill(LayoutPart(copy), rewards[i]);
    }
    // The height that the rows leave over. With a room of 400 and rows of 115, two rows leave 170
    // and the panel shrinks by that; four rows need 460, so free is 0 and the list has to scroll.
    const float free = std::max(room.height - static_cast<float>(rows.size()) * (cell.height + Gap), 0.f);
    shrinkPanel("reward_bg", {0, free});
    auto* hint = need<QzLayer>("close_label");
    // The hint moves by as much as the panel loses in height.
    hint->setY(hint->y() + free);
    auto* list = engine::create<QzVScrollLayer>();
    // The rows are moved into the list here, so their number had to be read before.
    list->initWithItems(std::move(rows), area->boundingBox(), {.effectOpacity = 180, .effectColor = Gray});
    area->parent()->addChild(list, area->zOrder() + 10);
    list->updateScrollPosition(0, 0);
}

void GetRewardsDialog::setTitleStr(const std::string& title) { write("title_label", title); }

void GetRewardsDialog::onShow()
{
    setClickOutsideCloseByTipModalDialog(true);
    setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) {
        // Empty when the caller passed no callback.
        if (onClosed_) onClosed_();
    });
}
