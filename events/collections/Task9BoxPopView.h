#pragma once

class PBase;
struct ActivityTaskTemplate;

// Tells what a cell of the task grid asks for, and leads to where that is done.
class Task9BoxPopView {
public:
    static void showView(int activityId, const ActivityTaskTemplate& task, PBase* scene);
};
