#pragma once

#include "Classes/common/lists/LazyRowList.h"
#include "config/ItemCount.h"

class TextButton;

// The present of one level: what is in it, and whether it can be taken.
class LevelBonusMenuItem : public LazyRow {
public:
    enum Status { NotEarned, Ready, Claimed };

    bool init(QzLayer* pattern, int level, Status status);
    int level() const { return level_; }
    Status status() const { return status_; }
    void setItemStatus(Status status);
    void setOnClaim(std::function<void()> action) { onClaim_ = std::move(action); }

    // Nothing in the game calls these.

    // A spark runs around the button of a present that waits.
    void addSurroundingEffect();
    // A line for each: "500 Gold".
    static std::string generateNameText(const std::vector<ItemCount>& rewards);

private:
    void fillView() override;
    void initSingleIcon(bool isFirst, int itemId);
    TextButton* putButton(int style);

    int level_ = 0;
    Status status_ = NotEarned;
    std::function<void()> onClaim_;
    TextButton *notEarned_ = nullptr, *claim_ = nullptr; // in the view
};

// A row for each level of a chapter that has a present.
class LevelBonusMenu : public LazyRowList {
public:
    // False when her results can't be read.
    bool init(int chapter, QzLayer* pattern, const Rect& view);
};
