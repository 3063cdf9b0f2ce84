/*
 * Steps the ActionManager by hand, in frames of a sixth of a tenth of a second unless a test says
 * otherwise, and compares the node's state and the collected notes with what the elapsed time
 * demands. The first step of an action counts as time 0, so n frames stand for n - 1 frames of
 * progress, and the frame counts below are chosen by that. Nothing is drawn, and the release pool
 * is emptied only where a test or TearDown does so.
 */
#include "engine/animation/Action.h"
#include "engine/core/Log.h"
#include "engine/nodes/Node.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr float Frame = 1 / 60.f;

class Actions : public testing::Test {
protected:
    // The node is put on stage by hand, with no scene around it, because actions of a node off
    // stage wait.
    void SetUp() override { node->onEnter(); }
    void TearDown() override
    {
        node->cleanup();
        ReleasePool::drain();
    }
    // The first frame of an action is its time 0, so it takes one more.
    static void frames(int count, float elapsed = Frame)
    {
        for (int i = 0; i < count; ++i) ActionManager::get().step(elapsed);
    }
    // The text is copied into the call, since it runs frames later, when the argument is long
    // gone. The order of the notes shows the order in which the actions ran.
    Action* note(std::string text)
    {
        return act::call([this, text] { notes.push_back(text); });
    }

    Ref<Node> node = Ref<Node>::adopt(new Node);
    std::vector<std::string> notes;
};

} // namespace

TEST_F(Actions, BeginAtTimeZeroInTheNextStepAndEndExactly)
{
    node->runAction(act::moveTo(0.5f, {100.1f, 33.3f}));
    node->setPosition(10, 0); // before its turn, so this is where it starts
    // The 5 seconds of this first step don't count. The next 15 frames make 0.25 of 0.5 seconds,
    // so x is halfway: 10 + 90.1 / 2 = 55.05.
    frames(1, 5);
    EXPECT_EQ(node->position(), (Vec2{10, 0}));
    frames(15);
    EXPECT_NEAR(node->x(), 55.05f, 0.01f);
    frames(15);
    EXPECT_EQ(node->position(), (Vec2{100.1f, 33.3f}));
    EXPECT_EQ(node->runningActionCount(), 0);
}

TEST_F(Actions, PassLeftOverTimeOn)
{
    std::vector<Action*> steps;
    for (int i = 0; i < 34; ++i) {
        steps.push_back(note("tick"));
        // 34 delays of 1/35 second end after 0.971 seconds, between frame 58 (0.967) and frame 59
        // (0.983). Were each delay rounded up to whole frames, it would take 2 of them and the
        // sequence 68.
        steps.push_back(act::delay(1 / 35.f));
    }
    steps.push_back(note("end"));
    node->runAction(act::sequence(steps));
    frames(1);
    EXPECT_EQ(notes.size(), 1u);
    frames(58);
    EXPECT_EQ(notes.back(), "tick");
    frames(1);
    EXPECT_EQ(notes.back(), "end");
    EXPECT_EQ(notes.size(), 35u);

    // Sixty rounds a second for a minute, whatever the frames are.
    int rounds = 0;
    node->runAction(act::repeatForever(act::sequence({act::delay(0.01f), act::call([&rounds] { ++rounds; })})));
    frames(1);
    // 100 steps of 0.6 seconds make 60 seconds, which hold 6000 delays of 0.01. Each step has to
    // run about 60 rounds, and the tolerance of 1 leaves room for float rounding.
    frames(100, 0.6f);
    EXPECT_NEAR(rounds, 6000, 1);
}

TEST_F(Actions, WithoutLengthActAtOnce)
{
    node->runAction(act::sequence(
        {act::hide(), act::moveTo(0, {5, 5}), act::fadeTo(0, 7), act::repeat(note("x"), 3), note("end")}));
    frames(1);
    EXPECT_FALSE(node->isVisible());
    EXPECT_EQ(node->position(), (Vec2{5, 5}));
    EXPECT_EQ(node->opacity(), 7);
    EXPECT_THAT(notes, ElementsAre("x", "x", "x", "end"));

    notes.clear();
    // A round that takes no time runs once a step. If it were repeated until time is used up, the
    // step would never end.
    node->runAction(act::repeatForever(note("round")));
    frames(3);
    EXPECT_EQ(notes.size(), 3u);
}

