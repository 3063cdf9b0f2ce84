/*
 * Opens and closes what lies over a page: the post full screen, the likes, and the dialogs for
 * group photos. Most paths ask the server first and build the view in the reply's callback.
 * openPopup_ notes what was opened last, and the closing callbacks set it back, so each way of
 * opening or closing has to keep it right. While the full-screen post is shown, the page's own
 * layout is hidden.
 */
#include "Classes/game/lookbook/pages/LookBookPageBase.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/lookbook/LookBookVisit.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/detail/LookBookCommentDialog.h"
#include "Classes/game/lookbook/detail/LookBookShowLogInfoLayer.h"
#include "Classes/game/lookbook/detail/LookBookWithdrawDialog.h"
#include "Classes/game/lookbook/dialogs/LookBookGroupPhotoChangeDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

// The likes can be opened from the full-screen post and must lie above it.
constexpr int DetailOrder = 1999, LikesOrder = 2001;
constexpr int PostIsGone = 1;

Refusals ofOnePost()
{
    return {GameErrorCode::OnePost,
            {},
            {{PostIsGone, "700329"}, {10, texts::OneHasBlockedTheOther}, {11, texts::OneHasBlockedTheOther}}};
}

} // namespace

// --- a post full screen ---

void LookBookPageBase::showLogInfoLayer(LookBookLogInfo* post, bool animate)
{
    // The layer is made only when the reply is there, for its message total comes from it. The Ref
    // keeps the post alive until then.
    const auto open = [this, post = Ref(post), animate](const Json& reply) {
        if (auto* layer = addLogInfoLayer(post, animate))
            layer->updateComCountView(bounded::amount(reply.getInt64("total")));
    };
    const LookBookLogKey& key = post->attribute.key;
    NetworkDataHelper::lbGetMessageInfoReq(0, key.logId, key.logTime, awaitReply(this, refusalsOfPost(), open));
}

void LookBookPageBase::showLogInfoLayer(const std::string& logId, int logTime, bool withMessages)
{
    if (logId.empty()) return;
    const auto open = [this, withMessages](const Json& reply) {
        // A reply that yields no post opens nothing. `withMessages` also decides about the
        // animation: with messages the layer plays its entrance, without them it is there at once.
        LookBookLogInfo* post = LookBookLogInfo::createWithJson(reply.get("uinfo").firstChild());
        auto* layer = post ? addLogInfoLayer(post, withMessages) : nullptr;
        if (!layer) return;
        layer->resetMessageLayerByJson(reply, true);
        if (withMessages) layer->showMessageLayer(false);
    };
    NetworkDataHelper::lbGetMessageInfoReq(0, logId, logTime, awaitReply(this, refusalsOfPost(), open));
}

LookBookShowLogInfoLayer* LookBookPageBase::addLogInfoLayer(LookBookLogInfo* post, bool animate)
{
    // The new layer is made before the old one goes, so a failure leaves the open post as it was.
    auto* layer = engine::create<LookBookShowLogInfoLayer>(this, post);
    if (!layer) return nullptr;
    // This has to come before the new layer is stored: it removes whatever logInfoLayer_ points to
    // and clears openPopup_ along with it.
    removeLogInfoLayer();
    logInfoLayer_ = layer;
    // A dialog that was opened again before it stays above it.
    if (openPopup_.kind == Nothing) openPopup_ = {PostDetail};
    addChild(layer, DetailOrder);
    if (!animate) return onLogInfoLayerShow(), layer;

    // The layout takes no touches while the layer comes in. Its enabled states are saved before
    // they are switched off and restored before it is hidden; the captured Ref keeps it alive for
    // the callback.
    const Ref<QzLayer> view = m_sceneJson;
    view->saveCurrentEnabled(true);
    view->setEnabled(false, true);
    layer->playEnterAnim([this, view] {
        view->restoreSavedEnabled(true);
        onLogInfoLayerShow();
    });
    return layer;
}

// A dialog may have been opened over a post. If that post is still there, it becomes the noted
// overlay again.
void LookBookPageBase::onDialogClosed() { openPopup_ = {logInfoLayer_ ? PostDetail : Nothing}; }

void LookBookPageBase::onLogInfoLayerClosed()
{
    logInfoLayer_ = nullptr;
    openPopup_ = {};
    onLogInfoLayerHide();
}

void LookBookPageBase::removeLogInfoLayer()
{
    // Without an open post nothing is reset, so the note of a dialog in openPopup_ survives.
    if (!logInfoLayer_) return;
    logInfoLayer_->removeFromParent();
    onLogInfoLayerClosed();
}

void LookBookPageBase::onLogInfoLayerShow()
{
    if (m_sceneJson) m_sceneJson->setVisible(false);
}

void LookBookPageBase::onLogInfoLayerHide()
{
    if (m_sceneJson) m_sceneJson->setVisible(true);
}

void LookBookPageBase::openFirstPost(const Json& reply)
{
    // An open layer takes the new post in place. Otherwise showLogInfoLayer() sends a second
    // request, for the messages, before anything appears.
    LookBookLogInfo* post = LookBookLogInfo::createWithJson(reply.get("lblog").firstChild());
    if (!post) return;
    if (logInfoLayer_)
        logInfoLayer_->reload(post);
    else
        showLogInfoLayer(post, true);
}

