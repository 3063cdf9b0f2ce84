/*
 * Lets the player draft an event and sponsor it. The draft lives in the two text fields and in
 * style_, tag_ and tier_: init() fills them from the form it is given, taps and the selection
 * event change them, and noteInput() writes them back into a form. confirm() checks title, tier
 * and price, then opens the confirmation dialog. The outcome comes back as an event of its own,
 * which onSponsored() turns into a question or into a popup with two ways off the page.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventDialogs.h"
#include "Classes/game/lookbook/events/LBEventPage.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/lookbook/events/LBEventScene.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/TextRules.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace {

using namespace lookbook_events;

// Tiers count from 1, like the slot names and the rows asked of the table; 0 stands for no tier
// chosen.
constexpr int Tiers = 8, ShortageOrder = 2700;

std::string slotOf(int tier) { return "item_0" + std::to_string(tier) + "_layer"; }

// One with other letters than those of ASCII is taken as it is.
std::string trimmed(const std::string& title)
{
    // The bytes are taken as unsigned: where plain char is signed, none could reach 0x80 and the
    // test would find nothing.
    if (std::ranges::any_of(title, [](unsigned char byte) { return byte >= 0x80; })) return title;
    return std::string(text_rules::withoutBlanksAround(title));
}

class LBEventSponsorView : public LBEventPage {
public:
    bool init(LBEventScene* scene, const LBEventDraft& form)
    {
        if (!LBEventPage::init(scene, "lb_event_sponsor",
                               {.top = {"sponsor_title_label", "sponsor_help_btn"},
                                .bottom = {"button_10048"},
                                .right = {"sponsor_help_btn"},
                                .centred = {"event_bg"}},
                               true))
            return false;
        style_ = form.style;
        tag_ = form.tag;
        titleBox_ = putField("set_name", {.longest = LongestTitle, .hintId = "700184"}, form.title);
        descriptionBox_ =
            putField("set_description", {.longest = LongestDescription, .hintId = "700186"}, form.description);
        keepWeekly("sponsor_number_now_label", &LBEventModel::createCount, EventsAWeek);

        onGuardedTap("sponsor_help_btn", [this] { showHelp("700177"); });
        onGuardedTap("set_style_layer", [this] { showLBEventStyleTagView(scene_, LBEventTab::Styles, style_, tag_); });
        onGuardedTap("set_tag_layer", [this] { showLBEventStyleTagView(scene_, LBEventTab::Tags, style_, tag_); });
        onGuardedTap("reward_check_btn", [this] {
            if (tier_)
                showLBEventRankAwardView(scene_, tier_);
            else
                scene_->tell("700182");
        });
        putButton(10048, lbevent::guarded([this] { confirm(); }));

        initAwardView();
        // A rewardsId of 0 is fine here: it takes the check mark off each slot.
        selectTier(form.rewardsId);
        refreshStyleAndTag();
        return true;
    }

    void onShown() override
    {
        // The choice comes as style and tag with a semicolon between them: "3;12" gives style "3"
        // and tag "12". Without a semicolon the whole text is the style and the tag becomes empty;
        // an event without a value clears both.
        listen("EVENT_LBEVENT_SELECTSTYLEANDTAG", [this](Event& event) {
            const std::string choice = event.valueOr<std::string>({});
            const std::size_t between = choice.find(';');
            style_ = choice.substr(0, between);
            tag_ = between == choice.npos ? "" : choice.substr(between + 1);
            refreshStyleAndTag();
        });
        listen("EVENT_LBEVENT_SPONSOREVENT", [this](Event& event) { onSponsored(event.valueOr(0)); });
    }

    void noteInput(LBEventFields& form) const override
    {
        // Trimmed here as in confirm(), so the noted title is the one that would be sponsored.
        form.title = trimmed(titleBox_->getText());
        form.description = descriptionBox_->getText();
        form.style = style_;
        form.tag = tag_;
        form.rewardsId = tier_;
    }

private:
    gxlib::GXEditBox* putField(const std::string& name, const InputField& field, const std::string& text)
    {
        gxlib::GXEditBox* box = field.putOn(need<QzLayer>(name + "_label"));
        box->setText(text);
        onGuardedTap(name + "_pen_icon", [box] { box->openKeyboard(); });
        return box;
    }

    void initAwardView()
    {
        for (int tier = 1; tier <= Tiers; ++tier) {
            const SponsorTemplate* row = SponsorTemplate::find(tier);
            const LayoutPart slot(need<Node>(slotOf(tier)));
            // A tier without a row in the table has its slot hidden and gets no tap handler, so it
            // can't be chosen by hand.
            slot.root()->setVisible(row);
            if (!row) continue;
            lbevent::showTier(slot, tier);
            slot.write("fame_integral_label", std::to_string(row->fenshu));
            // A tap on the chosen tier takes the choice back: with tier_ at 3, slot 3 gives 0 and
            // slot 5 gives 5.
            onTap(slotOf(tier), [this, tier] {
                playButtonEffect();
                selectTier(tier == tier_ ? 0 : tier);
            })->noClickMoveEffect();
        }
    }

    // Goes over all slots rather than just the old and the new one, so at most one check mark is
    // left whatever was shown before.
    void selectTier(int chosen)
    {
        tier_ = chosen;
        for (int tier = 1; tier <= Tiers; ++tier)
            LayoutPart(need<Node>(slotOf(tier))).show("item_check", tier == chosen);
    }

    void refreshStyleAndTag()
    {
        lbevent::showStyleAndTag(
            LayoutPart(screenLayout()), style_, tag_,
            {"set_style_tags", "set_tag_tags", "tag_bg", "set_style_no_label", "set_tag_no_label", -1});
        // The guide texts stand in for a choice not made yet, so each goes as soon as its value
        // isn't empty.
        writeOwnText("set_style_guide_label")->setVisible(style_.empty());
        writeOwnText("set_tag_guide_label")->setVisible(tag_.empty());
    }

    // Stops at the first thing that is wrong: a title of blanks, then a tier without a row, then a
    // price she can't pay. The draft is read from the fields once, at the tap, and that same copy
    // is checked and handed to the dialog.
    void confirm()
    {
        const LBEventDraft draft{trimmed(titleBox_->getText()), descriptionBox_->getText(), style_, tag_, tier_};
        if (TextHelper::isAllSpaceString(draft.title)) return scene_->tell("700229");
        const SponsorTemplate* tier = SponsorTemplate::find(tier_);
        if (!tier) return scene_->tell("700182");
        if (affordOrShowShortage(scene_, tier->TokenType1, tier->TokenNum1, ShortageOrder))
            confirmation_ = showLBEventSponsorConfirmView(scene_, draft);
    }

    void onSponsored(int code)
    {
        // The dialog goes for refusals as well as for success. After one of the two refusals the
        // page stays with its input in place, so she can try again later.
        if (confirmation_) confirmation_->closeDialog();
        if (code == TooManySponsored || code == TooManyRunning)
            return void(showQuestion(scene_, code == TooManySponsored ? 1033 : 1032, {}));

        // Both ways out hold the scene and not this, so they need nothing of a page that they
        // themselves send away.
        const auto goBack = [scene = scene_](TipDialog* popup) {
            popup->closeAndPlayCloseEffect();
            scene->backView();
        };
        const auto showHerEvents = [scene = scene_](TipDialog* popup) {
            popup->closeAndPlayCloseEffect();
            // Taken off the way back before the model is asked, so that stepping back from the
            // page that shows her events doesn't lead to this form again.
            scene->popView();
            model().sendGetSponsorEvent();
        };
        if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(1133, scene_, goBack, showHerEvents))
            popup->show(scene_);
    }

    gxlib::GXEditBox *titleBox_ = nullptr, *descriptionBox_ = nullptr; // in the layout
    std::string style_, tag_;
    int tier_ = 0;
    // Doesn't keep the dialog alive. It may have been closed before the answer comes, hence the
    // test in onSponsored().
    Weak<TipDialog> confirmation_;
};

} // namespace

LBEventPage* createLBEventSponsorView(LBEventScene* scene, const LBEventDraft& form)
{
    return create<LBEventSponsorView>(scene, form);
}
