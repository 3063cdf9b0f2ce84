/*
 * Plays a small skeleton, described by an atlas and a JSON text, and checks its poses, callbacks,
 * skins and pixels. The fixture writes both texts to a folder, loads them in the order page,
 * atlas, data, node, and enters the node by hand. Time then moves either through frames, in small
 * steps, or through update, by an exact number of seconds. Callbacks leave notes in a list, so
 * that a test can compare their order. Tests that need other data write further files into the
 * same folder.
 */
#include "engine/animation/Skeleton.h"

#include "engine/graphics/Renderer.h"
#include "tests/support/Canvas.h"

#include "Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <unistd.h>

using namespace engine;
using testing::ElementsAre;

namespace {

// The two regions differ in place and in the sign of the original height: the negative one of the
// glove is what marks it as flipped.
constexpr char Atlas[] = R"(
sheet.png
format: RGBA8888
filter: Linear,Linear
repeat: none
arm
  rotate: false
  xy: 0, 16
  size: 32, 8
  orig: 32, 8
  offset: 0, 0
  index: -1
glove
  rotate: false
  xy: 32, 16
  size: 32, 8
  orig: 32, -8
  offset: 0, 0
  index: -1
)";

// Keys are offsets from the setup pose: the arm stands at x 100, and the key x 50 of "wave" takes
// it to 150. Both skins fill the same slot, with pictures 30 and 40 long, so a change of skin
// shows in the size of the box.
constexpr char Json[] = R"({
  "bones": [{"name": "root"}, {"name": "arm", "parent": "root", "x": 100, "rotation": 90},
            {"name": "hand", "parent": "arm", "x": 20}],
  "slots": [{"name": "arm", "bone": "arm", "attachment": "plain"}, {"name": "glow", "bone": "hand", "additive": true}],
  "skins": {"default": {"arm": {"plain": {"region": "arm", "x": 5, "width": 30, "height": 10}}},
            "winter": {"arm": {"plain": {"region": "glove", "x": 5, "width": 40, "height": 10}}}},
  "animations": {
    "wave": {"duration": 1, "bones": {"arm": {"rotate": [{"time": 0}, {"time": 1, "angle": 90}],
                                              "move": [{"time": 0}, {"time": 1, "x": 50}]}},
             "events": [{"time": 0, "name": "start"}, {"time": 0.5, "name": "hit", "text": "left"}]},
    "fade": {"duration": 0.5, "slots": {"arm": {"alpha": [{"time": 0, "value": 1}, {"time": 0.5, "value": 0}]}},
             "bones": {"arm": {"move": [{"time": 0, "y": 7}]}}},
    "bare": {"duration": 1, "slots": {"arm": {"attachment": [{"time": 0, "name": "plain"}, {"time": 0.5, "name": ""}]}}}
  }
})";

// Gathers the callbacks of all tracks in one list without track numbers, so two tracks that end
// leave two equal notes.
struct Figure : SkeletonNode {
    // The name is read from the track, which therefore has to hold the new animation already when
    // this is called.
    void onPlayStarted(int track) override { notes.push_back("start " + playing(track)->animation->name); }
    void onPlayEnded(int) override { notes.push_back("end"); }
    void onPlayEvent(int, const skeleton::Event& event) override { notes.push_back(event.name + event.text); }
    void onPlayCompleted(int track, int loops) override
    {
        notes.push_back("complete " + std::to_string(loops));
        SkeletonNode::onPlayCompleted(track, loops);
    }
    std::vector<std::string> notes;
};

class Skeletons : public testing::Test {
protected:
    Skeletons()
    {
        std::filesystem::create_directories(folder);
        // The unnamed streams close at the end of their statements, so both files are complete
        // before they are loaded. The page is registered before the atlas is made, as no sheet.png
        // is written to the folder.
        std::ofstream(folder + "figure.atlas") << Atlas;
        std::ofstream(folder + "figure.json") << Json;
        SkeletonAtlas::registerPage("sheet.png", create<Texture>(64, 32));
        atlas = create<SkeletonAtlas>(folder + "figure.atlas");
        data = create<SkeletonData>(folder + "figure.json", atlas.get());
        figure = create<Figure>(data.get());
        figure->onEnter();
    }
    // The registered page does not belong to the fixture and has to be taken back. The figure is
    // still alive here, because its Ref is released only after this body has run.
    ~Skeletons() override
    {
        SkeletonAtlas::unregisterPage("sheet.png");
        figure->onLeave();
        figure->cleanup();
        std::filesystem::remove_all(folder);
    }
    // Empties the list as it hands it out, so each check sees just the notes since the last one.
    std::vector<std::string> takeNotes() { return std::exchange(figure->notes, {}); }