TEST_F(Actions, OfAGroupLastAsLongAsTheLongest)
{
    node->setOpacity(100);
    node->runAction(act::sequence({act::group({act::fadeOut(0.1f), act::rotateTo(0.2f, -405)}), note("end")}));
    // Twelve frames reach 11/60 = 0.183 seconds: the fade of 0.1 is over, the turn of 0.2 is not,
    // and so the note must wait for frame 13.
    frames(12);
    EXPECT_EQ(node->opacity(), 0);
    EXPECT_TRUE(notes.empty());
    frames(1);
    EXPECT_EQ(node->rotation(), -405);
    EXPECT_THAT(notes, ElementsAre("end"));
}

TEST_F(Actions, AddRelativeMovesUp)
{
    node->runAction(act::moveBy(1, {60, 0}));
    node->runAction(act::moveBy(1, {0.1f, 60}));
    frames(31);
    // Moved from outside at half time. Both moves add their share to wherever the node is, so x
    // ends at 60 + 0.1 + 1000.
    node->setPosition(node->position() + Vec2{1000, 0});
    frames(30);
    EXPECT_NEAR(node->x(), 1060.1f, 0.01f);
    EXPECT_FLOAT_EQ(node->y(), 60);

    node->setPosition(0, 0);
    Ref<Action> there = act::moveBy(0.5f, {33.3f, 0});
    // The same action stands in the sequence twice, around its reverse: 33.3 - 33.3 + 33.3. The
    // three take 90 frames after the first, and 92 leaves one to spare.
    node->runAction(act::sequence({there, there->reversed(), there}));
    frames(92);
    EXPECT_FLOAT_EQ(node->x(), 33.3f);
}

TEST_F(Actions, MayStopStartAndRemoveInsideACall)
{
    Ref<Node> parent = Ref<Node>::adopt(new Node);
    parent->onEnter();
    Node* child = create<Node>();
    parent->addChild(child);
    Weak<Node> watched(child);
    child->runAction(act::sequence({act::call([&] {
                                        child->stopAllActions();
                                        child->runAction(act::sequence({act::hide(), act::delay(1), note("second")}));
                                    }),
                                    note("never")}));
    // Empties the pool before the step, so that no reference left there keeps the action alive by
    // chance while its own call stops it.
    ReleasePool::drain();
    frames(1);
    EXPECT_FALSE(child->isVisible()) << "the new action takes its first step in the same frame";
    // The new sequence had its time 0 in the frame before, so 60 more frames complete its delay of
    // 1 second.
    frames(60);
    EXPECT_THAT(notes, ElementsAre("second"));

    child->runAction(act::sequence({act::removeSelf(), note("never")}));
    ReleasePool::drain();
    frames(2);
    // The pool was drained before these frames and they don't drain it, so the child must be gone
    // through the removal alone.
    EXPECT_EQ(watched.get(), nullptr);
    EXPECT_THAT(notes, ElementsAre("second"));
    parent->onLeave();
}

TEST_F(Actions, RunAgainWithFreshStartValues)
{
    Ref<Action> action = act::sequence({act::delay(0.1f), act::moveTo(0.1f, {10, 0}), note("done")});
    for (int round = 0; round < 2; ++round) {
        node->setPosition(100.f * round, 0);
        node->runAction(action);
        frames(10);
        // Ten frames make 0.15 seconds, which is halfway through the move after the delay of 0.1.
        // Round 0 goes from 0 to 10 and is at 5, round 1 goes from 100 to 10 and is at 55. Start
        // values kept from the first run would give 5 again.
        EXPECT_NEAR(node->x(), round ? 55 : 5, 1);
        frames(4);
        EXPECT_EQ(node->x(), 10);
    }
    // An action that starts itself anew from inside doesn't go on with the old run.
    int runs = 0;
    Ref<Action> again;
    // The call must capture the variable by reference: it is still empty here, and a copy would
    // stay so. Runs 1 and 2 are replaced from inside before their note, so only run 3 adds "end".
    again = act::sequence({act::call([&] {
                               if (++runs < 3) node->runAction(again);
                           }),
                           note("end")});
    notes.clear();
    node->runAction(again);
    frames(3);
    EXPECT_EQ(runs, 3);
    EXPECT_THAT(notes, ElementsAre("end"));
}

