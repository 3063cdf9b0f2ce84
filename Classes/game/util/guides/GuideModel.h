#pragma once

#include "framework/Singleton.h"

#include <functional>
#include <string>
#include <unordered_map>

class GuideView;
class GuideWeakView;
class QzBase;

// What starts a guide, and the value that comes with it.
enum class GuideTriggerType : int {
    MapEntered = 2,  // the highest level passed
    RoomEntered = 3, // its level, which isn't passed yet
};
// What shows a hint.
enum class WeakTriggerType : int {
    MapEntered = 1,     // the highest level passed
    GuideCompleted = 2, // the guide's key
    MapIsClear = 3,     // the highest level passed
};

// Runs the guides of the tables Guide, GuideStep and GuideWeak. It knows no scene: those that have something to point
// at say when they appear and leave, and each step names a handler (GuideHandlers.cpp) that finds its target there. A
// step whose target isn't there is pending, and is tried again whenever another view appears.
//
// Only the guide index lasts, on the server. Guides that are written into a scene are another matter: GuideScript.h.
class GuideModel : public AccountModel<GuideModel> {
public:
    int guideIndex = 0; // the last guide that is done; none up to this one starts again
    // Of the guide that is running; empty while there is none.
    std::string guideKey, stepKey;
    // They belong to the stage, and say when they leave it.
    GuideView* strongView = nullptr;
    GuideWeakView* weakView = nullptr;

    bool isRunning() const { return !guideKey.empty(); }
    // It points at something, or is about to: a popup would lie in its way.
    bool isShowing() const { return isRunning() && (stepShown_ || isInterruptStep()); }
    // The guide shows nothing, and waits until the items that the player got have been shown.
    bool isInterruptStep() const;

    // --- scenes and dialogs ---

    // Registers it and lets a pending step go on. True when that is shown now.
    static bool viewAppeared(const std::string& name, QzBase* view);
    // Another one that has taken the name meanwhile keeps it.
    static void viewLeft(const std::string& name, const QzBase* view);
    void insertView(const std::string& name, QzBase* view) { views_[name] = view; }
    void removeView(const std::string& name) { views_.erase(name); }
    bool hasView(const std::string& name) const { return views_.contains(name); }
    QzBase* view(const std::string& name) const;
    // What waited for that scene's popups waits in vain.
    void onSceneLeft();

    // --- guides ---

    // Starts the first guide that is due, also in place of a running one.
    void check(GuideTriggerType type, int value);
    void start(const std::string& guide, const std::string& step);
    // Shows a pending step. False when there is none, or its target still isn't there.
    bool find();
    bool continueGuide();
    void completeStep();
    // If it is the present one: for steps whose tap goes to the scene.
    void completeStep(const std::string& step);
    // Without showing it.
    void setNextStep();
    // True when another guide follows at once.
    bool completeGuide();
    // The guide counts as done.
    void skip();
    // The guide counts as done only if it had passed a crucial step; otherwise its trigger starts it anew.
    void abandon();
    void pause();
    void resume();

    // --- hints: a finger that blocks nothing ---

    void checkWeak(WeakTriggerType type, int value);
    void showWeakGuide(const std::string& key);
    // There is one, and it is still hidden.
    bool needShowWeakGuideView() const;
    void showWeakGuideView();

    // --- for handlers and views ---

    // For the present step or hint. A tap in the focus runs `onClick`, or else goes to the target. False without a
    // stage to show it on.
    bool createGuideView(QzBase* target, std::function<void()> onClick = {});
    void clearGudeView();
    // Unless the step has ended, it is pending again.
    void onViewGone(const GuideView* view);

private:
    bool runHandler(const std::string& name, const std::string& argument, bool isWeak);
    void countAsDone();
    void sendUpdateGuideid(int index);

    std::unordered_map<std::string, QzBase*> views_;
    std::string weakKey_;
    bool stepShown_ = true, paused_ = false, weakMode_ = false, isInHandler_ = false;
};
