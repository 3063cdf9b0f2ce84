/*
 * Builds the settings screen and handles what its three tabs have in common: switching, fitting to
 * the screen height, the opening animation and the help list. init fills all three tabs from one
 * layout and then opens the account tab, so a tab click only changes visibility and looks. onEnter
 * connects outside events to the handlers, and an enter command can afterwards choose another tab
 * or open the nickname dialog. tab_ holds the open tab and is what updateEnterCommand writes back.
 */
#include "Classes/game/scene/settings/GameSettings.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/scene/settings/GameHelpDialog.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Texts.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

namespace {

using Tab = GameSettings::Tab;
constexpr Tab Tabs[] = {Tab::Account, Tab::Options, Tab::Help};
constexpr const char* CardButtons[] = {"rename_button", "id_button", "skin_button"};

std::string nameOf(Tab tab) { return tab == Tab::Account ? "account" : tab == Tab::Options ? "options" : "help"; }

// Whatever its state before, the node ends up visible, so one that should stay hidden must not be
// passed in. Null is skipped, as a name may have no label behind it.
void fadeIn(Node* node, float delay, float duration)
{
    if (!node) return;
    node->setOpacity(0);
    node->setVisible(false);
    node->runAction(
        act::sequence({act::delay(delay), act::call([node] { node->setVisible(true); }), act::fadeIn(duration)}));
}

} // namespace

PBase* createGameSettings(SceneEnterCommand*) { return engine::create<GameSettings>(); }

bool GameSettings::init()
{
    if (!PBase::init()) return false;
    initSceneJson("game/json/UI/System/settings/settings.json");
    initTopDisplay();
    showLayoutTexts();
    for (const Tab tab : Tabs) onTap(nameOf(tab) + "_tab_layer", [this, tab] { onTabClick(tab); })->noClickMoveEffect();
    initAccountSettingLayer();
    initOptionsSettingLayer();
    initHelpLayer();
    adaptOnResolution();
    // Comes after the three layers are built, because it touches the nodes of every tab.
    onTabClick(Tab::Account);
    return true;
}

void GameSettings::onEnter()
{
    PBase::onEnter();
    listen("99FacebookAuthSuccess", [this](Event&) { onFacebookAuthSuccess(); });
    listen("99FacebookAuthFail", [this](Event&) {
        tell("1527");
        hideCoverLayer();
    });
    listen("99FacebookCancel", [this](Event&) { hideCoverLayer(); });
    listen("EVENT_ZIP_DOWNLOAD", [this](Event&) { onDownloadEvent(); });
    listen("EVENT_AVATAR_FRAME_REFRESH", [this](Event&) { initUserAvatar(); });
    listen("EVENT_LATE_ANSWER", [this](Event&) { showProfile(); });
    // The logout runs a tenth of a second later, not inside the dispatch of the event.
    listen("EVENT_LOGOUT_SUCCESS", [this](Event&) { runActionDelay(0.1f, [this] { logout(); }); });
    // A screen opened with a command skips the animation, which would otherwise run over the tab
    // or dialog the command asks for.
    if (!enterCommand()) playEnterAni();
}

void GameSettings::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<GameSettingsCommand>(enterCommand());
    if (!command) return;
    // init has already opened the account tab, so only 2 and 3 need a switch. Any other number is
    // dropped here; onTabClick would hide all three layers for it.
    if (const Tab tab{command->tab}; tab == Tab::Options || tab == Tab::Help) onTabClick(tab);
    if (command->opensNickname) showNicknameDialog();
}

void GameSettings::updateEnterCommand(int)
{
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(),
                                                       GameSettingsCommand::create(static_cast<int>(tab_), false));
}

void GameSettings::adaptOnResolution()
{
    // Half of the extra height goes to each end. With 200 to spare and a top margin of 30, the top
    // bar rises by 100, the title by 70, and the bottom bar sinks by 100.
    const float spare = roomBeyondDesign().height / 2;
    const auto raise = [this](const char* name, float by) {
        Node* node = need<Node>(name);
        // Counted from the saved position, not the present one, so that running this again doesn't
        // add the shift twice.
        node->setY(QzBase::convertToQzBase(node)->getSavedPosition().y + by);
        // The label is a node of its own, kept as the user object of its placeholder, and has to
        // be moved along with it.
        if (auto* label = dynamic_cast<Label*>(node->userObject())) label->setY(node->y());
    };
    raise("top_blackbg", spare);
    raise("title_text_bg", spare - m_marginTop);
    raise("title_text_label", spare - m_marginTop);
    raise("buttom_blackbg", -spare);
}