void LookBookPageBase::showLogInfoDialog(const LookBookLogKey& key)
{
    NetworkDataHelper::lbGetLogInfoByLogId(
        key.logId, key.logTime, awaitReply(this, ofOnePost(), [this](const Json& reply) { openFirstPost(reply); }));
}

void LookBookPageBase::onGroupPhotoNameClick(const LookBookLogInfo* post)
{
    static constexpr int DiaryTab = 2;
    // Copied now, because the callbacks run later and the bare pointer may no longer be valid by
    // then.
    const int ownerId = post->groupPhotoId;
    // This page's entry is popped before the new one is pushed, so the partner's page replaces it
    // and doesn't pile up on it. The command's one number is a tab on the player's own page, but a
    // player id on that of another.
    const auto showHerPage = [this, ownerId] {
        const bool isOwn = ownerId == GameManager::getInstance()->playerData.userCode;
        leave();
        SceneManager* scenes = SceneManager::getInstance();
        scenes->popSceneEntry();
        scenes->pushScene(isOwn ? GameNumber::LookBookHomePage : GameNumber::LookBookOther,
                          LookBookHomePageCommand::create(isOwn ? DiaryTab : ownerId));
        BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "2", "", ""});
        scenes->showTopEntryScene(true);
    };
    Refusals refusals = ofOnePost();
    // Code 1 means that the post is gone and leads to the partner's page instead. The handler
    // returns true for that code alone.
    refusals.onFailed = [=, this](int code) {
        if (code == PostIsGone) LookBookVisit::whenWelcome(this, ownerId, showHerPage);
        return code == PostIsGone;
    };
    playButtonEffect();
    NetworkDataHelper::lbGetLogInfoByLogId(
        post->originKey.logId, post->originKey.logTime,
        awaitReply(this, refusals, [this](const Json& reply) { openFirstPost(reply); }));
}

// --- likes and presents ---

void LookBookPageBase::onGetLogCommentInfoReq(const std::string& logId, int eventId)
{
    if (logId.empty()) return;
    const auto open = [this, eventId](const Json& reply) {
        showLookBookCommentDialog(reply.get("lblogcinfo"), eventId);
    };
    NetworkDataHelper::lbGetLogCommentReq(logId, awaitReply(this, ofOnePost(), open));
}

// The dialog is made once and then only hidden.
void LookBookPageBase::showLookBookCommentDialog(const Json& info, int eventId)
{
    // A dialog that already exists still has its close callback and is merely shown again. Both
    // ways go on to reload(), which gives it the likes of the post asked for now.
    if (commentDialog_) {
        commentDialog_->showByTipModalDialog();
    } else {
        commentDialog_ = engine::create<LookBookCommentDialog>(this);
        if (!commentDialog_) return;
        commentDialog_->show(this, LikesOrder, false, 96);
        commentDialog_->setClickOutsideCloseByTipModalDialog(true);
        commentDialog_->setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) { onDialogClosed(); });
    }
    // The key is taken from the reply, as the request was given only the id and not the time.
    openPopup_ = {Likes, {info.getText("id"), info.getInt("tm")}};
    commentDialog_->reload(info, eventId);
}

// --- group photos ---

void LookBookPageBase::onGroupPhotoButtonClick(const LookBookLogInfo* post)
{
    showGroupPhotoDialog(post->toString(), post->attribute.ownerId, post->attribute.key);
}

void LookBookPageBase::showGroupPhotoDialog(const std::string& otherView, int otherUserId,
                                            const LookBookLogKey& otherKey)
{
    // Without a free slot the limit dialog appears, and openPopup_ stays as it is.
    if (!hasFreeLookSlot()) return showLookBookSlotLimitDialog(this);
    TipDialog* dialog = showGroupPhotoStartDialog(this, otherView, otherUserId, otherKey);
    if (!dialog) return;
    // All three arguments are kept, since opening this choice again takes the same ones.
    openPopup_ = {GroupPhotoChoice, {}, otherView, otherUserId, otherKey};
    dialog->setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) { onDialogClosed(); });
}

void LookBookPageBase::showWithdrawDialog(LookBookLogInfo* post)
{
    if (!post) return;
    // The player may take long to choose, so the callback holds the post. The dialog itself is
    // kept in withdrawDialog_, which lets the reply close it.
    withdrawDialog_ = createLookBookWithdrawDialog(
        this, [this, post = Ref(post)](const std::vector<int>& reasons) { onModifyGroupLogReq(*post, reasons); });
    if (withdrawDialog_) withdrawDialog_->show(this);
}

void LookBookPageBase::onModifyGroupLogReq(const LookBookLogInfo& post, const std::vector<int>& reasons)
{
    const std::string logId = post.attribute.key.logId;
    // Nothing is sent without a reason. Reasons 1 and 3 go out as "1,3".
    if (logId.empty() || reasons.empty()) return;
    std::string joined;
    for (const int reason : reasons) joined += (joined.empty() ? "" : ",") + std::to_string(reason);

    // Dialog and open post go first, as both show the group photo that has just been dissolved;
    // then the page can load its list again.
    const auto done = [this, logId](const Json&) {
        if (withdrawDialog_) withdrawDialog_->closeDialog();
        removeLogInfoLayer();
        refreshViewByWithdrawEvent(logId);
        tell("700154");
    };
    NetworkDataHelper::lbModifyGroupLog(logId, post.toStringRemovedGroupInfo(), joined, 1,
                                        awaitReply(this, ofOnePost(), done));
}
