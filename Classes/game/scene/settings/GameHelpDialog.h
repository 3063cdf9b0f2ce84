#pragma once

#include "Classes/common/dialogs/TipDialog.h"

class PagedList;

// One topic of HelpTemplate: up to six pages, each a picture and a text. A tap beside it closes it.
class GameHelpDialog : public TipDialog {
public:
    static constexpr int ZOrder = 3100;

    // Until it is closed.
    static void open(int topicId, PBase* scene, int zOrder = ZOrder);
    bool init(int topicId, PBase* scene);
    // Another topic, from its first page.
    void reload(int topicId);

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
    void setContentViewByIndex(int page);

    std::vector<std::string> texts_;
    PagedList* pages_ = nullptr; // children
    TextButton *next_ = nullptr, *close_ = nullptr;
};
