#pragma once

#include <functional>

class PBase;

// What levels offer for a while, a page for each task or package.
class LimitTaskView {
public:
    // At that offer if it is open, else at the first. `onClose` runs once, however the dialog closes, unless the player
    // goes from it to a level.
    static void showView(PBase* scene, int taskId, std::function<void()> onClose = {});
};
