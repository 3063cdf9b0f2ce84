#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "engine/core/Object.h"

#include <vector>

class PBase;
class SceneEnterCommand;

// A screen on the way back: which scene, and what it shall open when it appears.
class SceneEntry : public engine::Object {
public:
    static SceneEntry* create(GameNumber number, SceneEnterCommand* command = nullptr);
    SceneEntry();
    ~SceneEntry() override;
    bool init(GameNumber number, SceneEnterCommand* command);

    GameNumber number() const { return number_; }
    SceneEnterCommand* command() const { return command_; }
    void setCommand(SceneEnterCommand* command);

private:
    GameNumber number_ = GameNumber::None;
    engine::Ref<SceneEnterCommand> command_;
};

// The way the player came, and the change from one scene to the next. A feature opens another one so:
//
//     SceneManager::updateCurrentSceneInfo(0); // when the player shall find this scene as he left it
//     SceneManager::getInstance()->pushScene(GameNumber::DressStore, DressStoreCommand::create(1, -1));
//     SceneManager::getInstance()->showTopEntryScene(false);
//
// A scene lives only while it is on stage: coming back builds it anew from its entry. Title and splash stand on no
// stack.
class SceneManager {
public:
    static SceneManager* getInstance();

    // A server that ends the session or announces maintenance has the player on his way to the title.
    static bool s_inServerLogoutProcess;

    // Takes the place of the top entry when that has the same number; only the design studio may stand on itself.
    void pushScene(GameNumber number, SceneEnterCommand* command = nullptr);
    void pushSceneEntry(SceneEntry* entry);
    void popSceneEntry();
    // Null on an empty stack.
    SceneEntry* topSceneEntry() const;
    // The entry below the top, or null.
    SceneEntry* lastEntry() const;
    bool isEmpty() const { return stack_.empty(); }
    // Bottom first.
    const std::vector<engine::Ref<SceneEntry>>& entries() const { return stack_; }
    // What scenes of one kind have noted for her return, bottom first. A purchase may be booked after she has left: who
    // books it takes it out of these, or she would find it there and pay again.
    template <class Command>
    std::vector<Command*> commands() const
    {
        std::vector<Command*> found;
        for (const auto& entry : stack_)
            if (auto* command = dynamic_cast<Command*>(entry->command())) found.push_back(command);
        return found;
    }
    // She won't come back to the scene that has noted this. False when it is the one on stage, which stays.
    bool forget(const SceneEnterCommand* command);
    void clear() { stack_.clear(); }

    // Gives the top entry, which must be of this number, something else to open.
    void updateTopEntryCommand(GameNumber number, SceneEnterCommand* command);
    // The scene on stage notes in its entry what is open and selected. A rating leaves the stack instead. The hint goes
    // to the scene: 1050 when the purchase store is opened because gold or diamonds are short, else 0.
    static void updateCurrentSceneInfo(int hint);

    // With loading, heavy scenes come in behind the loading overlay, the others at once. A scene that can't be built is
    // logged, its entry leaves the stack and the present scene stays.
    void showTopEntryScene(bool withLoading);
    // The layer of a scene; null when it can't be built.
    static PBase* createSceneNode(SceneEntry* entry);
    // A scene around this layer, which takes the place of the running one.
    static void replaceScene(PBase* layer);

private:
    std::vector<engine::Ref<SceneEntry>> stack_;
    engine::Ref<SceneEntry> replaced_, vanished_; // they come back when the next scene can't be built
};
