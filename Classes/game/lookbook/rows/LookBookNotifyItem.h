#pragma once

#include "Classes/game/lookbook/rows/LookBookRow.h"
#include "Classes/game/util/state/GameManager.h"

// A notification; its record is a LookBookNotifyStruct. In the edit view it makes room for a check box, which shows
// whether the row is selected.
class LookBookNotifyItem : public LookBookRow {
public:
    enum Type : int {
        Present1 = 3,
        Present2 = 4,
        BoardMessage = 5,
        GroupPhoto = 6,
        System = 7,
        OtherSystem = 8,
        PostMessage = 9,
    };

    LookBookNotifyItem* clone() override { return create<LookBookNotifyItem>(pattern_); }
    void setLoadData(const CusTableLoadData& data) override;

    void setItemEvent(Action action) { set(onTap_, std::move(action)); }
    void setEidtView(bool on) { set(editView_, on); }
    void setReadStatus(bool read) { set(notify.read, read); }

    LookBookNotifyStruct notify;

private:
    void fill() override;
    void showState() override;
    void showPlayerForm(const char* titleId, const std::string& markup);
    void showSystemForm(const std::string& markup);
    void showIcon(const std::string& file);
    void putText(const char* name, const std::string& markup);

    Action onTap_;
    bool editView_ = false;
};
