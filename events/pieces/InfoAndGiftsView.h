#pragma once

#include "events/ActivityViewBase.h"

// A page with two tabs (event/tabs.part): what the event is about, and its rewards. It begins on the first. The second
// has a red dot while something can be claimed.
class InfoAndGiftsView : public ActivityViewBase {
public:
    void doShowEvent() override;

protected:
    struct Panels {
        std::string info;
        std::vector<std::string> gifts;   // all that shows only on that tab
        std::vector<std::string> onRight; // what keeps to the right edge of a wide screen
    };
    bool init(const PageRequest& request, const std::string& layoutPath, Panels panels);

    void adaptOnResolution() override;
    void initView() override;
    // The row's picture and two texts, in the nodes whose names are this and "_txt_img", "_text_label01",
    // "_text_label02" and "_dropdown".
    void showDescription(const std::string& prefix);

private:
    void initSwitch();
    void showTab(bool gifts);
    void refreshSwitchCountView();

    Panels panels_;
};
