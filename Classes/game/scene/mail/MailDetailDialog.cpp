/*
 * Shows one letter in a dialog: its title, its text with the sender below, and, if it has
 * attachments, a row of rewards and a claim button. init picks the layout's nodes by hasAttachment
 * and builds the parts once. The button just sends the request through MailManager; the dialog
 * closes when EVENT_MAIL_RECEIVED_REFRESH arrives. openMailDetailDialog creates and shows it and
 * hands it back, so that a caller can follow its closing.
 */
#include "Classes/game/scene/mail/MailDetailDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/NaiveRichText.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/mail/MailTexts.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "framework/lists/QzScrollLayer.h"
#include "mail/MailManager.h"

namespace {

constexpr int ClaimButton = 40016, RewardsInView = 4;
constexpr float SenderHeight = 55, BetweenRewards = 24;

class MailDetailDialog : public TipDialog {
public:
    bool init(PBase* scene, MailBase* mail)
    {
        if (!TipDialog::init("game/json/UI/System/mail/mail_detail.json", scene)) return false;
        // Has to be set before showText and createRewardItemScroll, which read the letter from
        // here.
        mail_ = mail;
        showLayoutTexts();
        write("title_text_label", MailTexts::title(*mail));
        showText(need<QzLayer>(mail->hasAttachment ? "attachment_text_scroll" : "text_type_scroll"));
        need<QzLayer>("attachment_type_layer")->setVisible(mail->hasAttachment);
        if (mail->hasAttachment) {
            createRewardItemScroll();
            claimButton_ = putButton(ClaimButton, [this] { MailManager::getInstance()->reqgetMailReward(*mail_); });
        }
        setDialogTouchRect("mail_detail_bg");
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_MAIL_RECEIVED_REFRESH", [this](Event&) {
            // A letter without attachments has no button, yet closes on the event as well. Hiding
            // the button first keeps it from being tapped again while the dialog closes.
            if (claimButton_) claimButton_->setVisible(false);
            closeDialog();
        });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // The text is laid out at the width of the place first, for its height decides how tall its
    // list item is and whether the list scrolls.
    void showText(QzLayer* place)
    {
        const Size room = place->contentSize();
        const UILabelConfig style = UILabelHelper::getLabelFontId(place);
        const MailTexts::Body body = MailTexts::body(*mail_);
        NaiveRichText* text =
            RichTextHelper::createNaiveRichTextWithConfig(body.markup, style, static_cast<int>(room.width), true);
        text->useAnchor(0, 0);
        const float textHeight = text->contentSize().height;

        auto* signature = engine::create<QzLayer>();
        signature->useAnchor(0, 0);
        Label* sender = UILabelHelper::createLabelWithConfig(body.sender, style);
        sender->setAnchor(1, 0.5f);
        sender->setPosition(room.width - 8, 20);
        signature->addChild(sender);

        auto* list = engine::create<QzVScrollLayer>();
        list->initWithItems({QzScrollItem::create(text, room.width, textHeight),
                             QzScrollItem::create(signature, room.width, SenderHeight)},
                            {{}, room}, {.clickable = false});
        // In a place 400 high, a text of 300 with the 55 of the signature makes 355 and stays put;
        // one of 360 makes 415 and scrolls.
        if (textHeight + SenderHeight < room.height) list->pauseScroll();
        place->addChild(list);
    }

    void createRewardItemScroll()
    {
        ObjectList<QzScrollItem> rewards;
        for (const auto& [itemId, count] : mail_->attachments) {
            QzLayer* reward = createRewardItem(itemId, count);
            rewards.emplace_back(
                QzScrollItem::create(reward, reward->contentSize().width, reward->contentSize().height));
        }
        auto* place = need<QzLayer>("item_scroll_rect");
        auto* list = engine::create<QzHScrollLayer>();
        list->initWithItems(std::move(rewards), {{}, place->contentSize()},
                            {.clickable = false, .itemSpacing = BetweenRewards});
        place->addChild(list);

        // The arrow shows while there are more than four rewards and the list can still move left
        // by more than 1. With a least position of -120 it is seen at 0 and gone at -119.5. The
        // open parameter list lets one function serve both callbacks and the plain call below.
        const auto showArrow = [list, arrow = need<QzSprite>("anrrow_spr")](auto&&...) {
            arrow->setVisible(list->getItemCount() > RewardsInView && list->getMinPosition() + 1 < list->x());
        };
        list->setOnMoving(showArrow);
        list->setOnScrollStoped(showArrow);
        // No movement has happened yet, so the first state is set by hand.
        showArrow();
    }

    QzLayer* createRewardItem(int itemId, int count)
    {
        // The layout's item_layer is a pattern: each reward is a copy of it, so the original stays
        // for the next one.
        auto* reward = dynamic_cast<QzLayer*>(need<QzLayer>("item_layer")->clone(false, false)->nodeInstance());
        reward->setVisible(true);
        reward->useAnchor(0, 0);
        reward->setY(0);
        if (auto* icon = dynamic_cast<QzSprite*>(reward->findByName("item_icon"))) PBase::initItemIcon(icon, itemId);
        // A single item goes without a number; 3 of them get "x3".
        if (Node* plate = reward->findByName("item_count_bg")) plate->setVisible(count > 1);
        if (count > 1) LayoutPart(reward).write("item_count_label", "x" + std::to_string(count));
        return reward;
    }

    Ref<MailBase> mail_;                // the mailbox drops it when it is claimed
    TextButton* claimButton_ = nullptr; // in the layout
};

} // namespace

TipDialog* openMailDetailDialog(PBase* scene, MailBase* mail)
{
    auto* dialog = engine::create<MailDetailDialog>(scene, mail);
    if (dialog) dialog->show(scene);
    return dialog;
}
