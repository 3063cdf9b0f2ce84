/*
 * Keeps the player's way back as a stack of entries and turns the top one into the running scene.
 * Pushing and popping change the stack alone; showTopEntryScene must follow to build the layer and
 * put it on stage. An entry that was replaced, or that vanished when its scene was covered, is
 * held until that call, which puts it back when the new scene can't be built.
 */
#include "Classes/game/scene/SceneManager.h"

#include "Classes/common/scene/Loading.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneTable.h"
#include "engine/animation/Action.h"
#include "engine/core/Director.h"
#include "engine/core/Log.h"
#include "engine/core/Touch.h"

#include <algorithm>

namespace {

constexpr const char* Tag = "SceneManager";
constexpr float SecondTap = 0.35f;

// A leading 0 in the row accepts any command, even none. Otherwise the command must be there and
// its type must be listed. The list needs at least one element, since front() reads it.
bool fits(const SceneRow& row, const SceneEnterCommand* command)
{
    if (row.commandTypes.front() == 0) return true;
    return command && std::ranges::find(row.commandTypes, command->getCommandType()) != row.commandTypes.end();
}

} // namespace

// --- an entry ---

SceneEntry::SceneEntry() = default;
// Stands here, where the command's class is complete; the header only declares it.
SceneEntry::~SceneEntry() = default;

SceneEntry* SceneEntry::create(GameNumber number, SceneEnterCommand* command)
{
    return engine::create<SceneEntry>(number, command);
}

bool SceneEntry::init(GameNumber number, SceneEnterCommand* command)
{
    number_ = number;
    command_ = command;
    return true;
}

void SceneEntry::setCommand(SceneEnterCommand* command) { command_ = command; }

// --- the stack ---

bool SceneManager::s_inServerLogoutProcess = false;

SceneManager* SceneManager::getInstance()
{
    // Made at first use and never deleted, so it lasts until the process ends.
    static auto* instance = new SceneManager;
    return instance;
}

void SceneManager::pushScene(GameNumber number, SceneEnterCommand* command)
{
    pushSceneEntry(SceneEntry::create(number, command));
}

void SceneManager::pushSceneEntry(SceneEntry* entry)
{
    SceneEntry* top = topSceneEntry();
    const bool replaces = top && top->number() == entry->number() && entry->number() != GameNumber::DesignStudio;
    // Held before the pop, since the stack may own the last reference. A push that replaces
    // nothing clears what an earlier one has left here.
    replaced_ = replaces ? top : nullptr;
    if (replaces) stack_.pop_back();
    stack_.emplace_back(entry);
}

void SceneManager::popSceneEntry()
{
    if (stack_.empty()) return Log::assertionFailed(__FILE__, "popSceneEntry", __LINE__);
    stack_.pop_back();
    // The replaced entry is given up too, or a later scene that fails to start would bring it
    // back.
    replaced_ = nullptr;
}

SceneEntry* SceneManager::topSceneEntry() const { return stack_.empty() ? nullptr : stack_.back().get(); }

SceneEntry* SceneManager::lastEntry() const { return stack_.size() < 2 ? nullptr : stack_[stack_.size() - 2].get(); }

bool SceneManager::forget(const SceneEnterCommand* command)
{
    // Finds the command by address, not by content, so the caller has to pass the very object that
    // the entry holds.
    const auto entry = std::ranges::find(stack_, command, [](const auto& known) { return known->command(); });
    if (entry == stack_.end() || entry->get() == topSceneEntry()) return false;
    stack_.erase(entry);
    return true;
}

void SceneManager::updateTopEntryCommand(GameNumber number, SceneEnterCommand* command)
{
    SceneEntry* top = topSceneEntry();
    if (!top || top->number() != number) Log::assertionFailed(__FILE__, "updateTopEntryCommand", __LINE__);
    if (top) top->setCommand(command);
}

