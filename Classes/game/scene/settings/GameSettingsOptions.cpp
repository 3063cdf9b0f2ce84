/*
 * Builds the options part of the settings scene: the opening movie, three sound switches, a slider
 * for the top margin and a scrolling list of actions. The switches keep no state of their own but
 * read the mute flags from AudioHelper, while the slider sets m_marginTop and stores its
 * percentage in UserDefaults. Rows must be shown or hidden before stackRows() runs, since it
 * places them once. onDownloadEvent() later changes the contents of the download row to match
 * InitZipManager.
 */
#include "Classes/game/scene/settings/GameSettings.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/data/UserDefaults.h"
#include "engine/nodes/ProgressNode.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char MarginKey[] = "MARGINTOP_PERCENT";
constexpr float WidestMargin = 80, RowGap = 10;
constexpr int DownloadButton = 10055, RateZ = 3010;

// The visible rows one below the other, in a list that scrolls within the area.
void stackRows(const Ref<QzLayer>& list, std::vector<Node*> rows, QzLayer* area)
{
    // Measured before the hidden rows are dropped, so a hidden first row still sets the step. The
    // vector must not be empty, and the rows are taken to be equally high.
    const float step = rows.front()->contentSize().height + RowGap;
    std::erase_if(rows, [](const Node* row) { return !row->isVisible(); });
    const Size size{list->contentSize().width, step * static_cast<float>(rows.size())};
    list->setContentSize(size);
    float top = size.height;
    // The exchange yields the old top and moves it one step down. Three rows 90 high make a step
    // of 100 and a list of 300, and stand at 255, 155 and 55, which fits rows anchored at their
    // middle.
    for (Node* row : rows) row->setY(std::exchange(top, top - step) - (step - RowGap) / 2);
    list->removeFromParent(false);
    list->setPosition(0, 0);
    QzScrollLayer* scroll = QzScrollLayer::create(false);
    scroll->initWithItems({QzScrollItem::create(list, size.width, size.height)}, Rect({}, area->contentSize()),
                          {.clickable = false});
    area->addChild(scroll);
}

} // namespace

// Ties the name of a switch's nodes to the AudioHelper getter and setter of its flag, so one
// handler serves all three sounds. The flag means muted, the reverse of on.
struct GameSettings::SoundSwitch {
    std::string name;
    bool (AudioHelper::*isMute)() const;
    void (AudioHelper::*setMute)(bool);

    bool isOn() const { return !(AudioHelper::getInstance()->*isMute)(); }
};

void GameSettings::initOptionsSettingLayer()
{
    onTap("openning_movie", [this] { onOpeningButtonClick(); })->noClickMoveEffect();
    initSoundButton({"music", &AudioHelper::isGameBgMusicMute, &AudioHelper::setGameBgMusicMute});
    initSoundButton({"sound_effect", &AudioHelper::isGameEffectMute, &AudioHelper::setGameEffectMute});
    initSoundButton({"voice", &AudioHelper::isGameVoiceMute, &AudioHelper::setGameVoiceMute});
    initOptionListLayer();
    initUISettingLayer();
}

void GameSettings::onOpeningButtonClick()
{
    openScene(GameNumber::Opening, OpeningCommand::create(0));
    AppsflyerHelper::trackEvent("playopeningcg");
}

// --- sounds ---

void GameSettings::initSoundButton(const SoundSwitch& sound)
{
    auto* button = need<QzSprite>(sound.name + "_button");
    // The switch is captured by copy because the caller's is a temporary, gone before the first
    // tap.
    button->setOnClick([this, button, sound](Node*, QzTouchEvent& event) {
        playButtonEffect();
        // Only the half with the knob answers.
        const bool isRightHalf = button->toNode(event.touch.location()).x >= button->contentSize().width / 2;
        // The right half answers while the sound is on, the left while it is off. On a button 100
        // wide, a tap at 30 is ignored when on but brings a muted sound back. The state before the
        // tap then serves as the new mute flag, which flips it.
        if (isRightHalf != sound.isOn()) return;
        (AudioHelper::getInstance()->*sound.setMute)(sound.isOn());
        setSoundButtonStatus(sound);
    });
    button->noClickMoveEffect();
    setSoundButtonStatus(sound);
}

void GameSettings::setSoundButtonStatus(const SoundSwitch& sound)
{
    const bool on = sound.isOn();
    need<QzSprite>(sound.name + "_button")
        ->loadSpriteTexture(on ? "game/ui/system/settings/on_btn.png" : "game/ui/system/settings/off_btn.png");
    // The label hangs on its node as a user object; a node that carries something else is skipped.
    // The open label shows when the sound is on, the close label when it is off.
    for (const bool says : {true, false})
        if (auto* label =
                dynamic_cast<Label*>(need<Node>(sound.name + (says ? "_open_label" : "_close_label"))->userObject()))
            label->setVisible(says == on);
}

// --- the margin for screens with a notch ---