    // The process id keeps test processes that run side by side out of each other's files.
    const std::string folder = testing::TempDir() + "skeleton-" + std::to_string(getpid()) + "/";
    Ref<SkeletonAtlas> atlas;
    Ref<SkeletonData> data;
    Ref<Figure> figure;
};

} // namespace

TEST_F(Skeletons, StandInTheirSetupPose)
{
    EXPECT_EQ(data->error(), "");
    EXPECT_EQ(data->animation("wave")->duration, 1);
    EXPECT_EQ(data->animation("none"), nullptr);
    const auto hand = figure->bone("hand");
    // The hand lies 20 along the arm, and the arm is turned by 90 degrees, so those 20 point
    // upwards from (100, 0).
    EXPECT_NEAR(hand->position.x, 100, 1e-3);
    EXPECT_NEAR(hand->position.y, 20, 1e-3);
    EXPECT_NEAR(hand->rotation, 90, 1e-3);
    EXPECT_FALSE(figure->bone("none"));

    // The arm's picture stands upright: 10 wide and 30 high around (100, 5).
    const Rect box = figure->pictureBox();
    EXPECT_NEAR(box.x, 95, 1e-3);
    EXPECT_NEAR(box.y, -10, 1e-3);
    EXPECT_NEAR(box.width, 10, 1e-3);
    figure->setPosition(1000, 0);
    figure->setScale(-2, 2);
    // The node's own box reaches from x 95 to 105. Scaled by -2 that is -210 to -190, and moved by
    // 1000 it is 790 to 810, so the left edge comes from the former right one. The width stays
    // positive.
    EXPECT_NEAR(figure->boundingBox().x, 1000 - 210, 1e-3);
    EXPECT_NEAR(figure->boundingBox().width, 20, 1e-3);
}

TEST_F(Skeletons, PlayOnceAndStayInTheLastPose)
{
    std::vector<std::pair<int, int>> completions;
    figure->setOnComplete([&](int track, int loops) { completions.emplace_back(track, loops); });
    EXPECT_EQ(figure->play("none", false), nullptr);
    ASSERT_TRUE(figure->play("wave", false));
    frames(30);
    // Halfway through the second, half of each key is added to the setup pose: 100 + 25 and 90 +
    // 45.
    EXPECT_NEAR(figure->bone("arm")->position.x, 125, 0.1);
    EXPECT_NEAR(figure->bone("arm")->rotation, 135, 0.1);
    EXPECT_TRUE(completions.empty());
    frames(300);
    EXPECT_EQ(completions, (std::vector<std::pair<int, int>>{{0, 1}}));
    // The time stops at the duration however long the frames go on, and the completion is reported
    // once.
    EXPECT_EQ(figure->playing()->time, 1);
    EXPECT_TRUE(figure->playing()->isComplete());
    EXPECT_NEAR(figure->bone("arm")->position.x, 150, 1e-3);
    EXPECT_NEAR(figure->setupBone("arm")->position.x, 100, 1e-3);
    EXPECT_THAT(takeNotes(), ElementsAre("start wave", "start", "hitleft", "complete 1"));

    // This animation has keys for the slot but none for bones, so the arm stays where "wave" left
    // it until the setup pose is asked for.
    figure->play("bare", false);
    figure->stopTracks();
    EXPECT_NEAR(figure->bone("arm")->position.x, 150, 1e-3) << "nobody has moved it since";
    figure->setToSetupPose();
    EXPECT_NEAR(figure->bone("arm")->position.x, 100, 1e-3);
}

