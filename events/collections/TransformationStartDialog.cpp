/*
 * Shows the current theme with its suggestions and the player's best score, and lets her start an
 * attempt if the dialog was opened for that. init remembers the theme's id, and refreshView
 * compares it with the model's at each event: the same id only refreshes the attempts, another one
 * replaces the dialog. start checks the event and the attempts before it enters the dressing room.
 * The attempts are handled by MakeoverAttempts, which gets the names of this layout's nodes.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/MakeoverRules.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "events/TransformationActivityModel.h"
#include "events/collections/MakeoverDialogs.h"
#include "events/pieces/EventTips.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

const TransformationActivityModel& model() { return *TransformationActivityModel::getInstance(); }

const MakeoverAttempts attempts{"activity_dailynumber_label", "activity_add_btn", "activity_dailytime_label"};

// One kind of suggestion, and the nodes that show it.
struct Suggestions {
    // Views into the theme's row, which has to outlive this value.
    std::vector<std::string_view> names;
    const char *title, *pattern, *label;
    // An empty icon marks a kind that has text only.
    const char *icon = "", *iconFolder = "", *iconEnding = "";
    // If false, the name itself is the text, without a look into the translations.
    bool isTranslated = true;
};

// The kinds are in the order in which showSuggestions goes through them, which decides whose title
// is shown.
std::vector<Suggestions> suggestionsOf(const ChangeTemplate& theme)
{
    return {{{theme.style1, theme.style2, theme.style3}, "2539", "activity_tag_icon", "tag_label"},
            {{theme.color1, theme.color2, theme.color3},
             "2607",
             "color_suggestion_layer",
             "color_label",
             "color_icon",
             "game/ui/common/icon/color_icon/",
             "_icon.png",
             false},
            {{theme.Material1, theme.Material2},
             "2608",
             "material_suggestion_layer",
             "material_label",
             "material_icon",
             "game/ui/common/icon/material_icon/",
             ".png"}};
}

// Takes the name by value, as it is changed to lower case for the file's name after the label has
// been written. An untranslated "Red" is thus shown as "Red", while its picture is
// "game/ui/common/icon/color_icon/red_icon.png".
void showSuggestion(const LayoutPart& entry, const Suggestions& kind, std::string name)
{
    const std::string translated = kind.isTranslated ? TextHelper::translateEntryByParamName(name) : "";
    // A missing translation falls back to the name, so the label is not blank.
    entry.write(kind.label, translated.empty() ? name : translated);
    // Through unsigned char, because tolower is undefined for negative values, which a plain char
    // can have.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (*kind.icon) entry.showPicture(kind.icon, kind.iconFolder + name + kind.iconEnding);
}

class StartDialog : public TipDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene, bool withStart)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_24_change_popup02.json", scene)) return false;
        event_ = &event;
        // Kept to notice a change of theme later. The dialog's name carries the same id.
        themeId_ = model().curThemes;
        withStart_ = withStart;
        setName("theme_" + std::to_string(themeId_));
        writeOwnText("title_text_label");
        // There may be no row for the id. The dialog then opens without the theme and without the
        // start section, even if that was asked for.
        const ChangeTemplate* theme = ChangeTemplate::find(themeId_);
        need<Node>("theme_layer")->setVisible(theme);
        if (theme) showTheme(*theme);
        initStartSection();
        if (!withStart || !theme) hideStartLayer();
        // Comes last because hideStartLayer may have shrunk the same panel.
        setDialogTouchRect("challenge_bg");
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_TRANSFORMATION_REFRESHVIEW", [this](Event&) { refreshView(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // The theme changes with the day, and this one would no longer be the one that is judged.
    void refreshView()
    {
        if (model().curThemes == themeId_) return attempts.refresh(*this, *event_);
        // Updated before the dialog closes, so a further event meanwhile finds equal ids and
        // doesn't open a second replacement.
        themeId_ = model().curThemes;
        if (withStart_) TransformationStartDialog::showView(*event_, ownerScene, true); // the room does it itself
        closeDialog();
    }

    void showTheme(const ChangeTemplate& theme)
    {
        need<QzSprite>("activity_squirrel_icon")->loadSpriteTexture(theme.Headicon);
        putRichText(need<QzLayer>("activity_tips_label"), theme.Tips, RichTextAlign::Left);
        putScrollingText(need<QzLayer>("activity_text_label"), theme.Description, nullptr);

        writeOwnText("activity_score_label");
        // A best score of 0 means there is none yet, and a text stands in for the number.
        if (model().bestScore > 0)
            write("activity_number_label", std::to_string(model().bestScore));
        else
            writeOwnText("activity_code_label");

        // The scoring row shares its id with the theme.
        const LevelScoreTemplate& scoring = LevelScoreTemplate::get(theme.id());
        writeOwnText("activity_styles_label");
        ItemMarks::showStyle(need<QzSprite>("activity_casual_icon"), scoring.mainpara1);
        ItemMarks::showStyle(need<QzSprite>("activity_cool_icon"), scoring.mainpara2);
        if (scoring.mainpara1.empty()) writeOwnText("activity_none_label");
        showSuggestions(theme);
    }

    // Each kind has a row, which fills from the right.
    void showSuggestions(const ChangeTemplate& theme)
    {
        // Ends up with the title of the last kind that has names, and stays empty if no kind has
        // any.
        std::string title;
        for (const Suggestions& kind : suggestionsOf(theme)) {
            auto* pattern = need<QzLayer>(kind.pattern);
            // The first name decides for the whole kind: if it is empty, the others are not looked
            // at.
            if (kind.names.front().empty()) continue;
            title = TextHelper::translateEntryById(kind.title);
            Vec2 place = pattern->position();
            for (const std::string_view name : kind.names) {
                // A gap in the names leaves none in the row, since the place moves on only after
                // an entry.
                if (name.empty()) continue;
                const LayoutPart entry = LayoutPart::copy(pattern, pattern->parent());
                entry.root()->setPosition(place);
                showSuggestion(entry, kind, std::string(name));
                // With the pattern at x 300 and 80 wide, the entries stand at 300, 220 and 140.
                place.x -= pattern->contentSize().width;
            }
        }
        write("activity_tagtitle_label", title);
        if (title.empty()) writeOwnText("activity_third_none_label");
    }

    void initStartSection()
    {
        onTap("activity_start_bg", [this] { start(); })->noClickMoveEffect();
        writeOwnText("activity_start_label");
        write("activity_consumption_label", "x" + std::to_string(makeover_rules::StaminaCost));
        PBase::initItemIcon(need<QzSprite>("activity_consumption_icon"), ItemId::Stamina);
        attempts.init(*this, *event_, ownerScene);
    }

    void hideStartLayer()
    {
        need<Node>("activity_start_layer")->setVisible(false);
        need<Node>("activity_daily_layer")->setVisible(false);
        // The panel loses the height that the hidden section took, measured from layer to layer:
        // with y at 400 and 120 it is 280.
        shrinkPanel("challenge_bg", {0, need<Node>("theme_layer")->y() - need<Node>("activity_start_layer")->y()});
    }

    void start()
    {
        if (!isStillOpen(ownerScene, *event_)) return;
        // Checked again at the tap, because the attempts can be used up while the dialog is open.
        if (model().times < 1) return ownerScene->tell("2592");
        SceneManager* scenes = SceneManager::getInstance();
        BrightmereHelper::trackSingleEvent("remouldStart", {event_->id(), 3});
        // Only after both checks, since a refused start has to leave the dialog usable.
        setEnabled(false, true);
        scenes->pushScene(GameNumber::Room, RoomCommand::create({.taskId = event_->id(),
                                                                 .clothesSet = ClothesSet::getDefaultSet(),
                                                                 .activityType = event_->ActivityType}));
        scenes->showTopEntryScene(false);
    }

    // Not owned. The event's row has to outlive the dialog, which reads it at taps and events.
    const ActivityTemplate* event_ = nullptr;
    int themeId_ = 0;
    bool withStart_ = false;
};

} // namespace

void TransformationStartDialog::showView(const ActivityTemplate& event, PBase* scene, bool withStart)
{
    if (auto* dialog = engine::create<StartDialog>(event, scene, withStart)) dialog->show(scene);
}
