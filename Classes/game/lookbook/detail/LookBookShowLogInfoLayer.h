#pragma once

#include "Classes/common/scene/Screen.h"
#include "Classes/game/lookbook/post/LookBookLogInfo.h"
#include "framework/nodes/QzLayer.h"

class CusTableScroll;
class LookBookMessageItem;
class LookBookPageBase;
class LookPiecesList;
struct LookBookMessageStruct;
namespace gxlib {
class GXEditBox;
}

// A post full screen over a page of the lookbook: its picture, its owner and caption, its clothes and its messages.
//
// Each group of operations has a source file of its own, named in its heading.
class LookBookShowLogInfoLayer : public QzLayer, public Screen {
public:
    // The page adds it to itself, and hears when it closes.
    bool init(LookBookPageBase* page, LookBookLogInfo* post);
    LookBookLogInfo* post() const { return post_; }
    // From the right.
    void playEnterAnim(std::function<void()> done);
    // Another post in its place, with its messages.
    void reload(LookBookLogInfo* post);

    void onLeave() override;

    // --- the owner's panel (LookBookShowLogInfoLayerOwner.cpp) ---

    // Somebody has liked a post or given it a present, perhaps this one.
    void refreshView(const LookBookLogAttribute& attribute);
    void updateComCountView(int count);

    // --- messages (LookBookShowLogInfoLayerMessages.cpp) ---

    void showMessageLayer(bool animated);
    void hideMessageLayer(bool animated);
    // From a reply with a page of them: in place of those that are listed, or below them.
    void resetMessageLayerByJson(const Json& reply, bool reload);

private:
    enum class Look { Panels, PictureOnly, Clothes };

    QzLayerJson* screenLayout() const override { return layout_; }
    void adaptOnResolution();
    void showPost();
    void showClothes();
    void setLook(Look look);
    void onPictureTap();
    void close();

    void initDiaryTextLayer();
    void showOwner();
    void showCoOwner();
    void showCounts();
    void visitPlayer(int playerId);

    void initMessageLayer();
    void slideMessageLayer(bool opens, bool animated);
    void onGetMsgInfoReq(int index, bool reload);
    void bindMessage(LookBookMessageItem* row);
    // 0 for nobody.
    void setReplyPlayerMsgInfo(int playerId, const std::string& name);
    void onSendMessageButtonEvent();
    void showSentMessage(LookBookMessageStruct message, const Json& reply);
    void deleteMessage(const std::string& messageId);

    LookBookPageBase* page_ = nullptr; // its parent
    Ref<LookBookLogInfo> post_;
    Look look_ = Look::Panels;
    int commentCount_ = 0;

    bool areMessagesOpen_ = false, hasMessages_ = false;
    int replyPlayerId_ = 0;
    std::string replyPlayerName_;

    QzLayerJson* layout_ = nullptr; // child; the others are in it
    LookPiecesList* clothes_ = nullptr;
    CusTableScroll* messages_ = nullptr;
    gxlib::GXEditBox* messageBox_ = nullptr;
};
