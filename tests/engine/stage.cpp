#include "engine/Director.h"
#include "engine/Events.h"
#include "engine/Touch.h"
#include "tests/engine/Frames.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class Timers : public testing::Test {
protected:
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
    bool init(std::string name, std::vector<std::string>* notes)
    {
        name_ = std::move(name);
        notes_ = notes;
        return Scene::init();
    }
    void onEnter() override { note("enters"), Scene::onEnter(); }
    void onEntered() override { note("has entered"), Scene::onEntered(); }
    void onLeave() override { note("leaves"), Scene::onLeave(); }
    void cleanup() override { note("is cleaned up"), Scene::cleanup(); }

private:
    void note(const char* what) { notes_->push_back(name_ + " " + what); }
    std::string name_;
    std::vector<std::string>* notes_ = nullptr;
};

} // namespace

TEST_F(Timers, RunInOrderOfExpiryAlsoAfterALongFrame)
{
    scheduler.schedule(this, "late", note("late"), 0, 0, 0.5f);
    scheduler.schedule(this, "early", note("early"), 0, 0, 0.2f);
    scheduler.schedule(this, "equal", note("equal"), 0, 0, 0.2f);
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
    frames(86, 0.7f);
    EXPECT_EQ(runs, 60);
    EXPECT_NEAR(sum, 60, 0.7);
}

TEST_F(Timers, RunOnEveryFrameAtItsOwnPace)
{
    int runs = 0;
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
        scheduler.scheduleOnce(this, "first", note("again"));
        EXPECT_TRUE(scheduler.isScheduled(this, "first"));
    });
    scheduler.scheduleOnce(this, "silenced", note("silenced"));
    frames(1);
    EXPECT_THAT(notes, ElementsAre("first"));
    frames(3);
    EXPECT_THAT(notes, ElementsAre("first", "again"));
}

TEST(NamedEvents, ReachListenersByPriorityWhateverTheyDo)
{
    std::vector<std::string> notes;
    Events& events = Events::get();
    const auto note = [&](std::string text) { return [&notes, text](Event&) { notes.push_back(text); }; };
    EventListener* removed = nullptr;
    events.on("bell", note("second"));
    events.on(
        "bell",
        [&](Event& event) {
            notes.push_back("first " + std::to_string(event.valueOr(0)));
            events.remove(removed);
            events.on("bell", note("new"));
            event.consume();
        },
        -1);
    removed = events.on("bell", note("removed"));
    events.on("bell", [&](Event& event) { notes.push_back(event.hasPayload() ? "payload" : "nothing left"); });
    events.dispatch("bell", 7);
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
    EXPECT_TRUE(notes.empty());
    player.step();
    EXPECT_THAT(notes, ElementsAre("old leaves", "old is cleaned up", "new enters", "new has entered"));
    player.stop();
}

TEST(Fingers, AreOfferedFromTheFrontUntilSomebodySwallowsThem)
{
    Player player;
    std::vector<std::string> notes;
    const auto listen = [&](Node* node, std::string name, bool claims, bool swallows) {
        const auto listener = Ref<TouchListener>::adopt(new TouchListener);
        listener->swallows = swallows;
        listener->began = [&notes, name, claims](const Touch&) { return notes.push_back(name), claims; };
        listener->ended = [&notes, name](const Touch&) { notes.push_back(name + " ends"); };
        Input::get().add(listener, node);
    };
    Node* back = create<Node>();
    Node* middle = create<Node>();
    Node* front = create<Node>();
    Node* child = create<Node>();
    player.scene()->addChild(front, 3);
    player.scene()->addChild(middle, 2);
    player.scene()->addChild(back, 1);
    front->addChild(child);
    listen(back, "back", true, true);
    listen(front, "front", false, true);
    listen(middle, "middle", true, true);
    listen(child, "child", true, false);
    player.tap(Vec2{100, 100});
    EXPECT_THAT(notes, ElementsAre("child", "front", "middle", "child ends", "middle ends"));
}