void SceneManager::updateCurrentSceneInfo(int hint)
{
    PBase* scene = PBase::getInstance();
    if (!scene) return;
    switch (sceneRow(scene->getGameNumber()).onCover) {
    case SceneRow::Stays:
        break;
    case SceneRow::Notes:
        scene->updateEnterCommand(hint);
        break;
    case SceneRow::Vanishes:
        // Noted before the pop, which would otherwise release it. popSceneEntry clears replaced_
        // but leaves this one, and the scene's own update then runs with its entry already off the
        // stack.
        getInstance()->vanished_ = getInstance()->topSceneEntry();
        getInstance()->popSceneEntry();
        scene->updateEnterCommand(hint);
        break;
    }
}

// --- changing scenes ---

void SceneManager::showTopEntryScene(bool withLoading)
{
    // Moved into locals, so they serve this attempt alone: they are released on return, and the
    // recursive call below starts with none.
    const Ref<SceneEntry> replaced = std::exchange(replaced_, nullptr), vanished = std::exchange(vanished_, nullptr);
    SceneEntry* top = topSceneEntry();
    if (!top) return Log::assertionFailed(__FILE__, "showTopEntryScene", __LINE__);
    const SceneRow& row = sceneRow(top->number());
    // The command is checked before the overlay comes in, so a wrong one fails here while the
    // present scene still stands. When gotoScene() declines, the scene is built at once.
    if (withLoading && row.loads && fits(row, top->command()) && Loading::gotoScene()) return;
    if (PBase* layer = createSceneNode(top)) return replaceScene(layer);

    // The entry that failed goes first, then the others return from the bottom up. With A below V,
    // V vanishes and N replaces A; after the failure A and then V are pushed, which restores the
    // old order.
    popSceneEntry();
    if (replaced) stack_.push_back(replaced);
    if (vanished) stack_.push_back(vanished);
    PBase* scene = PBase::getInstance();
    if (!scene) return;
    // Whoever wanted to leave has disabled the present scene. One that was left for good has no entry to stay with.
    if (scene->getGameNumber() == (isEmpty() ? GameNumber::Homepage : topSceneEntry()->number())) return scene->stay();
    // The present scene has no entry any more, so the next one down is tried. Each failure takes
    // one entry off, so this ends with the title at the latest.
    if (isEmpty())
        PBase::showTitle();
    else
        showTopEntryScene(withLoading);
}

PBase* SceneManager::createSceneNode(SceneEntry* entry)
{
    const SceneRow& row = sceneRow(entry->number());
    const std::string name = sceneName(entry->number());
    if (!row.create) {
        Log::print(Log::Error, Tag, "%s is no scene", name.c_str());
        return nullptr;
    }
    if (!fits(row, entry->command())) {
        Log::print(Log::Error, Tag, "%s can't be entered with this command", name.c_str());
        return nullptr;
    }
    PBase* layer = row.create(entry->command());
    if (!layer) {
        Log::print(Log::Error, Tag, "%s fails to start", name.c_str());
        return nullptr;
    }
    layer->setTag(PBase::SceneTag);
    // Every scene's create() gets the command; only rows marked OnArrival have it set on the layer
    // as well.
    if (row.use == SceneRow::OnArrival) layer->setEnterCommand(entry->command());
    return layer;
}

void SceneManager::replaceScene(PBase* layer)
{
    engine::Scene* scene = engine::create<engine::Scene>();
    scene->addChild(layer, 0, PBase::SceneTag);
    // The second of two quick taps was meant for the former scene. After the end of a session only the title takes any.
    engine::Input::get().blockTouches(scene);
    // The logout flag is read when the delay is over, not now, so a session that ends within those
    // 0.35 seconds still keeps touches blocked.
    const auto takeTouches = [scene, isTitle = layer && layer->getGameNumber() == GameNumber::Homepage] {
        if (isTitle || !s_inServerLogoutProcess) engine::Input::get().unblockTouches(scene);
    };
    scene->runAction(act::sequence({act::delay(SecondTap), act::call(takeTouches)}));
    engine::Director::get().replaceScene(scene);
}
