#pragma once

#include "Classes/game/lookbook/post/LookBookLogInfo.h"
#include "Classes/game/lookbook/rows/LookBookRow.h"

#include <memory>

class LookBookLogItem;

// What taps on the cards of a list do. A button without an action is hidden.
struct PostActions {
    using Action = std::function<void(LookBookLogItem*)>;
    Action open, like, presents, visit, follow, remove, groupPhoto, partner;
};

// The card of a post. Its pattern is one of six, by the post's crop and by whether the list has two columns. Far from
// the view it gives up all that it shows.
class LookBookLogItem : public LookBookRow {
public:
    // What all cards of a list share.
    struct Style {
        Ref<QzLayer> patterns; // "list_01" to "list_06"
        PostActions actions;
        bool compactMode = false;
    };

    bool init(std::shared_ptr<const Style> style);
    LookBookLogItem* clone() override { return create<LookBookLogItem>(style_); }
    // The record is a Ref<LookBookLogInfo>.
    void setLoadData(const CusTableLoadData& data) override;
    void onItemLeave() override { dropContent(); }

    LookBookLogInfo* post() const { return post_; }
    // The record has changed: counters, like, follow mark, vote.
    void refrishView();
    void setFollowButtonStatus(bool followed) { set(post_->attribute.isFollowed, followed); }

private:
    void fill() override;
    void showState() override;
    void showOwner();
    void showCaption();
    void bindTaps();
    void loadImage();

    void refreshVoteLayer();
    void vote();
    void openEvent();
    void tellEventIsOver();

    std::shared_ptr<const Style> style_;
    Ref<LookBookLogInfo> post_;
};
