#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "config/ItemCount.h"

#include <vector>

// What the player has just got, five in a row. A tap beside it closes it.
class GetRewardsDialog : public TipDialog {
public:
    static GetRewardsDialog* create(PBase* scene, const std::vector<ItemCount>& rewards,
                                    std::function<void()> onClosed = {});
    // On the scene on stage.
    static void showView(const std::vector<ItemCount>& rewards, std::function<void()> onClosed = {});
    bool init(PBase* scene, const std::vector<ItemCount>& rewards, std::function<void()> onClosed);

    // Shrunk to its ribbon.
    void setTitleStr(const std::string& title);

protected:
    void onShow() override;

private:
    void createList(const std::vector<ItemCount>& rewards);

    std::function<void()> onClosed_;
};
