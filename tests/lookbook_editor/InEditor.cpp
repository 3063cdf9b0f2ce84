/*
 * Drives the look editor as a player would, by taps, drags and typing, and reads the results back
 * from the stage and the lists. Tests arrive with props and money, open the editor and then work
 * through its tabs. The list helpers need the matching tab to be open already, and the waits after
 * input let the scene catch up. A failed ASSERT in a helper ends just that helper, not the test.
 */
#include "tests/lookbook_editor/InEditor.h"

#include "Classes/game/lookbook/rows/LookBookEditorRows.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/RoomBase.h"

void InEditor::arriveEquipped(std::map<int, int> items)
{
    // Neither insert nor emplace replaces an entry, so the caller's counts win: a Butterfly count
    // of 0 leaves her without one.
    items.insert({{ItemId::Gold, 10000}, {ItemId::Diamonds, 500}});
    for (const int item : {Bird, Butterfly, RoseTree, Lantern, Balloons, HatBoxes, Petals, Stardust, CoverGirl})
        items.emplace(item, 1);
    arrive({.items = items});
}

void InEditor::wearDress(int itemId)
{
    // The cast to a reference throws when the current scene isn't a room.
    dynamic_cast<RoomBase&>(*PBase::getInstance()).dressClothes(itemId);
    player.wait(0.3);
}

void InEditor::startLook()
{
    openLookbook();
    go("btn_camera", GameNumber::FreeDressRoom);
    wearDress(Pinafore);
    go("done_button", GameNumber::LookBookEdit);
}

void InEditor::openEditor()
{
    ClothesSet outfit = ClothesSet::getDefaultSet();
    outfit.setItem(DressType::Dress, Pinafore);
    ASSERT_TRUE(
        open(GameNumber::LookBookEdit, LookBookEditCommand::create({.outfit = outfit, .backgroundId = FirstRoom})));
    player.wait(0.3);
}

std::vector<int> InEditor::order()
{
    // Sorted by zOrder, which must differ between the pieces, as a second one at the same height
    // would replace the first.
    std::map<int, int> byOrder;
    const LookBookComposition view = stage();
    for (const auto& [id, node] : view.nodes) byOrder[node.zOrder] = id;
    for (const auto& [part, card] : view.cards) byOrder[card.zOrder] = 1000 + part;
    std::vector<int> ids;
    for (const auto& [z, id] : byOrder) ids.push_back(id);
    return ids;
}

Node* InEditor::entry(int itemId)
{
    auto* list = dynamic_cast<CusTableScroll*>(player.waitFor("edit_list"));
    for (auto* row : rowsOf<LookBookEditMenu>(list)) {
        if (row->entry.itemId != itemId) continue;
        list->scrollToItemByIndex(row->index);
        list->loadDefItems(row->index);
        player.wait(0.1);
        return row;
    }
    // The failure is noted and the list returned in place of the row, so the caller still gets a
    // node to press.
    ADD_FAILURE() << itemId << " isn't listed";
    return list;
}

std::vector<int> InEditor::listed()
{
    std::vector<int> ids;
    for (auto* row : rowsOf<LookBookEditMenu>(dynamic_cast<CusTableScroll*>(player.waitFor("edit_list"))))
        ids.push_back(row->entry.itemId);
    return ids;
}

void InEditor::pick(int itemId) { press(entry(itemId), "control_item_icon"); }

Node* InEditor::modelRow(int key)
{
    auto* list = dynamic_cast<CusTableScroll*>(player.waitFor("model_list"));
    for (auto* row : rowsOf<LookBookModelMenu>(list))
        if (row->modelKey == key) return row;
    return nullptr;
}

void InEditor::tapModel(int key)
{
    press("control_tab_model_layer");
    ASSERT_TRUE(modelRow(key)) << key;
    press(modelRow(key), "control_player_01_icon");
}

void InEditor::write(const std::string& field, const std::string& words)
{
    player.tap(field + "_field");
    player.type(words);
    player.wait(0.2);
}

void InEditor::caption(const std::string& words)
{
    press("control_tab_text_layer");
    write("control_text_label", words);
}

void InEditor::askToPublish()
{
    // When the crop frame is already open, it goes straight on to the question.
    if (!player.find("diary_frame_ok_btn")) press("lb_show_button");
    press("diary_frame_ok_btn");
}

void InEditor::publishLook()
{
    askToPublish();
    press("button_70040");
}

void InEditor::dismissRewards()
{
    for (player.wait(1); player.find("item_detail"); player.wait(1.5)) player.tap(Vec2{384, 60});
}

void InEditor::openPost(const std::string& id)
{
    LookBookLogItem* card = list()->rowOf(id);
    ASSERT_TRUE(card) << id;
    list()->scrollToItemByIndex(card->index);
    player.wait(0.3);
    press(card, "list_diary_img");
    player.wait(0.3);
    ASSERT_TRUE(player.find("post_detail"));
}

std::string InEditor::newestPost(int owner)
{
    const auto posts = bookOf(owner).posts;
    // An empty id means that the owner has no posts.
    return posts.empty() ? "" : std::to_string(*posts.rbegin());
}

void InEditor::fillSlots(int posts)
{
    // The offset falls by an hour per post, from 20 hours at the first, so later looks are newer;
    // four dresses take turns.
    for (int i = 0; i < posts; ++i) publish(code, viewOf("Look " + std::to_string(i), 320001 + i % 4), 3600 * (20 - i));
    comeAgain();
}
