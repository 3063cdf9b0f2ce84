#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/lookbook/post/LookBookRecords.h"

#include <array>

class CusTableScroll;
class LookBookPageBase;

// Who has liked a post or given it a present, and where the player gives hers. A page keeps one for all its posts.
class LookBookCommentDialog : public TipDialog {
public:
    bool init(LookBookPageBase* page);
    // From "lblogcinfo" of a reply, with the event that the post was entered in.
    void reload(const Json& info, int eventId);

    void onEnter() override;
    void onLeave() override;

private:
    struct Buttons {
        TextButton *send = nullptr, *buy = nullptr; // in the layout
    };

    void initPresent(int kind);
    void initPreLayerData();
    void showFreeStock();
    void onPreButtonEvent(int kind);
    void showGivenPresent(int kind);

    LookBookPageBase* page_ = nullptr; // holds the dialog
    LookBookLogAttribute post_;
    int eventId_ = 0;
    CusTableScroll* list_ = nullptr; // in the layout
    std::array<Buttons, 2> buttons_;
};
