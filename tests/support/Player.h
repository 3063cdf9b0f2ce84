#pragma once

#include "engine/core/Application.h"
#include "engine/core/Geometry.h"
#include "engine/nodes/Layer.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// Plays as a person would: looks for things by name, taps, drags, types, waits. The clock is turned by hand, so three
// seconds of splash cost nothing and every run is the same. Each step first waits until work in the background is done.
// What can't be found fails the test and says what was there instead; so does a node that a screen misses in its
// layout, and a text that the game lacks.
//
//     Player player;                                        // an empty stage
//     player.start(std::make_unique<GameApplication>());    // or a whole application
//     player.tap("play_button");
//     auto* map = player.waitForScene<ChapterMap>();
//     EXPECT_EQ(player.read("stamina_label"), "30/30");
//     player.takePicture("map");                            // build/pictures/map.png
class Player {
public:
    // A screen of this many pixels, and a stage of the game's design size with an empty scene on it. Files come from
    // the built package; what is written lasts as long as the player.
    explicit Player(engine::Size pixels = {768, 1363});
    ~Player();
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    // Launches an application. It ends with the player, or when it is stopped.
    void start(std::unique_ptr<engine::Application> application);
    void stop();

    // --- time, in seconds of the game ---
    void step(int frames = 1);
    // Doesn't wait for what is under way, such as a reply that is held back.
    void stepOn(int frames = 1);
    void wait(double seconds);
    // False when it has not come true in time.
    bool waitUntil(const std::function<bool()>& condition, double atMost = 20);
    // Frames are computed but not drawn unless this is on; pictures can be taken either way.
    void setDrawing(bool on);

    // --- looking; only what is on stage and visible counts, and of several of one name the topmost ---
    engine::Scene* scene() const;
    engine::Node* find(const std::string& name) const;
    // Null, and a failed test, when it doesn't come in time.
    engine::Node* waitFor(const std::string& name, double atMost = 20);
    // The scene itself, or its main layer, once it is of this class.
    template <class T>
    T* waitForScene(double atMost = 20)
    {
        T* found = nullptr;
        waitUntil([&] { return (found = sceneAs<T>()) != nullptr; }, atMost);
        if (!found) fail(std::string("no scene of class ") + typeid(T).name());
        return found;
    }
    // The text of a label, or of the label that belongs to the node.
    std::string read(const std::string& name) const;
    // All texts that can be seen, from back to front.
    std::vector<std::string> texts() const;
    bool sees(const std::string& text) const;
    bool seesSoon(const std::string& text, double atMost = 20);
    // Writes what is on the screen to build/pictures/NAME.png. Look at it.
    void takePicture(const std::string& name);
    // The colour shown at a point of the stage.
    engine::Color4 colorAt(engine::Vec2 point);

    // --- doing; a name is waited for first, a node is touched in its middle ---
    void tap(const std::string& name);
    void tap(engine::Node* node);
    void tap(engine::Vec2 point);
    void press(const std::string& name, double seconds = 1);
    void press(engine::Vec2 point, double seconds);
    // A fast drag flings lists.
    void drag(engine::Vec2 from, engine::Vec2 to, double seconds = 0.5);
    void drag(const std::string& name, engine::Vec2 by, double seconds = 0.5);
    // Into the open text entry, which it finishes, or into whatever has the keyboard.
    void type(const std::string& text);
    void pressBack();

    static engine::Vec2 middleOf(const engine::Node* node);

private:
    template <class T>
    T* sceneAs() const
    {
        engine::Scene* shown = scene();
        if (!shown) return nullptr;
        if (auto* same = dynamic_cast<T*>(static_cast<engine::Node*>(shown))) return same;
        return dynamic_cast<T*>(shown->childByTag(MainLayerTag));
    }
    static constexpr int MainLayerTag = 404;
    void fail(const std::string& what) const;
    void putFingerOn(engine::Vec2 point);

    std::unique_ptr<engine::Application> application_;
    std::string folder_;
    bool drawing_ = false;
    bool hasPlayed_ = false; // other tests have only the texts that they set
};
