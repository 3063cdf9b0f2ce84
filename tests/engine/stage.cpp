/*
 * Checks in which order, and whether at all, timers, named events, scenes and touch listeners are
 * called. Nearly everywhere the callbacks add words to a list, which is then compared as a whole,
 * so a missing, extra or misplaced call shows. Scheduler, events, input and director are shared
 * objects that outlive a test, so whatever captures a test's variables has to be removed before
 * those are gone. Several tests change the set of listeners from inside a callback.
 */
#include "engine/core/Director.h"
#include "engine/core/Events.h"
#include "engine/core/Touch.h"
#include "tests/engine/Frames.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Timers : public testing::Test {
protected:
    // The callbacks point to this fixture, while the scheduler lives on.
    ~Timers() override { scheduler.unscheduleAll(this); }
    Scheduler::Callback note(std::string text)
    {
        return [this, text](float) { notes.push_back(text); };
    }

    Scheduler& scheduler = Scheduler::get();
    std::vector<std::string> notes;
};

class NotedScene : public Scene {
public:
    // The list belongs to the caller and must outlive the scene, which writes to it up to its
    // cleanup.
    bool init(std::string name, std::vector<std::string>* notes)
    {
        name_ = std::move(name);
        notes_ = notes;
        return Scene::init();
    }
    // The note comes before the base call, so it stands ahead of whatever that call sets off.
    void onEnter() override { note("enters"), Scene::onEnter(); }
    void onEntered() override { note("has entered"), Scene::onEntered(); }
    void onLeaving() override { note("is leaving"), Scene::onLeaving(); }
    void onLeave() override { note("leaves"), Scene::onLeave(); }
    void cleanup() override { note("is cleaned up"), Scene::cleanup(); }

private:
    void note(const char* what) { notes_->push_back(name_ + " " + what); }
    std::string name_;
    std::vector<std::string>* notes_ = nullptr;
};

class Fingers : public testing::Test {
protected:
    static constexpr Vec2 Place{100, 100};

    // A node that notes what it is told.
    Node* add(const std::string& name, Node* parent, int z, bool claims, bool swallows = true)
    {
        const auto listener = Ref<TouchListener>::adopt(new TouchListener);
        listener->swallows = swallows;
        // The value returned tells whether the node claims the touch, and only those who claim it
        // hear of its end. Swallowing is separate: it keeps the touch from those further back.
        listener->began = [this, name, claims](const Touch&) { return notes.push_back(name), claims; };
        listener->ended = [this, name](const Touch&) { notes.push_back(name + " ends"); };
        Node* node = create<Node>();
        Input::get().add(listener, node);
        parent->addChild(node, z);
        return node;
    }

    Player player;
    std::vector<std::string> notes;
};

} // namespace

TEST_F(Timers, RunInOrderOfExpiryAlsoAfterALongFrame)
{
    scheduler.schedule(this, "late", note("late"), 0, 0, 0.5f);
    scheduler.schedule(this, "early", note("early"), 0, 0, 0.2f);
    scheduler.schedule(this, "equal", note("equal"), 0, 0, 0.2f);
    // One frame of a whole second makes all three due at once. They still run by their times,
    // equal ones in the order they were added, and the five frames after it show that none runs
    // twice.
    frames(1, 1);
    frames(5);
    EXPECT_THAT(notes, ElementsAre("early", "equal", "late"));
}

TEST_F(Timers, CarryOverWhatALateFrameTook)
{
    int runs = 0;
    float sum = 0;
    scheduler.schedule(
        this, "second", [&](float elapsed) { ++runs, sum += elapsed; }, 1);
    // 86 frames of 0.7 make 60.2 seconds, hence 60 runs. If each run started counting from zero,
    // it would take two frames, and there would be just 43.
    frames(86, 0.7f);
    EXPECT_EQ(runs, 60);
    EXPECT_NEAR(sum, 60, 0.7);
}

TEST_F(Timers, RunOnEveryFrameAtItsOwnPace)
{
    int runs = 0;
    // The interval is as long as a frame, so a rounding error must not make the timer miss one.
    scheduler.schedule(
        this, "frame", [&](float) { ++runs; }, 1 / 60.f);
    frames(600);
    EXPECT_EQ(runs, 600);
}

TEST_F(Timers, ChangeAtOnceFromInsideACallback)
{
    scheduler.scheduleOnce(this, "first", [&](float) {
        notes.push_back("first");
        scheduler.unschedule(this, "silenced");
        // The timer takes its own name again while it is still running. The end of the old one
        // must not remove the new one, which waits for a later frame.
        scheduler.scheduleOnce(this, "first", note("again"));
        EXPECT_TRUE(scheduler.isScheduled(this, "first"));
    });
    scheduler.scheduleOnce(this, "silenced", note("silenced"));
    frames(1);
    EXPECT_THAT(notes, ElementsAre("first"));
    frames(3);
    EXPECT_THAT(notes, ElementsAre("first", "again"));
}

