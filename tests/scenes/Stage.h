/*
 * Gives the scene tests a running stage whose scenes are bare recorders. While a Stage lives,
 * eight rows of the scene table build PlainScene, which notes the commands, hints, tips and videos
 * that reach it. The helpers go through the SceneManager singleton: push changes the stack and
 * asks for the top scene, open also waits until that scene is there and takes touches, and shown
 * and stack read back the result. The rows, the stack and the logout flag are shared by the whole
 * program, so the destructors restore or clear them.
 */
#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "engine/core/Log.h"
#include "engine/core/Touch.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

// What a scene looks like on each of these is worth a picture.
constexpr std::pair<const char*, engine::Size> screens[] = {
    {"phone", {768, 1792}}, {"design", {768, 1363}}, {"tablet", {1022, 1363}}};

// A scene with nothing of its own, which notes what happens to it.
class PlainScene : public PBase {
public:
    bool init(GameNumber number)
    {
        number_ = number;
        return PBase::init();
    }
    GameNumber getGameNumber() const override { return number_; }
    void executeEnterCommand() override
    {
        PBase::executeEnterCommand();
        ++commandsRun;
    }
    void updateEnterCommand(int hint) override { lastHint = hint; }
    void showTextTip(const std::string& text) override { tips.push_back(text); }
    void onGetFreeVideoUnlocked(const std::string& key) override { videos.push_back(key); }

    int commandsRun = 0, lastHint = -1;
    std::vector<std::string> tips, videos;

private:
    GameNumber number_ = GameNumber::None;
};

// Puts plain scenes in the place of some numbers while it lives.
class PlainScenes {
public:
    PlainScenes()
    {
        use<GameNumber::ChapterMap>();
        use<GameNumber::DressStore>();
        use<GameNumber::Room>();
        use<GameNumber::Cloakroom>();
        use<GameNumber::DesignStudio>();
        use<GameNumber::GameSettings>();
        use<GameNumber::IapStore>();
        use<GameNumber::RatingNewScene>();
    }
    ~PlainScenes()
    {
        // Each number was exchanged once, so the order does not matter. Rows that a test exchanged
        // again for these numbers are restored as well.
        for (const SceneRow& row : former_) exchangeSceneRow(row);
    }

private:
    template <GameNumber Number>
    void use()
    {
        SceneRow row = sceneRow(Number);
        row.create = [](SceneEnterCommand*) -> PBase* { return engine::create<PlainScene>(Number); };
        row.commandTypes = {};
        row.preload = nullptr;
        former_.push_back(exchangeSceneRow(row));
    }
    std::vector<SceneRow> former_;
};

// A stage with the first of these scenes on it.
class Stage : public testing::Test {
protected:
    Stage() { open(GameNumber::ChapterMap); }
    // Runs before the members go, so the stack is cleared before plainScenes puts the former rows
    // back.
    ~Stage() override
    {
        SceneManager::getInstance()->clear();
        SceneManager::s_inServerLogoutProcess = false;
    }

    void push(GameNumber number, SceneEnterCommand* command = nullptr, bool withLoading = false)
    {
        SceneManager::getInstance()->pushScene(number, command);
        SceneManager::getInstance()->showTopEntryScene(withLoading);
    }
    void open(GameNumber number, SceneEnterCommand* command = nullptr, bool withLoading = false)
    {
        push(number, command, withLoading);
        // Just after a change touches are still blocked, so a tap sent as soon as the scene is
        // shown would be lost.
        player.waitUntil([&] { return shown() == number && !engine::Input::get().touchesBlocked(); }, 5);
        player.step(2);
    }

    // The device's back key, which acts once in 0.8 s.
    void pressBack()
    {
        player.wait(0.85);
        player.pressBack();
        player.step(3);
    }

    PlainScene* scene() const { return dynamic_cast<PlainScene*>(PBase::getInstance()); }
    static GameNumber shown()
    {
        // Between two scenes under the loading overlay there is no instance, which reads as None.
        return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None;
    }
    static std::vector<int> stack()
    {
        std::vector<int> numbers;
        for (const SceneEntry* entry : SceneManager::getInstance()->entries())
            numbers.push_back(static_cast<int>(entry->number()));
        return numbers;
    }
    static bool logged(const std::string& text)
    {
        return std::ranges::any_of(engine::Log::recent(),
                                   [&](const auto& line) { return line.text.find(text) != std::string::npos; });
    }

    Player player;
    // Built before the constructor's body runs, so the first ChapterMap is already a plain one.
    PlainScenes plainScenes;
};
