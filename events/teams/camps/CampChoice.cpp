// Joining a camp: one choice, as a page of its own and as a popup over the list of events.
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/camps/CampDialogs.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Ids for createCommonTipsDialog: two questions asked before joining, and the message after it.
enum Popup { JoinThisOne = 1147, JoinAnyOne = 1148, HasJoined = 1149 };

int ownCamp() { return ActivityModel::getInstance()->selectedCamp; }

// Puts the camp's name into a popup that has been created but not yet shown. Any camp but Dark
// gets the second name, NoCamp included.
void showAbout(PopupDialog* popup, int camp, PBase* scene)
{
    popup->fillIn({{"<camp_name>", TextHelper::translateEntryById(camp == ActivityModel::Dark ? "2722" : "2723")}});
    popup->show(scene);
}

// Asks before anything is sent. NoCamp stands for "any camp" here and goes to the model like a
// real one, so the camp she ends up in is known only once selectedCamp has changed.
void confirm(int event, int camp, PBase* scene)
{
    const auto join = [event, camp](TipDialog* popup) {
        popup->closeAndPlayCloseEffect();
        ActivityModel::getInstance()->sendChooseCamp(event, camp);
    };
    const int question = camp == ActivityModel::NoCamp ? JoinAnyOne : JoinThisOne;
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(question, scene, {}, join))
        showAbout(popup, camp, scene);
}

// In a layout with event/camp_choice.part.
void offerCamps(Screen& screen, const ActivityTemplate& event, PBase* scene)
{
    const auto rewards = ActivityHelper::getActivityTemplateRewardItems(event);
    const ItemCount bonus = rewards.empty() ? ItemCount() : rewards.front().reward;
    screen.write("quantity_label", "+" + std::to_string(bonus.count));
    PBase::initItemIcon(screen.need<QzSprite>("bonus_icon"), bonus.itemId);

    const auto offer = [&](const char* button, int camp) {
        // Runs on a later tap, so the id and the camp are copied, while the screen is held by
        // reference and has to outlive its own button. The marks change before the question is
        // asked and stay so if she declines; for NoCamp both are hidden.
        const auto choose = [&screen, id = event.id(), camp, scene] {
            screen.need<Node>("camp_choice01_icon")->setVisible(camp == ActivityModel::Dark);
            screen.need<Node>("camp_choice02_icon")->setVisible(camp == ActivityModel::Bright);
            confirm(id, camp, scene);
        };
        screen.onTap(button, choose)->noClickMoveEffect();
    };
    offer("camp_title_text01_icon", ActivityModel::Dark);
    offer("camp_title_text02_icon", ActivityModel::Bright);
    offer("random_bg", ActivityModel::NoCamp);
}

// Names the camp joined, so selectedCamp must already be the new one. The continuation runs when
// the popup closes, or at once if there is no popup; either way the caller's next step isn't lost.
void welcome(PBase* scene, std::function<void()> then)
{
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(HasJoined, scene);
    if (!popup) return then();
    popup->need<Node>("title_close")->setVisible(false);
    showAbout(popup, ownCamp(), scene);
    popup->setOnDialogCloseByTipModalDialog([then = std::move(then)](ZvModalDialog*) { then(); }, false);
}

class CampChooseView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_42_camp_choose.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // On a visible page the choice stays behind the welcome and gives way to the camp's
        // picture when the popup closes. A hidden page changes at once and shows no popup.
        listen("EVENT_CHOOSE_CAMP", [this](Event&) {
            if (isVisible())
                welcome(ownerScene, whileShown([this] { refreshInfoLayer(); }));
            else
                refreshInfoLayer();
        });
    }

private:
    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        offerCamps(*this, *activityTemplate, ownerScene);
        // A member may open this page too, so the state is applied right after building and not
        // only after the news.
        refreshInfoLayer();
    }

    // Three states: without a camp the choice is shown and both camp pictures are hidden; with
    // one, the choice is hidden and one picture shows.
    void refreshInfoLayer()
    {
        const bool hasChosen = ownCamp() != ActivityModel::NoCamp;
        for (const char* name : {"model_bg", "random_layer", "camp_title_layer"})
            need<Node>(name)->setVisible(!hasChosen);
        // The first picture is Bright's here, although the first icon in offerCamps is Dark's.
        // Keep the two orders apart when changing names.
        need<Node>("first_camp_bg")->setVisible(ownCamp() == ActivityModel::Bright);
        need<Node>("second_camp_bg")->setVisible(hasChosen && ownCamp() != ActivityModel::Bright);
    }
};

// The same choice over any scene. It has nothing to redraw after joining, so the end of the
// welcome simply closes it.
class ChoiceDialog : public PanelDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/event/event_42_camp_choose_popup.json", "camp_choose_bg", scene))
            return false;
        offerCamps(*this, event, scene);
        onTap("close_icon", [this] { closeDialog(); })->noClickMoveEffect();
        return true;
    }

    void onEnter() override
    {
        PanelDialog::onEnter();
        listen("EVENT_CHOOSE_CAMP", [this](Event&) { welcome(ownerScene, whileShown([this] { closeDialog(); })); });
    }
};

} // namespace

ActivityViewBase* createCampChooseView(const PageRequest& request) { return create<CampChooseView>(request); }

void CampChoosePopView::showView(const ActivityTemplate& event, PBase* scene)
{
    openDialog<ChoiceDialog>(scene, event);
}

bool CampChoosePopView::offer(PBase* scene)
{
    const std::vector<int> choices = ActivityHelper::getOpenActivitysByType(ActivityType::CampChoice);
    // False for a member as well as when no choice is open, and callers take it as leave to go on.
    // With several choices open the first one is offered.
    if (ownCamp() != ActivityModel::NoCamp || choices.empty()) return false;
    showView(ActivityTemplate::get(choices.front()), scene);
    return true;
}
