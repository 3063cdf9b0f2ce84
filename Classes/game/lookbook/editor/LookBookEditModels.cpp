/*
 * Keeps the list of models and lets her add, remove, dress and pay for them. A row stands for a
 * key, not for a model: createModelScrollLayer makes one for each slot she has, filled or not, and
 * then one for each partner on the stage. Taps look the key up on the stage anew, and
 * refreshModelRows shows which slots are filled and which model is selected. The list has to be
 * rebuilt when slots or partners change.
 */
#include "Classes/game/lookbook/editor/LookBookEdit.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/rows/LookBookEditorRows.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/wardrobe/FreeDressRoom.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

namespace {

using Row = LookBookModelMenu;

constexpr int FirstModel = LookBookComposition::FirstModel;
constexpr int RemoveOrder = 3000;

// The first slot is free and each bought one adds the next lower key: with 2 bought, the last is
// FirstModel - 2, which makes three. Clamping keeps a count out of range from giving more than
// MostModels slots or none.
int keyOfLastSlot()
{
    const int bought = GameManager::getInstance()->summaryData.lookbookModelCount;
    return FirstModel - std::clamp(bought, 0, LookBookComposition::MostModels - 1);
}

} // namespace

void LookBookEdit::initModelList()
{
    Node* area = need<Node>("control_player_layer");
    modelList_ = CusTableScroll::create(CusTableScrollType::Horizontal, {{}, area->contentSize()},
                                        createRow<Row>(need<QzLayer>("player_item")));
    modelList_->setName("model_list");
    modelList_->setItemSpace(10, 10, 0);
    area->addChild(modelList_);
    onIcon("control_player_add", [this] { offerModelSlot(); });
}

void LookBookEdit::createModelScrollLayer()
{
    std::vector<CusTableLoadData> rows;
    for (int key = FirstModel; key >= keyOfLastSlot(); --key) rows.emplace_back().key = key;
    // Partners come from the stage, so it has to be loaded before this runs.
    for (const EditModel* model : stage_.models())
        if (!model->isOwn()) rows.emplace_back().key = model->getItemId();
    modelList_->setItems(rows, -1);
    for (Row* row : rowsOf<Row>(modelList_)) {
        const int key = row->modelKey;
        row->setItemEvent([this, key] { onModelIconClicked(key); }, [this, key] { deleteModel(key); },
                          [this, key] { playButtonEffect(), addModel(key); });
    }
}

void LookBookEdit::refreshModelRows()
{
    for (Row* row : rowsOf<Row>(modelList_)) {
        const EditItem* model = stage_.find(row->modelKey);
        row->setActivate(model);
        // Without the first check an empty slot would look selected whenever nothing is, as both
        // pointers are null.
        row->setIsSelected(model && model == selected_);
    }
}

void LookBookEdit::onModelIconClicked(int key)
{
    playButtonEffect();
    if (EditItem* model = stage_.find(key)) select(model->isSelected() ? nullptr : model);
}

void LookBookEdit::addModel(int key)
{
    // A slot that is filled keeps its model and outfit.
    if (stage_.find(key)) return;
    select(stage_.addModel(key, ClothesSet::getDefaultSet(GameManager::getInstance()->playerData.getSkin())));
}

void LookBookEdit::deleteModel(int key)
{
    playButtonEffect();
    // Makes the handler for either button; both share one click guard, so a quick second tap is
    // ignored.
    const auto answer = [this, key](bool removes) {
        return [=, this](TipDialog* popup) {
            if (!QzUtils::canClick("ONUPDATEFAILED", 2000)) return;
            if (!removes) return popup->closeAndPlayCloseEffect();
            popup->closeDialog();
            // dressSelectedModel and updateEnterCommand use this key, so it mustn't stay on a
            // model that is gone.
            if (selectedModelKey_ == key) selectedModelKey_ = FirstModel;
            removeFromStage(stage_.find(key));
        };
    };
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(1162, this, answer(false), answer(true)))
        popup->show(this, RemoveOrder);
}

void LookBookEdit::offerModelSlot()
{
    const std::optional<ItemCount> price = nextModelSlotPrice();
    if (!price) return tell("700324");
    const auto [currency, amount] = *price;
    const auto buy = [this](TipDialog* popup) {
        popup->closeAndPlayCloseEffect();
        // The count of bought slots must have risen by the time this runs. If it goes from 1 to 2,
        // keyOfLastSlot() moves from FirstModel - 1 to FirstModel - 2, and the new slot gets its
        // model at once.
        buyModelSlot(whileShown([this] {
            createModelScrollLayer();
            addModel(keyOfLastSlot());
        }));
    };
    const ItemBase* money = ItemDataManager::getInstance()->getItemById(currency);
    showQuestion(
        this, 1161,
        {{"<money_count>", std::to_string(amount)}, {"<money_name>", money ? money->name : ""}, {"<item_count>", "1 "}},
        buy);
}

void LookBookEdit::dressSelectedModel()
{
    constexpr auto ForLookBook = static_cast<int>(FreeDressRoom::Mode::ForLookBook);
    const auto* model = dynamic_cast<const EditModel*>(stage_.find(selectedModelKey_));
    // A partner's outfit isn't hers to change. The cast gives null as well when the key isn't on
    // the stage.
    if (!model || !model->isOwn()) return tell("700325");
    openScene(GameNumber::FreeDressRoom,
              RoomCommand::create({.taskId = ForLookBook, .clothesSet = model->outfit(), .roomBgId = backgroundId_}),
              true);
}
