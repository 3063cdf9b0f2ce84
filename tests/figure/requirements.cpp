/*
 * Shows the wishes of a level in two dialogs and checks how far the worn clothes meet them.
 * PlainRoom plays the dressing room: it hands out the wishes, lets its figure's outfit count what
 * is met, and writes down a request to search. The fixture gives the room three wishes and puts
 * two items on the figure, so the dialogs have met and unmet rows to show.
 */
#include "Classes/game/scene/dressup/RequirementRoom.h"
#include "Classes/game/scene/dressup/RoomTaskSubmitDialog.h"
#include "Classes/game/scene/dressup/TaskHintDialog.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "tests/scenes/Stage.h"

namespace {

// A dressing room with nothing but a figure.
class PlainRoom : public PlainScene, public RequirementRoom {
public:
    bool init(std::vector<DressLimitStruct> wanted)
    {
        wanted_ = std::move(wanted);
        if (!PlainScene::init(GameNumber::Room)) return false;
        figure = RoomModel::create();
        addChild(figure);
        return true;
    }
    const std::vector<DressLimitStruct>& getTaskRequirment() const override { return wanted_; }
    int getRoomModelDressLimitStatisfied(const DressLimitStruct& requirement) const override
    {
        return figure->outfit().getDressLimitStatisfied(requirement);
    }
    void showSearchMenu(const DressLimitStruct& requirement, int index, int) override
    {
        // Opens no menu. The text left here tells a test that the dialog passed the request on.
        searched = requirement.text + " " + std::to_string(index);
    }

    RoomModel* figure = nullptr;
    std::string searched;

private:
    std::vector<DressLimitStruct> wanted_;
};

class Requirements : public testing::Test {
protected:
    Requirements()
    {
        if (ItemDataManager::getInstance()->dressMap.empty()) ItemDataManager::getInstance()->initConfigData();
        const auto wish = [](const char* text, int count, DressType part) {
            DressLimitStruct requirement;
            requirement.text = text;
            requirement.count = count;
            requirement.part = static_cast<int>(part);
            return requirement;
        };
        // The tests look for the first text without its <br>, so the mark must not reach the rows.
        room = create<PlainRoom>(std::vector{
            wish("A hat <br>for the sun", 1, DressType::Head), wish("Something to carry", 1, DressType::Bag),
            wish("A dress with a very long name, far too long for one row", 2, DressType::Dress)});
        player.scene()->addChild(room, 0, PBase::SceneTag);
        // The part follows from the id: 390001 / 10000 = 39 and 320001 / 10000 = 32. Nothing is
        // put on for the bag, whose wish stays at 0/1.
        for (const int itemId : {390001, 320001})
            room->figure->onModelItemChange(static_cast<DressType>(itemId / 10000), itemId, true, true);
    }

    Player player;
    PlainRoom* room = nullptr;
};

} // namespace

TEST_F(Requirements, AreListedWithTheLevelsStory)
{
    auto* hint = TaskHintDialog::create(102, room);
    ASSERT_TRUE(hint);
    hint->show(room, 500, false, 0);
    hint->reloadRequirementSatisfiedStatus();
    player.wait(1);
    player.takePicture("hint");
    EXPECT_TRUE(player.sees("A hat for the sun    1/1"));
    EXPECT_TRUE(player.sees("Something to carry    0/1"));
    // Just two items are worn, yet this wish with a count of 2 is expected to be met in full.
    EXPECT_TRUE(player.sees("A dress with a very long name, far too long for one row    2/2"));

    player.tap("requirment_search_btn");
    player.wait(1);
    EXPECT_FALSE(room->searched.empty());
    // The row was there before the tap, so its absence shows that searching takes the hint away.
    EXPECT_FALSE(player.sees("Something to carry    0/1"));
}

TEST_F(Requirements, StopAnOutfitThatMissesThem)
{
    auto* dialog = RoomTaskSubmitDialog::create(room);
    ASSERT_TRUE(dialog);
    dialog->show(room, 500, false);
    dialog->reloadRequirementSatisfiedStatus();
    player.wait(1);
    player.takePicture("missing_requirements");
    EXPECT_TRUE(player.sees("Something to carry    0/1"));
    player.tap("button_40059");
    player.wait(1);
    // Here too the missing row stands for the whole dialog: the button has closed it.
    EXPECT_FALSE(player.sees("Something to carry    0/1"));
}