TEST_F(Skeletons, LoopQueueAndApplyOneTrackOverAnother)
{
    figure->play("wave", true);
    figure->update(2.25f);
    // A single step across two rounds and a quarter reports the events once, then one completion
    // with the count 2, then the events of the third round up to 0.25.
    EXPECT_THAT(takeNotes(), ElementsAre("start wave", "start", "hitleft", "complete 2", "start"));
    figure->play("fade", false, 1);
    figure->update(0.25f);
    // Track 0 now stands at 0.5 of its round and would move the arm to 125. The higher track
    // replaces the whole move, its missing x counting as 0, while the rotation, for which it has
    // no keys, still comes from track 0.
    EXPECT_NEAR(figure->bone("arm")->position.x, 100, 1e-3) << "track 1 moves the same bone";
    EXPECT_NEAR(figure->bone("arm")->position.y, 7, 1e-3);
    EXPECT_NEAR(figure->bone("arm")->rotation, 135, 1e-2);
    EXPECT_NEAR(figure->slotAlpha("arm"), 0.5f, 1e-3);

    constexpr double Week = 7 * 24 * 3600;
    // At 604800 seconds neighboring floats are 0.0625 apart, and a step of 1/60 would be rounded
    // away. The time needs double precision to move on here.
    figure->playing()->time = Week;
    frames(30);
    EXPECT_NEAR(figure->playing()->time - Week, 0.5, 1e-3) << "a story may stay open";

    takeNotes();
    // Both tracks end here, which gives the first two notes, although the one with "fade" had
    // already run to its last pose.
    figure->stopTracks();
    figure->play("fade", false);
    figure->queue("wave", false);
    // "fade" takes 0.5 of the 0.7 seconds, and the queued animation starts with the 0.2 that are
    // left over.
    figure->update(0.7f);
    EXPECT_THAT(takeNotes(), ElementsAre("end", "end", "start fade", "complete 1", "end", "start wave"));
    EXPECT_NEAR(figure->playing()->time, 0.2f, 1e-4);

    figure->setTimeScale(-1);
    // A negative scale runs the track backwards, from 0.2 to 0.1.
    figure->update(0.1f);
    EXPECT_NEAR(figure->playing()->time, 0.1f, 1e-4);
}

TEST_F(Skeletons, LetHandlersDoAnything)
{
    int completions = 0;
    // Both tracks reach their end in the first update. The first completion replaces an animation
    // while the tracks are being stepped, the second removes them all, so the second update finds
    // nothing that could complete.
    figure->setOnComplete([&](int, int) {
        if (++completions == 1) figure->play("fade", false);
        if (completions == 2) figure->stopTracks();
    });
    figure->play("wave", false);
    figure->play("wave", false, 1);
    figure->update(1);
    figure->update(1);
    EXPECT_EQ(completions, 2) << "what a handler stopped completes no more";
    EXPECT_EQ(figure->playing(), nullptr);

    // The holder's last reference may go while the node is stepped.
    Ref<Node> parent = Ref<Node>::adopt(new Node);
    SkeletonNode* child = create<SkeletonNode>(data.get());
    Weak<Node> watched(child);
    parent->onEnter();
    parent->addChild(child);
    child->play("fade", false);
    // The handler is kept by the child and holds a plain pointer; a counted reference would make
    // the child own itself, and it would never go.
    child->setOnComplete([&](int, int) { child->removeFromParent(); });
    frames(60);
    EXPECT_EQ(watched.get(), nullptr);
    parent->onLeave();
}

TEST_F(Skeletons, ShowSkinsAndOtherPictures)
{
    // Each picture is a quad, so 4 vertices mean that the arm is shown and 0 that nothing is. The
    // second slot has no picture and adds none.
    const auto drawn = [this] {
        Renderer& renderer = Renderer::get();
        renderer.beginFrame();
        figure->visit(renderer, {}, false);
        renderer.endFrame();
        return renderer.drawnVertices();
    };
    EXPECT_EQ(drawn(), 4);
    EXPECT_FALSE(figure->setSkin("summer"));
    EXPECT_TRUE(figure->setSkin("winter"));
    EXPECT_NEAR(figure->pictureBox().height, 40, 1e-3);
    EXPECT_TRUE(atlas->find("glove")->flipped);

    Ref<Texture> own = create<Texture>(8, 8);
    EXPECT_FALSE(figure->setSlotTexture("none", own));
    EXPECT_FALSE(figure->setSlotTexture("glow", own)) << "it has no place for a picture";
    EXPECT_TRUE(figure->setSlotTexture("arm", own));
    EXPECT_EQ(own->referenceCount(), 3) << "the pool's, ours and the slot's";
    // The texture is 8 x 8, but the slot keeps the size its skin gives it.
    EXPECT_NEAR(figure->pictureBox().height, 40, 1e-3);
    figure->clearSlot("arm");
    EXPECT_EQ(drawn(), 0);
    EXPECT_EQ(own->referenceCount(), 2);

    figure->play("bare", false);
    // The picture is back as soon as the animation plays, before any update. At 0.6 seconds the
    // second key, at 0.5, has taken it away.
    EXPECT_EQ(drawn(), 4);
    figure->update(0.6f);
    EXPECT_EQ(drawn(), 0);
    EXPECT_EQ(figure->pictureBox(), Rect());
}

