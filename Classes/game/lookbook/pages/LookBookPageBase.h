#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/lookbook/rows/LookBookPostList.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "gxlib/GXEditBox.h"

class LookBookCommentDialog;
class LookBookShowLogInfoLayer;

// The base of the lookbook's pages: the player's own, another player's, and those of the events. It has all that can be
// done with a post or its owner, opens what lies over a page, and opens it again when the player comes back.
//
// A page makes its lists with postActions() and says which one is shown. Then likes, presents and follows reach its
// rows from wherever they happen.
//
// Each group of operations has a source file of its own, named in its heading.
class LookBookPageBase : public PBase, public gxlib::GXEditBoxDelegate {
public:
    bool init();

    // Whose page it is.
    virtual int getPlayerId() const { return 0; }
    // Null while it shows no posts.
    virtual LookBookPostList* currentList() const { return nullptr; }

    // Whether an event for giving flowers was open when the last page was made. Its hints bob while it is.
    static inline bool s_isOpenGiveFlowerActivity = false;
    static void setFlowerActivityView(Node* hint, Node* secondHint);

    // --- likes, follows and visits (LookBookPageBaseActions.cpp) ---

    // Likes it or takes the like back. Its record is changed, and updateLogAttributeView() follows.
    void toggleLike(LookBookLogInfo* post);
    // After a success comes updateLogFollowView(), and then the callback. The text is that for a block between them.
    void setFollowing(int playerId, bool follow, std::function<void()> done = {},
                      const char* blockedText = texts::OneHasBlockedTheOther);
    // Her page, unless there is a block between them. It opens what `infoKind` and the key name. The page of another
    // player gives way to it.
    virtual void onVisitPlayer(int playerId, int infoKind = 0, const LookBookLogKey& key = {});

    // Somebody has changed these: rows and the open post follow.
    virtual void updateLogAttributeView(const LookBookLogAttribute& attribute);
    virtual void updateLogFollowView(int playerId, bool followed);

    // --- what lies over the page (LookBookPageBaseOverlays.cpp) ---

    // The post full screen.
    void showLogInfoLayer(LookBookLogInfo* post, bool animate);
    void showLogInfoLayer(const std::string& logId, int logTime, bool withMessages);
    // A post that a message names.
    void showLogInfoDialog(const LookBookLogKey& key);
    // The partner's post of a group photo, also in place of the one that is open; her page when the post is gone.
    void onGroupPhotoNameClick(const LookBookLogInfo* post);
    // The layer is about to go, and removes itself.
    void onLogInfoLayerClosed();
    void removeLogInfoLayer();
    void onLogInfoLayerShow();
    void onLogInfoLayerHide();

    // The likes and presents of a post.
    void onGetLogCommentInfoReq(const std::string& logId, int eventId);

    void onGroupPhotoButtonClick(const LookBookLogInfo* post);
    void showGroupPhotoDialog(const std::string& otherView, int otherUserId, const LookBookLogKey& otherKey);
    // The player wants out of a group photo that somebody made with her post. "EVENT_LB_SHOW_WITHDRAWDIALOG" with a
    // LookBookLogInfo* does the same.
    void showWithdrawDialog(LookBookLogInfo* post);

    // --- the message box (LookBookPageBaseMessageBox.cpp) ---

    // The next message answers this player; 0 disables the box.
    void setReplyPlayerMsgInfo(int playerId, const std::string& name);
    void setReplyLogMsgInfo(const LookBookLogKey& key) { replyLogKey = key; }
    // The next message is about this post.
    void setRevLogMsgInfo(const LookBookLogKey& key);
    void editBoxTextChanged(gxlib::GXEditBox* box, const std::string& text) override;
    void editBoxReturn(gxlib::GXEditBox*) override {}

    void onEnter() override;
    void onLeave() override;

protected:
    using enum LookBookHomePageFields::InfoKind;
    // Something over the page, with what it takes to open it again.
    struct SceneEnterInfo {
        int kind = Nothing;
        LookBookLogKey logKey;
        std::string otherLogInfo;
        int otherUserId = 0;
        LookBookLogKey otherLogKey;
    };

    // For other players' posts. Following is the page's own business, and so is deleting.
    PostActions postActions();
    // "btn_back"
    void initBackButton();
    // The two buttons that switch a list between one and two columns; the one in sight is that for the other form, and
    // none for a number that is no form.
    void initColumnSwitch(std::function<void(int showType)> onChange);
    void showColumnSwitch(int showType);
    // A counter of the header, behind the words of its placeholder.
    void writeCount(const std::string& name, int count);

    // --- coming back ---

    // For updateEnterCommand() and executeEnterCommand().
    void noteOverlays(LookBookHomePageFields& command) const;
    void readOverlays(LookBookHomePageFields& command);
    // Opens what readOverlays() found, once. Call it when the list is filled.
    void executeEnterInfo(bool animate = false);
    // She has turned to something else before that list came.
    void forgetEnterInfo();
    // The post is no group photo any more: load the list again.
    virtual void refreshViewByWithdrawEvent(const std::string&) {}

    // In place of a label of the layout, and disabled.
    void createMsgInputBox(const std::string& placeholder);
    // What the player has written, without the prefix.
    std::string writtenMessage() const;

    gxlib::GXEditBox* msgInputBox = nullptr; // in the layout
    std::string msgPrefix;
    int replyPlayerId = 0;
    LookBookLogKey replyLogKey, revLogKey;

private:
    void openFirstPost(const Json& reply);
    // Null without its layout.
    LookBookShowLogInfoLayer* addLogInfoLayer(LookBookLogInfo* post, bool animate);
    void onDialogClosed();
    void showLookBookCommentDialog(const Json& info, int eventId);
    void onModifyGroupLogReq(const LookBookLogInfo& post, const std::vector<int>& reasons);
    void setPrefix(std::string prefix);

    Weak<LookBookShowLogInfoLayer> logInfoLayer_;
    Weak<LookBookCommentDialog> commentDialog_;
    Weak<TipDialog> withdrawDialog_;
    SceneEnterInfo openPopup_; // the one that was opened last
    SceneEnterInfo pendingEnterInfo_;
    bool reopenDetail_ = false;
};