// Nodes and pictures are found by the tab's name, for example options_tab_choose, options_layer
// and options_choose.png. A new tab needs the same set, an entry in Tabs and a case in nameOf.
void GameSettings::initTab(Tab tab, bool selected)
{
    constexpr int OpenStyle = 805, ClosedStyle = 105;
    const std::string name = nameOf(tab);
    need<Node>(name + "_tab_choose")->setVisible(selected);
    if (auto* label = dynamic_cast<Label*>(need<Node>(name + "_tab_label")->userObject()))
        UILabelHelper::reloadLabelWithConfig(label, std::string(label->text()), selected ? OpenStyle : ClosedStyle);
    need<QzSprite>(name + "_tab_icon")
        ->loadSpriteTexture("game/ui/system/settings/" + name + (selected ? "_choose.png" : ".png"));
    need<Node>(name + "_layer")->setVisible(selected);
}

void GameSettings::onTabClick(Tab chosen)
{
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    tab_ = chosen;
    for (const Tab tab : Tabs) initTab(tab, tab == chosen);
}

void GameSettings::playEnterAni()
{
    auto* card = need<QzLayer>("user_info_layer");
    card->setClipArea(Rect({}, card->contentSize()));
    card->setClipEnabled(true);

    // Taken before the portrait is shifted, since moveTo needs the end point: a portrait 120 wide
    // at x 200 starts at 80 and returns to 200.
    const Vec2 portraitPlace = avatar_->position();
    avatar_->setX(avatar_->x() - avatar_->contentSize().width);
    avatar_->runAction(act::sequence({act::delay(0.01f), act::moveTo(0.01f, portraitPlace), act::fadeIn(1.5f)}));

    auto* accounts = need<QzLayer>("account_bind_layer");
    // The place must be saved before the layer is put on the card, or it would slide back to the
    // card's position.
    accounts->saveCurrentPosition();
    accounts->setPosition(card->position());
    accounts->restoreSavedPosition(0.1f);

    const auto labelOf = [this](const char* name) { return dynamic_cast<Node*>(need<Node>(name)->userObject()); };
    fadeIn(need<Node>("exp_layer"), 0.1f, 0.1f);
    fadeIn(need<Node>("tab_layer"), 0.2f, 0.2f);
    fadeIn(need<Node>("bind_email_layer"), 0.2f, 0.2f);
    fadeIn(need<Node>("bind_facebook_layer"), 0.4f, 0.2f);
    fadeIn(logoutButton_, 0.4f, 0.2f);
    fadeIn(labelOf("bind_reward_label"), 0.6f, 0.2f);
    fadeIn(labelOf("bind_txt_label"), 1, 0.1f);

    const auto enableButtons = [this](bool enabled) {
        for (const char* name : CardButtons) {
            need<QzSprite>(name)->setEnabled(enabled, true);
            need<QzSprite>(name)->setGrayEnabled(!enabled);
        }
    };
    enableButtons(false);
    // The card's buttons stay disabled and grey for the first half second.
    runActionDelay(0.5f, [enableButtons] { enableButtons(true); });
}

void GameSettings::initHelpLayer()
{
    const auto& topics = HelpTemplate::all();
    // One row is made per topic, so the iterator below stays in range as long as it advances once
    // per topic.
    const Cells rows = putCells(
        {.area = need<Node>("help_rect"), .pattern = need<QzLayer>("help_button_layer"), .rowGap = 30}, topics.size());
    auto row = rows.cells.begin();
    for (const HelpTemplate& topic : topics) {
        (*row)->setName("help_topic_" + topic.Key);
        LayoutPart(*row).write("help_name_label", TextHelper::translateEntryById(topic.name));
        // Moves on to the next row, so this must remain the last use of row in the loop.
        auto* button = dynamic_cast<QzSprite*>((*row++)->findByName("help_button"));
        onCellButton(button, [this, id = topic.id()] { showGameHelpDialog(id); });
    }
}

void GameSettings::showGameHelpDialog(int topicId)
{
    // The dialog is built on the first tap and kept; later taps give it the new topic and show it
    // again. If creation fails the field stays null, and the next tap tries anew.
    if (helpDialog_) {
        helpDialog_->reload(topicId);
        return helpDialog_->showByTipModalDialog();
    }
    helpDialog_ = engine::create<GameHelpDialog>(topicId, this);
    if (helpDialog_) helpDialog_->show(this, GameHelpDialog::ZOrder, false);
}
