/*
 * Times the opening of the settings and of a choice of 300 avatar frames, then counts scene nodes
 * to see whether repeated tapping leaves any behind. The steps build on each other: the frames are
 * added after arrival, and the help topics are tapped in the settings scene that the first
 * measurement opened.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/settings/AvatarFrameSettingDialog.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "benches/Bench.h"
#include "tests/support/Journey.h"

namespace {

int nodesOf(const Node* node)
{
    int nodes = 1;
    for (const Ref<Node>& child : node->children()) nodes += nodesOf(child);
    return nodes;
}

class Collector : public Journey {
public:
    void TestBody() override
    {
        arrive();
        auto& frames = ItemDataManager::getInstance()->avatarFrameMap;
        // Ends by the size of the map, so an id that is already there doesn't count twice. Frame
        // 80001 must exist, as at throws without it.
        for (int id = 83000; frames.size() < 300; ++id) {
            AvatarFrameItem& frame = frames[id];
            frame.id = id;
            frame.hideUntil = 1;
            frame.iconFile = frames.at(80001).iconFile;
        }

        milliseconds("Opening the settings", 100, [&] {
            SceneManager::replaceScene(createGameSettings(nullptr));
            player.step();
        });
        player.wait(2);
        milliseconds("Opening a choice of 300 frames", 100, [&] {
            AvatarFrameSettingDialog::showView();
            player.step();
            // Climbs to the ancestor right below the scene, so that the whole dialog goes and not
            // just its list.
            Node* host = player.find("scroll_rect");
            while (host->parent() != PBase::getInstance()) host = host->parent();
            host->removeFromParent();
        });

        closePopups();
        AvatarFrameSettingDialog::showView();
        measureGrowth("frames", {"frame_80001", "frame_0"});
        closePopups();
        player.tap("help_tab_layer");
        measureGrowth("help topics", {"help_topic_1", "title_close", "help_topic_4", "title_close"});
    }

private:
    // The taps must lead back to where they began. The first round sets the count, ten follow
    // unread and the twelfth is compared with it, so one node left by each round would show as 11.
    void measureGrowth(const std::string& what, const std::vector<std::string>& taps)
    {
        const auto tapThrough = [&] {
            for (const std::string& name : taps) player.wait(1), player.tap(name);
            player.wait(2);
            return nodesOf(player.scene());
        };
        const int first = tapThrough();
        for (int round = 0; round < 10; ++round) tapThrough();
        figure("Nodes gained by tapping through " + what, tapThrough() - first, bench::Goal::AtMost, 0);
    }
};

} // namespace

BENCH(settings) { Collector().TestBody(); }