TEST_F(Actions, ThatStartEachOtherInNoTimeDontHangTheFrame)
{
    int rounds = 0;
    std::function<void()> next = [&] {
        // Each call starts the next action, which could take its first step in the same frame and
        // go on without end. The bounds ask for at least one round a frame on average, and for a
        // limit within the frame.
        ++rounds;
        node->runAction(act::call(next));
    };
    next();
    frames(10);
    EXPECT_GE(rounds, 10);
    EXPECT_LT(rounds, 1000);
}

TEST_F(Actions, WaitOffStageAndKeepTheirPlace)
{
    Node* child = create<Node>();
    child->runAction(act::sequence({act::hide(), act::moveTo(0.5f, {30, 0}), act::show()}));
    frames(60);
    EXPECT_TRUE(child->isVisible());
    // It enters from inside another action and begins before this frame is drawn.
    node->runAction(act::call([&] { node->addChild(child); }));
    frames(1);
    EXPECT_FALSE(child->isVisible());
    frames(15);
    // Removed with false, the child keeps its action. It has done 15 of 30 frames and stands at x
    // = 15; the 60 frames off stage don't count, and 15 more bring it to 30.
    node->removeChild(child, false);
    frames(60);
    EXPECT_NEAR(child->x(), 15, 0.1f);
    node->addChild(child);
    frames(15);
    EXPECT_EQ(child->x(), 30);
    EXPECT_TRUE(child->isVisible());
}

TEST_F(Actions, AreFoundAndStoppedByTag)
{
    Node* other = create<Node>();
    node->runAction(act::moveTo(1, {60, 0}))->setTag(7);
    // The fade changes the other node but belongs to the sequence on this one, so stopping tag 8
    // here stops it too. After 46 frames, at 0.75 seconds, it is halfway: 255 / 2.
    node->runAction(act::sequence({act::delay(0.5f), act::on(other, act::fadeOut(0.5f))}))->setTag(8);
    frames(46);
    EXPECT_TRUE(node->actionByTag(7));
    node->stopActionsByTag(7);
    EXPECT_FALSE(node->actionByTag(7));
    const float reached = node->x();
    const int faded = other->opacity();
    EXPECT_NEAR(faded, 127, 2);
    node->stopActionsByTag(8);
    frames(30);
    EXPECT_EQ(node->x(), reached);
    EXPECT_EQ(other->opacity(), faded);
}

TEST_F(Actions, BlinkAndBezierEndWhereTheyShould)
{
    node->setVisible(false);
    node->runAction(act::blink(1, 4));
    // At i == 30 half the time is over, and both control points at height 100 give y = 2 * 0.375 *
    // 100 = 75. The node was hidden before blinking and must be hidden again afterwards.
    node->runAction(act::bezierTo(1, {0, 100}, {100, 100}, {100.1f, 0}));
    int shown = 0;
    for (int i = 0; i < 61; ++i) {
        frames(1);
        shown += node->isVisible();
        if (i == 30) {
            EXPECT_NEAR(node->y(), 75, 0.1f);
        }
    }
    EXPECT_NEAR(shown, 30, 2);
    EXPECT_FALSE(node->isVisible());
    EXPECT_EQ(node->position(), (Vec2{100.1f, 0}));
}

TEST_F(Actions, EaseMembersOfGroupsAndLandExactly)
{
    // Goes through the easing types by number, which needs them to be consecutive. The comparisons
    // are exact because a curve's rounding must not show in the end value.
    for (int type = Easing::Linear; type <= Easing::BounceInOut; ++type) {
        node->setPosition(0, 0);
        node->runAction(act::ease(act::group({act::moveTo(0.5f, {33.3f, 0}), act::scaleTo(0.5f, 1.7f)}),
                                  static_cast<Easing::Type>(type)));
        frames(31);
        EXPECT_EQ(node->x(), 33.3f) << type;
        EXPECT_EQ(node->scale(), 1.7f) << type;
        EXPECT_EQ(node->runningActionCount(), 0) << type;
    }
}

TEST_F(Actions, WithoutCopyOrReverseSaySo)
{
    // The log is shared by the whole process, so it is cleared before its entries are counted: one
    // for each refused call.
    Log::clearRecent();
    EXPECT_EQ(act::show()->copy(), nullptr);
    EXPECT_EQ(act::fadeOut(1)->reversed(), nullptr);
    EXPECT_EQ(Log::recent().size(), 2u);
}
