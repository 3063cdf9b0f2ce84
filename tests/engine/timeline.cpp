/*
 * Plays timelines of key frames on a node and checks its properties, the events that are reported
 * and when the action leaves the node. The tests share one action with named ranges: add() hangs a
 * timeline on it, play() runs it on the node, and notes gathers event names and ends of ranges in
 * order. The first step shows the first frame of a range, so going 30 frames on takes 31 steps.
 */
#include "engine/animation/Timeline.h"

#include "Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class Timelines : public testing::Test {
protected:
    void SetUp() override
    {
        node->onEnter();
        action->setFrameCount(120);
        action->addRange({"open", 0, 60});
        // A second range of the same name changes nothing: "open" still ends at 60, as the test of
        // copies sees.
        action->addRange({"open", 7, 8});
        action->addRange({"close", 60, 120});
        action->setOnFrameEvent([this](const std::string& name) { notes.push_back(name); });
        action->setOnLastFrame([this] { notes.push_back("last"); });
    }
    void TearDown() override { node->cleanup(); }

    Timeline* add(std::initializer_list<std::pair<int, KeyFrame*>> frames)
    {
        auto* timeline = create<Timeline>(1);
        for (const auto& [index, frame] : frames) {
            frame->setIndex(index);
            timeline->add(frame);
        }
        timeline->setNode(node);
        action->addTimeline(timeline);
        return timeline;
    }
    void play(const char* range, bool loop = false)
    {
        node->runAction(action);
        action->play(range, loop);
    }

    Ref<Node> node = Ref<Node>::adopt(new Node);
    Ref<TimelineAction> action = create<TimelineAction>();
    std::vector<std::string> notes;
};

} // namespace

TEST_F(Timelines, TweenBetweenTheirFrames)
{
    KeyFrame* eased = create<PositionFrame>(Vec2{0, 0});
    eased->setTween(Easing::QuadIn);
    KeyFrame* still = frame::scale(2, 2);
    still->setTweens(false);
    // Frames take effect by index, though 40 is added before 20. At 30, halfway between them,
    // QuadIn gives 0.5 * 0.5 = 0.25, so x is 25; before 20 the first key frame's value holds.
    add({{40, create<PositionFrame>(Vec2{100, 7})}, {20, eased}});
    // Without tweens the scale stays 2 up to the next key frame and jumps to 3 there.
    add({{0, still}, {30, frame::scale(3, 3)}});
    // Opacity is rounded: 200 * 10 / 60 = 33.3 gives 33, and 200 * 59 / 60 = 196.7 gives 197.
    add({{0, frame::opacity(0)}, {60, frame::opacity(200)}});
    add({{30, frame::visibility(false)}, {60, frame::visibility(true)}});

    const struct {
        int frame;
        float x, scale;
        int opacity;
        bool visible;
    } rows[] = {{0, 0, 2, 0, false},      {10, 0, 2, 33, false},   {30, 25, 3, 100, false},
                {59, 100, 3, 197, false}, {60, 100, 3, 200, true}, {120, 100, 3, 200, true}};
    for (const auto& row : rows) {
        action->pauseAt(row.frame);
        EXPECT_FLOAT_EQ(node->x(), row.x) << row.frame;
        EXPECT_EQ(node->scale(), row.scale) << row.frame;
        EXPECT_EQ(node->opacity(), row.opacity) << row.frame;
        EXPECT_EQ(node->isVisible(), row.visible) << row.frame;
    }
}

TEST_F(Timelines, PlayARangeOnceAndLeaveTheNode)
{
    add({{0, create<PositionFrame>(Vec2{0, 0})}, {60, create<PositionFrame>(Vec2{33.3f, 0})}});
    add({{0, frame::event("start")}, {30, frame::event("half")}, {60, frame::event("end")}, {90, frame::event("no")}});
    play("open");
    frames(31);
    EXPECT_EQ(action->currentFrame(), 30);
    EXPECT_THAT(notes, ElementsAre("start", "half"));
    frames(29);
    EXPECT_TRUE(action->isPlaying());
    frames(1);
    // Compared exactly, since the last key frame's value has to arrive as it was given, without an
    // error from tweening.
    EXPECT_EQ(node->x(), 33.3f);
    EXPECT_THAT(notes, ElementsAre("start", "half", "end", "last"));
    EXPECT_EQ(node->runningActionCount(), 0);

    notes.clear();
    play("close");
    // The range begins on the key frame at 60, so "end" is reported again.
    frames(3, 0.7f);
    EXPECT_THAT(notes, ElementsAre("end", "no", "last")) << "key frames that a slow frame passes are entered, too";
}

TEST_F(Timelines, LoopPauseAndRunSlower)
{
    add({{0, create<PositionFrame>(Vec2{0, 0})}, {60, create<PositionFrame>(Vec2{60, 0})}});
    add({{20, frame::event("beat")}});
    action->setSpeed(0.5f);
    play("open", true);
    frames(61);
    EXPECT_EQ(action->currentFrame(), 30);
    // At half speed the 60 steps after the first reach frame 30. These 240 run 120 frames, two
    // rounds of 60, and so come back to 30.
    frames(240);
    EXPECT_EQ(action->currentFrame(), 30);
    EXPECT_THAT(notes, ElementsAre("beat", "last", "beat", "last", "beat"));
    action->pause();
    frames(100);
    EXPECT_FLOAT_EQ(node->x(), 30);
    EXPECT_EQ(node->runningActionCount(), 1);
    action->resume();
    frames(20);
    EXPECT_FLOAT_EQ(node->x(), 40);

    play("unknown");
    EXPECT_EQ(action->endFrame(), 60) << "what plays goes on";
}

TEST_F(Timelines, LetHandlersPlayTheNextRange)
{
    add({{0, create<PositionFrame>(Vec2{0, 0})}, {120, create<PositionFrame>(Vec2{120, 0})}});
    // Takes the place of the fixture's handler. The action has to stay on the node when its
    // handler starts another range, and no step is lost: step 61 ends "open" at 60, and 30 more
    // reach 90.
    action->setOnLastFrame([this] {
        notes.push_back("last");
        if (notes.size() == 1) action->play("close", false);
    });
    play("open");
    frames(91);
    EXPECT_FLOAT_EQ(node->x(), 90);
    frames(30);
    EXPECT_EQ(notes.size(), 2u);
    EXPECT_EQ(node->runningActionCount(), 0);
}

TEST_F(Timelines, AreCopiedWithoutWhatTheyPlay)
{
    Timeline* timeline = add({{0, create<PositionFrame>(Vec2{1, 2})}, {9, frame::event("x")}});
    timeline->frames()[0]->setTween(5);
    action->setTag(9);
    play("open");
    auto* copy = static_cast<TimelineAction*>(action->copy());
    EXPECT_EQ(copy->frameCount(), 120);
    EXPECT_EQ(copy->range("open")->end, 60);
    EXPECT_EQ(copy->tag(), -1);
    EXPECT_FALSE(copy->isPlaying());
    const Timeline& other = *copy->timelines().at(0);
    EXPECT_EQ(other.node(), nullptr);
    EXPECT_EQ(other.frames()[0]->tweenType(), 5);
    EXPECT_EQ(other.frames()[1]->index(), 9);
    // The copy has key frames of its own, so moving one leaves the original where it was.
    static_cast<PositionFrame*>(other.frames()[0].get())->setPosition({5, 5});
    EXPECT_EQ(static_cast<PositionFrame*>(timeline->frames()[0].get())->position(), (Vec2{1, 2}));
}
