#pragma once

#include "Classes/common/lists/CusNonstandardScroll.h"
#include "Classes/game/lookbook/rows/LookBookLogItem.h"

// Posts as cards in one or two columns. It fills an area of a layout, 728 wide. For further pages set
// endReachedCallback and append() what comes.
class LookBookPostList : public CusNonstandardScroll {
public:
    enum ShowType : int { OneColumn = 0, TwoColumns = 1 };

    static LookBookPostList* createIn(Node* area, PostActions actions, int showType);
    bool init(Size size, PostActions actions, int showType);

    // The list is at its start.
    void setPosts(const LookBookLogInfoVector& posts);
    // Those that aren't listed yet, at the end. False when there is none.
    bool append(const LookBookLogInfoVector& posts);
    void remove(const std::string& logId);
    void removePostsOf(int ownerId);
    void setShowType(int showType);

    std::vector<LookBookLogItem*> rows() const { return rowsOf<LookBookLogItem>(this); }
    // Null when it isn't listed.
    LookBookLogItem* rowOf(const std::string& logId) const;
    LookBookLogItem* rowOf(const LookBookLogKey& key) const;

    void updateAttribute(const LookBookLogAttribute& attribute);
    void setFollowed(int ownerId, bool followed);

private:
    std::shared_ptr<LookBookLogItem::Style> style_;
};
