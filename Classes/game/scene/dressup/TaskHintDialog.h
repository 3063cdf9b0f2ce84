#pragma once

#include "Classes/game/scene/dressup/RequirementDialog.h"

// Reminds the player of what a level is about while he dresses somebody for it: its story, style and theme, and its
// requirements, each with a way to the clothes that meet it. The dressing room keeps one and shows it again.
class TaskHintDialog : public RequirementDialog {
public:
    static TaskHintDialog* create(int taskId, PBase* scene);
    bool init(int taskId, PBase* scene);

    // For guides.
    QzBase* getStoryLayer() { return need<QzLayer>("hint_story_layer"); }
    QzBase* getTipsLayer() { return need<QzLayer>("tips_rect"); }

    void onEnter() override;
    void onLeave() override;

private:
    void showStory(int taskId);
    void showStyle(int taskId);
    void showRequirements();
    void search(int index);
    void stackTips();
    void enlargeStory(float more);
    void addList(const std::string& area, QzLayer* content);
};