void GameSettings::initUISettingLayer()
{
    auto* knob = need<QzSprite>("ui_settings_btn");
    // The knob's place in the layout counts as zero percent, so it must be read before the knob is
    // moved.
    const float left = knob->x(), width = need<Node>("ui_settings_bg")->contentSize().width;
    const auto percent = [=] { return static_cast<int>((knob->x() - left) * 100 / width); };

    int stored = UserDefaults::getInt(MarginKey, -1);
    // Nothing is stored until a first drag ends. Until then the knob shows the margin in use: 20
    // of 80 gives 25 percent. A margin above 80 would give more than 100, hence the cap below.
    if (stored < 0) stored = static_cast<int>(m_marginTop * 100 / WidestMargin);
    knob->setX(left + static_cast<float>(std::min(stored, 100)) * width / 100);
    // A drag is measured from the saved position. Without saving here and after a drag, the next
    // one would start from an old spot.
    knob->saveCurrentPosition();
    knob->setOnMoving([=, this](Node*, QzTouchEvent& event) {
        knob->setX(std::clamp(knob->getSavedPosition().x + event.worldMoveFromStart.x, left, left + width));
        setMarginPercent(percent());
    });
    knob->setOnMoveEnded([=](Node*, QzTouchEvent&) {
        knob->saveCurrentPosition();
        UserDefaults::setInt(MarginKey, percent());
    });
    knob->noClickMoveEffect();
    knob->setVerticalMove(false);
}

void GameSettings::setMarginPercent(int percent)
{
    m_marginTop = static_cast<float>(percent) * WidestMargin / 100;
    adaptOnResolution();
    adaptOnResolutionTopDisplay();
}

// --- the list ---

void GameSettings::initOptionListLayer()
{
    // This call and the next line settle which rows are visible, so they must come before
    // stackRows(), which leaves hidden rows out.
    initDownloadBtn();
    need<Node>("gdpr_layer")->setVisible(GdprManager::getInstance()->getGdprState() != GdprState::NotRequired);
    // The order here is the order on screen, below the download row. A name needs two nodes: _bg
    // takes the tap, _layer is the row that gets placed.
    const std::pair<std::string, std::function<void()>> actions[] = {
        {"buy_recover",
         [] {
             BrightmereHelper::trackSingleEvent("Fix", {"1"});
             IapManager::restorePurchases();
         }},
        {"gdpr", [this] { openGDPRDialog(this, GDPRPageType::Entry); }},
        {"contact",
         [] {
             playButtonEffect();
             Homepage::sendSupportMail();
         }},
        {"rate",
         [this] {
             playButtonEffect();
             showIRateDialog(RateZ);
         }},
        {"share", openFaceBookURL},
    };
    std::vector<Node*> rows{need<Node>("download_layer")};
    for (const auto& [name, action] : actions) {
        onCellTap(need<QzSprite>(name + "_bg"), action);
        rows.push_back(need<Node>(name + "_layer"));
    }

    stackRows(need<QzLayer>("options_list_layer"), std::move(rows), need<QzLayer>("contact_rect"));
}

void GameSettings::initDownloadBtn()
{
    // With all clothes present downloadButton_ stays unset, which makes onDownloadEvent() return
    // without touching the row.
    if (InitZipManager::hasAllClothes()) return need<Node>("download_layer")->setVisible(false);
    downloadButton_ = putButton(DownloadButton, [this] {
        playButtonEffect();
        if (!QzUtils::canClick("button_10055", 500)) return;
        InitZipManager* zips = InitZipManager::getInstance();
        // A failure on record in a state other than ZIP_FAILED restarts the update at once. Other
        // cases go through the dialog.
        if (zips->hasFailed() && zips->state() != ZIP_FAILED) return zips->restartUpdate();
        InitZipManager::showNeedUpdateZipDialog(this, InitZipManager::Offer::InSettings);
    });
    onTap("pause_btn", [] {
        playButtonEffect();
        if (QzUtils::canClick("pause_btn", 500)) InitZipManager::getInstance()->pauseUpdate();
    })->noClickMoveEffect();
    need<Node>("download_progress_layer")->setVisible(false);
    // A download may already be under way when the scene opens, so its state is shown now, without
    // waiting for an event.
    onDownloadEvent();
}

void GameSettings::onDownloadEvent()
{
    const InitZipManager* zips = InitZipManager::getInstance();
    const ZipUpdateState state = zips->state();
    if (!downloadButton_ || zips->groupName() != InitZipManager::Clothes) return;
    if (state == ZIP_IDLE) return;

    const bool runs = state != ZIP_DONE && !zips->hasFailed();
    need<Node>("download_progress_layer")->setVisible(runs);
    downloadButton_->setVisible(zips->hasFailed());
    if (state == ZIP_DONE) write("download_label", TextHelper::translateEntryById("1570"));
    // While unzipping, the progress layer stays visible, but its text, bar and pause button are
    // left as they were.
    if (!runs || state == ZIP_UNZIPPING) return;

    write("download_progress_label", zips->percentText());
    barOf(need<QzSprite>("download_progress_bar"))->setPercentage(zips->percent());
    auto* pause = need<QzSprite>("pause_btn");
    pause->setVisible(state == ZIP_DOWNLOADING || state == ZIP_PAUSED);
    pause->loadSpriteTexture(state == ZIP_PAUSED ? "game/ui/common/button/pause_02_btn.png"
                                                 : "game/ui/common/button/pause_01_btn.png");
}
