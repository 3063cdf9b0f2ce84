#pragma once

#include "Classes/common/dialogs/TipDialog.h"

#include <cstdint>
#include <string>

// One piece of news. Its content is the markup of CusTomRichText.
class BulletinSystem : public TipDialog {
public:
    static BulletinSystem* create(PBase* scene, const std::string& title, const std::string& content);
    bool init(PBase* scene, const std::string& title, const std::string& content);

    void setTitleText(const std::string& title);
    void setContentText(const std::string& content);
    // A title: month, day and year where the device is.
    static std::string dateOf(int64_t time);

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};
