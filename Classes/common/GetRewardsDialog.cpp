/*
 * Shows a popup with the rewards a player has received, in centred rows of five that scroll
 * vertically. showView() goes through create() to init(), which loads the layout and has
 * createList() clone the layout's item cell once for each reward, with fill() setting the icon,
 * stars or amount. Once the dialog is shown, onShow() connects its closing to the caller's
 * callback.
 */
#include "Classes/common/GetRewardsDialog.h"

#include "Classes/common/PBase.h"
#include "Classes/game/util/GameQuestions.h"
#include "Classes/game/util/ItemKinds.h"
#include "framework/QzLayerJson.h"
#include "framework/QzScrollLayer.h"

namespace {

constexpr std::size_t InRow = 5;
constexpr float Gap = 15;
constexpr uint8_t MaskOpacity = 96;

// Null if there is no such child or it has another type, since dynamic_cast passes null through.
template <class T>
T* part(Node* cell, const char* name)
{
    return dynamic_cast<T*>(cell->findByName(name));
}

// A currency shows its amount, anything else its stars.
void fill(Node* cell, ItemCount reward)
{
    PBase::initItemIcon(part<QzSprite>(cell, "item_icon"), reward.itemId);
    const GameQuestions& player = GameQuestions::get();
    const bool isWorn = isDressItem(reward.itemId) || isRecipe(reward.itemId);
    const bool hasAmount = isSpecialItem(reward.itemId);
    if (Node* mark = cell->findByName("item_owned_icon"))
        mark->setVisible(isWorn && player.itemCount(reward.itemId) <= 1);
    if (auto* stars = part<QzSprite>(cell, "item_start")) {
        stars->setVisible(!hasAmount);
        if (!hasAmount)
            stars->loadSpriteTexture(
                "game/ui/common/icon/star_rank_00" + std::to_string(player.itemStar(reward.itemId)) + ".png", false);
    }
    auto* count = part<QzLayer>(cell, "item_num_label");
    if (count && hasAmount) UILabelHelper::reloadLabelWithLayerTemplate(count, std::to_string(reward.count));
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
    // Without a current scene nothing opens and onClosed isn't called.
    if (!scene) return;
    if (GetRewardsDialog* dialog = create(scene, rewards, std::move(onClosed)))
        dialog->show(scene, ZOrder, true, MaskOpacity);
}

bool GetRewardsDialog::init(PBase* scene, const std::vector<ItemCount>& rewards, std::function<void()> onClosed)
{
    if (!TipDialog::init("game/json/UI/System/tips/reward_popup.json", scene)) return false;
    onClosed_ = std::move(onClosed);
    setDialogTouchRect("reward_bg");
    showLayoutTexts();
    createList(rewards);
    return true;
}

void GetRewardsDialog::createList(const std::vector<ItemCount>& rewards)
{
    auto* model = need<QzLayer>("item_layer");
    auto* area = need<QzLayer>("item_scroll_layer");
    // The cell of the layout serves only as a pattern. Its copies are made visible one by one
    // below.
    model->setVisible(false);
    const Size cell = model->contentSize(), room = area->contentSize();
    const auto columns = static_cast<float>(std::min(rewards.size(), InRow));
    // Centres the columns without the gap after the last one: 3 cells of 100 in a room of 600 take
    // 330, so they start at 135. With more than five rewards the width of a full row counts, and a
    // shorter last row lines up with the left columns.
    const float start = (room.width - columns * (cell.width + Gap) + Gap) / 2;

    ObjectList<QzScrollItem> rows;
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        // Opens a row at indexes 0, 5, 10 and so on, before the cell is added, so rows.back()
        // exists and is the right row.
        if (i % InRow == 0) {
            auto* row = engine::create<QzLayer>();
            row->setContentSize({room.width, cell.height + Gap});
            row->useAnchor(0, 0);
            row->setX(area->boundingBox().left());
            rows.emplace_back(QzScrollItem::create(row, room.width, cell.height + Gap));
        }
        Node* copy = model->clone(false, false)->nodeInstance();
        copy->useAnchor(0, 0);
        copy->setPosition(start + static_cast<float>(i % InRow) * (cell.width + Gap), 0);
        copy->setVisible(true);
        rows.back()->getContentNode()->addChild(copy);
        fill(copy, rewards[i]);
    }
    // Has to be worked out before the rows are moved into the list. Two rows of 115 in a height of
    // 400 leave 170, so the list starts 85 down; if the rows are higher than the room, the offset
    // stays 0.
    const float free = room.height - static_cast<float>(rows.size()) * (cell.height + Gap);
    auto* list = engine::create<QzVScrollLayer>();
    list->initWithItems(std::move(rows), area->boundingBox(),
                        {.effectOpacity = 180, .effectColor = Gray, .startOffset = std::max(free / 2, 0.f)});
    area->parent()->addChild(list, area->zOrder() + 10);
    list->updateScrollPosition(0, 0);
}

void GetRewardsDialog::setTitleStr(const std::string& title) { write("title_label", title); }

void GetRewardsDialog::onShow()
{
    setClickOutsideCloseByTipModalDialog(true);
    setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) {
        // Calling an empty std::function would throw, and a caller may pass none.
        if (onClosed_) onClosed_();
    });
}
