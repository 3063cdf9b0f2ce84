#pragma once

#include "Classes/game/lookbook/post/LookBookRecords.h"
#include "Classes/game/lookbook/rows/LookBookRow.h"

// A message on the player's board or under a post; its record is a LookBookMessageStruct, whose source says which. The
// nodes of the first are called "diary_mes_...", those of the second "diary_message_...". A row is as high as its text
// needs, so its list is a CusNonstandardScroll. A button without an action is hidden.
class LookBookMessageItem : public LookBookRow {
public:
    LookBookMessageItem* clone() override { return create<LookBookMessageItem>(pattern_); }
    void setLoadData(const CusTableLoadData& data) override;

    void setDelBtnEvent(Action action) { set(onDelete_, std::move(action)); }
    void setReplyBtnEvent(Action action) { set(onReply_, std::move(action)); }
    void setVisitBtnEvent(Action action) { set(onVisit_, std::move(action)); }
    // A tap on the text.
    void setBgEvent(Action action) { set(onText_, std::move(action)); }

    LookBookMessageStruct message;

private:
    void fill() override;
    void showState() override;
    bool isOnBoard() const { return message.source == LookBookMessageStruct::PlayerBoard; }
    std::string named(const char* ending) const;
    std::string markupOfMessage() const;

    Action onDelete_, onReply_, onVisit_, onText_;
};

using LookBookCommentMessageItem = LookBookMessageItem;