TEST_F(Timers, StandStillWhileTheyArePaused)
{
    float elapsed = 0;
    scheduler.schedule(
        this, "second", [&](float seconds) { elapsed = seconds; }, 1);
    frames(30);
    scheduler.pause(this);
    frames(600);
    scheduler.resume(this);
    // 30 and 29 frames are just short of a second; the next two complete it. Had the pause
    // counted, the timer would have run long before.
    frames(29);
    EXPECT_EQ(elapsed, 0);
    frames(2);
    EXPECT_NEAR(elapsed, 1, 0.02);
}

TEST(NamedEvents, ReachListenersByPriorityWhateverTheyDo)
{
    std::vector<std::string> notes;
    Events& events = Events::get();
    const auto note = [&](std::string text) { return [&notes, text](Event&) { notes.push_back(text); }; };
    // Captured by reference, since the listener is added only after the callback that removes it.
    EventListener* removed = nullptr;
    events.on("bell", note("second"));
    events.on(
        "bell",
        [&](Event& event) {
            notes.push_back("first " + std::to_string(event.valueOr(0)));
            events.remove(removed);
            events.on("bell", note("new"));
            // Takes the payload away but does not stop the event: later listeners are called and
            // find nothing left.
            event.consume();
        },
        -1);
    removed = events.on("bell", note("removed"));
    // The owner's only reference is gone at the end of this statement, and the listener has to
    // fall silent with it.
    events.on(Ref<Node>::adopt(new Node), "bell", note("orphan"));
    events.on("bell", [&](Event& event) { notes.push_back(event.get<int>() ? "payload" : "nothing left"); });
    events.dispatch("bell", 7);
    // The callbacks refer to variables of this test. The second dispatch shows that none is left.
    events.removeAll("bell");
    events.dispatch("bell");
    EXPECT_THAT(notes, ElementsAre("first 7", "second", "nothing left"));
}

TEST(SceneChanges, LetTheOldSceneLeaveBeforeTheNewOneEnters)
{
    Player player;
    std::vector<std::string> notes;
    Director& director = Director::get();
    director.replaceScene(create<NotedScene>("old", &notes));
    player.step();
    notes.clear();
    director.replaceScene(create<NotedScene>("forgotten", &notes));
    director.replaceScene(create<NotedScene>("new", &notes));
    // The change waits for the next step. By then the scene "forgotten" has been replaced and
    // leaves no note at all.
    EXPECT_TRUE(notes.empty());
    player.step();
    EXPECT_THAT(notes,
                ElementsAre("old is leaving", "old leaves", "old is cleaned up", "new enters", "new has entered"));

    // So does any node that is taken off the stage.
    notes.clear();
    Node* node = create<NotedScene>("node", &notes);
    director.runningScene()->addChild(node);
    node->removeFromParent();
    EXPECT_THAT(notes,
                ElementsAre("node enters", "node has entered", "node is leaving", "node leaves", "node is cleaned up"));
    // The list is destroyed before the player, as it was declared later, but the running scene
    // still writes to it when it leaves. So the player has to stop here.
    player.stop();
}

TEST_F(Fingers, AreOfferedFromTheFrontUntilSomebodySwallowsThem)
{
    Node* front = add("front", player.scene(), 3, false);
    add("middle", player.scene(), 2, true);
    add("back", player.scene(), 1, true);
    add("child", front, 0, true, false);
    add("shadow", front, -1, false);
    player.tap(Place);
    // A child at z 0 lies in front of its parent, one at -1 behind it. The child claims without
    // swallowing, so the search goes on to "middle", which ends it before "back".
    EXPECT_THAT(notes, ElementsAre("child", "front", "shadow", "middle", "child ends", "middle ends"));
}

TEST_F(Fingers, AreLetGoByWhoeverLeavesTheStage)
{
    const Ref<Node> node = add("node", player.scene(), 1, true);
    Input::get().touchBegan(0, Place);
    // Without cleanup the node keeps its listener and hears touches again once it is back, but the
    // claim on the current touch is lost, so no "node ends" may follow.
    node->removeFromParent(false);
    Input::get().touchEnded(0, Place);
    player.scene()->addChild(node, 1);
    add("cover", player.scene(), 2, true);
    player.tap(Place);
    EXPECT_THAT(notes, ElementsAre("node", "cover", "cover ends"));

    // Whoever is removed while others are asked hears nothing of this touch.
    notes.clear();
    const auto remover = Ref<TouchListener>::adopt(new TouchListener);
    remover->began = [&](const Touch&) { return player.scene()->removeAllChildren(), false; };
    // Bound to a priority instead of a node, this listener is asked before the nodes. No node
    // takes it along when it goes, so it is removed by hand below.
    Input::get().add(remover, -1);
    player.tap(Place);
    EXPECT_THAT(notes, IsEmpty());
    Input::get().remove(remover);
}

TEST_F(Fingers, AreBlockedOnlyByWhatIsOnStage)
{
    add("button", player.scene(), 1, true);
    const Ref<Node> cover = add("cover", player.scene(), 0, false);
    Input::get().blockTouches(cover);
    // The cover lies behind the button and still blocks it: blocking does not depend on depth.
    player.tap(Place);
    EXPECT_THAT(notes, IsEmpty());
    // Leaving the stage is enough to lift the block. The Ref keeps the node alive, so it isn't its
    // destruction that does it.
    cover->removeFromParent();
    player.tap(Place);
    EXPECT_THAT(notes, ElementsAre("button", "button ends"));
}
