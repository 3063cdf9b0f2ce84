#pragma once

class PBase;
struct ActivityTemplate;

// One lucky board: its goals, and its cells, which are turned over for tokens.
class JiugonggePopView {
public:
    static void showView(const ActivityTemplate& event, int boardId, PBase* scene);
};
