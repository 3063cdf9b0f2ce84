#pragma once

#include "Classes/game/lookbook/post/LookBookRecords.h"
#include "Classes/game/lookbook/rows/LookBookRow.h"

// A recommended player, whom a tap ticks. Its record is a LookBookPlayerStruct.
class LookBookRecommendItem : public LookBookRow {
public:
    LookBookRecommendItem* clone() override { return create<LookBookRecommendItem>(pattern_); }
    void setLoadData(const CusTableLoadData& data) override { player = data.as<LookBookPlayerStruct>(); }

    LookBookPlayerStruct player;

private:
    void fill() override;
    void showState() override;
};

// Somebody who follows or is followed. Its record is a LookBookPlayerStruct.
class LookBookFollowItem : public LookBookRow {
public:
    LookBookFollowItem* clone() override { return create<LookBookFollowItem>(pattern_); }
    void setLoadData(const CusTableLoadData& data) override;

    void setItemEvent(Action follow, Action unfollow);
    void setHeadEvent(Action action) { set(onHead_, std::move(action)); }
    // She has one follower more or less.
    void setFollowButtonStatus(bool followed);
    void hideFollowButtons() { set(hasButtons_, false); }

    LookBookPlayerStruct player;

private:
    void fill() override;
    void showState() override;

    Action onFollow_, onUnfollow_, onHead_;
    bool hasButtons_ = true;
};

// Somebody who liked a post, gave it a present or left a fixed comment. Its record is a LookBookCommentItemStruct.
class LookBookCommentItem : public LookBookRow {
public:
    LookBookCommentItem* clone() override { return create<LookBookCommentItem>(pattern_); }
    void setLoadData(const CusTableLoadData& data) override;

    // The delete icon, or else the visit icon.
    void setOpeBtnVisible(bool canDelete) { set(canDelete_, canDelete); }
    void setVisitBtnEvent(Action action) { set(onVisit_, std::move(action)); }
    void setItemEvent(Action onDelete) { set(onDelete_, std::move(onDelete)); }

    LookBookCommentItemStruct entry;

private:
    void fill() override;
    void showState() override;

    Action onVisit_, onDelete_;
    bool canDelete_ = false;
};