TEST_F(Skeletons, DrawTheirPartOfThePage)
{
    const Player player;
    // The picture has a black border of one pixel, so a region read from the wrong place would
    // show a "k".
    SkeletonAtlas::registerPage("colors.png", Canvas::picture("kkkk\nkrgk\nkbwk\nkkkk"));
    std::ofstream(folder + "colors.atlas") << "\ncolors.png\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n"
                                              "arm\n  rotate: false\n  xy: 1, 1\n  size: 2, 2\n  orig: 2, 2\n"
                                              "glove\n  rotate: false\n  xy: 1, 1\n  size: 2, 2\n  orig: 2, -2\n";
    std::ofstream(folder + "colors.json") << R"({
        "bones": [{"name": "root"}, {"name": "arm", "parent": "root", "x": 2, "y": 2}],
        "slots": [{"name": "arm", "bone": "arm", "attachment": "arm"}],
        "skins": {"default": {"arm": {"arm": {"region": "arm", "width": 2, "height": 2}}},
                  "winter": {"arm": {"arm": {"region": "glove", "width": 2, "height": 2}}},
                  "turned": {"arm": {"arm": {"region": "arm", "rotation": 90, "width": 2, "height": 2}}}}})";
    SkeletonAtlas* colors = create<SkeletonAtlas>(folder + "colors.atlas");
    // The atlas has to keep the page itself, as the node is drawn only after the name is gone.
    SkeletonAtlas::unregisterPage("colors.png");
    auto* node = create<SkeletonNode>(create<SkeletonData>(folder + "colors.json", colors));
    // The picture is 2 x 2 around the bone at (2, 2), which leaves one empty pixel on each side.
    EXPECT_EQ(Canvas(4, 4).draw(node).rows(), "....\n.rg.\n.bw.\n....");
    node->setSkin("winter");
    EXPECT_EQ(Canvas(4, 4).draw(node).rows(), "....\n.bw.\n.rg.\n....");
    node->setSkin("turned"); // counterclockwise
    EXPECT_EQ(Canvas(4, 4).draw(node).rows(), "....\n.gw.\n.rb.\n....");
}

TEST_F(Skeletons, StandStillInAnAnimationWithoutLength)
{
    std::string text = Files::get().readText(folder + "figure.json");
    const std::string duration = R"("duration": 1)";
    // Only the first match, in "wave", is replaced. The text must match the JSON to the space: if
    // it isn't found, replace throws.
    text.replace(text.find(duration), duration.size(), R"("duration":1e-30)");
    std::ofstream(folder + "flash.json") << text;
    auto* flash = create<SkeletonData>(folder + "flash.json", atlas.get());
    // The data reports an error but can still be played. Dividing a second by 1e-30 would give
    // 1e30 rounds, more than an int can count, so no completion may be noted.
    EXPECT_NE(flash->error(), "");
    auto* still = create<Figure>(flash);
    still->play("wave", true);
    still->update(1);
    EXPECT_THAT(still->notes, ElementsAre("start wave", "start", "hitleft")) << "it has no rounds";
}

TEST_F(Skeletons, WithoutFilesAreNone)
{
    EXPECT_EQ(create<SkeletonAtlas>(folder + "none.atlas"), nullptr);
    std::ofstream(folder + "broken.json") << "{\"bones\": [";
    // Made by hand because create returns null on failure, which would leave no object to ask for
    // its error.
    const auto broken = Ref<SkeletonData>::adopt(new SkeletonData);
    EXPECT_FALSE(broken->init(folder + "broken.json", atlas));
    EXPECT_NE(broken->error(), "");
    EXPECT_EQ(create<SkeletonNode>(broken.get()), nullptr);
    EXPECT_EQ(create<SkeletonNode>(nullptr), nullptr);
}
