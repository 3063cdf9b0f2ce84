#pragma once

#include "Classes/game/lookbook/rows/LookBookRow.h"

// A model of the editor's stage, or a slot for one. The key of its load data is the model's.
class LookBookModelMenu : public LookBookRow {
public:
    LookBookModelMenu* clone() override { return create<LookBookModelMenu>(pattern_); }
    void setLoadData(const CusTableLoadData& data) override { modelKey = data.key; }

    // Whether a model stands in this slot.
    void setActivate(bool on) { set(active_, on); }
    void setItemEvent(Action click, Action remove, Action add);

    int modelKey = 0;

    // Nothing in the game calls this.
    bool isActive() const { return active_; }

private:
    void fill() override;
    void showState() override;

    Action onClick_, onRemove_, onAdd_;
    bool active_ = false;
};

// A prop, an effect or a background that the editor offers. Its record is an Entry.
class LookBookEditMenu : public LookBookRow {
public:
    struct Entry {
        std::string iconPath;
        int itemId = 0;
        bool locked = false; // the player doesn't own it
    };

    LookBookEditMenu* clone() override { return create<LookBookEditMenu>(pattern_); }
    void setLoadData(const CusTableLoadData& data) override { entry = data.as<Entry>(); }

    void setItemEvent(Action click, Action remove);
    void setNew(bool on) { set(isNew_, on); }
    void setLocked(bool on) { set(entry.locked, on); }
    void setDelBtnVisible(bool visible) { set(deleteVisible_, visible); }

    Entry entry;

    // Nothing in the game calls this.
    bool isDelBtnVisible() const { return deleteVisible_; }

private:
    void fill() override;
    void showState() override;

    Action onClick_, onDelete_;
    bool isNew_ = false, deleteVisible_ = false;
};
