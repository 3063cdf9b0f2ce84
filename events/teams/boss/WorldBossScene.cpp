// One boss at a time: how the fight stands, and the way to attack. The list is that which the model has got last.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/RewardVideo.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/story/Dialogue.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/BossRules.h"
#include "config/IdList.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "engine/core/Random.h"
#include "events/pieces/EventTips.h"
#include "events/teams/WorldBossModel.h"
#include "events/teams/boss/WorldBossDialogs.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Shared by the scene and its preloading, so that what is loaded ahead is what init then asks for.
constexpr char Layout[] = "game/json/UI/System/activity/boss/bosschallenge.json";
// The same key must be used to check for a video, to play it and to recognise its reward in
// onGetFreeVideoUnlocked.
constexpr char VideoKey[] = "ads_wbs_refresh", VideoSource[] = "14";
// What ends the rest comes up where the result has said "Tap to go on". Who taps on through the loading must have seen
// it before it costs her something.
constexpr char RestClick[] = "WORLDBOSS_REST";

WorldBossModel& model() { return *WorldBossModel::getInstance(); }

// Text for the three kinds of rank: text 700084 for none, the number with its suffix up to
// LastPlace, and the percentage band beyond that.
std::string rankText(const WorldBossInfo& boss)
{
    if (boss.rank < 1) return TextHelper::translateEntryById("700084");
    if (boss.rank > boss_rules::LastPlace) return boss.bandText();
    return std::to_string(boss.rank) + TextHelper::getNumberRankSuffix(boss.rank);
}

// Empty for a boss that takes it in silence.
std::string anyOutcry(const BossTemplate& boss)
{
    // The empty case has to leave before the draw, which would otherwise get the range 0 to -1.
    // Both ends of the range can be drawn, so three texts give 0 to 2.
    const std::vector<int> texts = idsIn(boss.Hurt);
    if (texts.empty()) return {};
    return TextHelper::translateEntryById(texts[engine::Random::between(0, static_cast<int>(texts.size()) - 1)]);
}

// Shows the boss at bossIndex_ and redraws the whole page when the player turns to another.
// Between redraws, a timer and the model's events refresh only the parts that can change. The boss
// is looked up by index at each use, because the model's list may be replaced while the scene is
// open.
class WorldBossScene : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::WorldBossScene; }

    bool init(int bossIndex)
    {
        if (!PBase::init()) return false;
        bossIndex_ = bossIndex;
        // The layout has to be built before the steps below, which look up its nodes by name.
        initSceneJson(Layout);
        adaptOnResolution();
        initTopDisplay();
        initView();
        showBossView();
        // Once a second is enough to count down the time label and to free the challenge button
        // when the cooldown ends.
        schedule(
            "cooldown", [this](float) { updateTime(); }, 1);
        return true;
    }

    void onEnter() override
    {
        PBase::onEnter();
        // Entering counts as a click on the key that onRefreshClick and onAdsClick check, so
        // neither reacts right after the scene has come up.
        QzUtils::countAsClicked(RestClick);
        // Both events concern the cooldown alone, so there is no need to redraw the page.
        for (const char* news : {"EVENT_WORLDBOSS_ONREFRESH", "EVENT_WORLDBOSS_ONWATCHAD"})
            listen(news, [this](Event&) { updateTime(); });
        listen("EVENT_WORLDBOSS_DIE", [this](Event&) { tellBossIsBeaten(this); });
        listen("EVENT_WORLDBOSS_ONGETAWARD", [this](Event&) {
            need<Node>("claimed_icon")->setVisible(boss() && boss()->isReward == 1);
            // Once the reward is claimed, the hint points to the next boss, if there is one.
            // Paging forward removes it.
            need<Node>("new_tips_icon")->setVisible(model().bossAt(bossIndex_ + 1));
        });
    }

    void updateEnterCommand(int) override
    {
        // Stores the page now shown in the command. createWorldBossScene reads its index from
        // there, so a scene built from it opens on this boss and not on the one first entered
        // with.
        SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), WorldBossSceneCommand::create(bossIndex_));
    }

    void onGetFreeVideoUnlocked(const std::string& key) override
    {
        // Videos with other keys belong to the base class and must be passed on to it.
        if (key != VideoKey) return PBase::onGetFreeVideoUnlocked(key);
        BrightmereHelper::trackSingleEvent("ads", {"0", "5", VideoSource, "", ""});
        // The cooldown may have ended before the video did.
        if (boss() && boss()->cooldown() > 0) model().sendWatchAd(bossIndex_, boss_rules::SecondsOfVideo);
    }

private:
    // Null when the list is empty.
    const WorldBossInfo* boss() const { return model().bossAt(bossIndex_); }

    // --- building ---

    void adaptOnResolution()
    {
        moveShadesToEdges(*this);
        moveWithEdge(need<Node>("boss_head_layer"), {0, 1}, *this);
        moveWithEdge(need<Node>("bottom_layer"), {0, -1}, *this);
    }

    void initView()
    {
        constexpr int HelpZ = 10000;
        showLayoutTexts();
        write("energy_label", "x" + std::to_string(boss_rules::AttackStamina));
        const std::pair<const char*, std::function<void()>> buttons[] = {
            {"up_page_btn", [this] { onChangePageClick(-1); }},
            {"next_page_btn", [this] { onChangePageClick(1); }},
            {"help_btn", [this] { showHelpTipsLayer(TextHelper::translateEntryById("2525"), HelpZ); }},
            {"story_start_btn", [this] { tellStory(Dialogue::BeforeBoss); }},
            {"story_end_btn", [this] { tellStory(Dialogue::AfterBoss); }},
            {"rank_btn", [this] { WorldBossRankView::showView(bossIndex_, this); }},
            {"rewards_btn", [this] { WorldBossAwardView::showView(bossIndex_, this); }},
            {"theme_btn", [this] { WorldBossThemeView::showView(bossIndex_, this); }},
            {"refresh_btn", [this] { onRefreshClick(); }},
            {"ads_btn", [this] { onAdsClick(); }},
            {"challenge_btn", [this] { onChallengeClick(); }},
        };
        for (const auto& [name, action] : buttons) onTap(name, action)->noClickMoveEffect();
        for (const std::string name : {"help_btn", "story_start_btn", "story_end_btn", "rank_btn", "rewards_btn"})
            takeTapsOn(need<Node>(name + "_label"), need<QzSprite>(name));
        takeTapsOn(need<Node>("theme_label"), need<QzSprite>("theme_btn"));
        // Each arrow swings 10 units outwards and back within a second, without end. The two moves
        // cancel out, so it doesn't drift.
        for (const auto& [name, way] : {std::pair("up_page_btn", -10.f), std::pair("next_page_btn", 10.f)})
            need<Node>(name)->runAction(
                act::repeatForever(act::sequence({act::moveBy(0.5f, {way, 0}), act::moveBy(0.5f, {-way, 0})})));
    }

    // --- showing a boss ---

    void showBossView()
    {
        const int last = static_cast<int>(model().bossList.size()) - 1;
        // Leaves before the clamp, whose upper bound would be -1 for an empty list, below its
        // lower one.
        if (last < 0) return;
        // The index may come from a command made for a longer list: index 5 with three bosses
        // becomes 2.
        bossIndex_ = std::clamp(bossIndex_, 0, last);
        need<Node>("up_page_btn")->setVisible(bossIndex_ > 0);
        need<Node>("next_page_btn")->setVisible(bossIndex_ < last);

        const WorldBossInfo& shown = *boss();
        const BossTemplate& row = shown.bossTemplate();
        showPicture("bg", row.Background);
        showPicture("boss_head_img", row.Headicon);
        showPicture("boss_model", row.Model);
        write("boss_name_label", row.Name);
        write("score_label", std::to_string(shown.totalScore));
        write("rangking_label", rankText(shown));
        need<Node>("claimed_icon")->setVisible(shown.isReward == 1);
        showFight(shown);
        // This is asked on each redraw, so the claim dialog comes up again whenever the page is
        // shown until the reward has been claimed.
        if (shown.hasRewardWaiting()) WorldBossClaimAwardView::showView(bossIndex_, this);

        // Both values are taken and reset here, whichever boss is shown, so an attack is presented
        // at most once. The score is read before the condition, since the delayed action needs it
        // after the model has been cleared.
        const int score = std::exchange(model().lastAttackScore, 0);
        if (std::exchange(model().lastAttackBossId, 0) == shown.bossId && shown.state == WorldBossInfo::Fighting)
            runActionDelay(0.3f, [this, score] { showLastAttackInfo(score); });
    }

    void showPicture(const char* name, const std::string& file)
    {
        need<Node>(name)->setVisible(!file.empty());
        if (!file.empty()) need<QzSprite>(name)->loadSpriteTexture(file);
    }

    void showFight(const WorldBossInfo& shown)
    {
        const bool isFighting = shown.state == WorldBossInfo::Fighting, isBeaten = shown.state == WorldBossInfo::Beaten;
        const int64_t most = boss_rules::hitPointsOf(shown.bossTemplate());
        // A beaten boss has 0 left whatever attackHp says, and a waiting one is full. While
        // fighting, damage is clamped to the total: of 1000 hit points, damage of 300 leaves 700,
        // and damage of 1200 leaves 0, not -200.
        const int64_t left = isBeaten ? 0 : most - (isFighting ? std::clamp<int64_t>(shown.attackHp, 0, most) : 0);
        // The maximum is at least 1, so that a boss without hit points doesn't give the bar a
        // range of zero.
        showProgress(need<QzSprite>("hp_progress"), left, std::max<int64_t>(most, 1));
        write("hp_progress_label", outOf(left, most));
        need<Node>("challenge_layer")->setVisible(isFighting);
        // Any state other than Fighting or Beaten is treated as waiting, so one of the three
        // displays is visible whatever the server sends.
        need<Node>("waiting_layer")->setVisible(!isFighting && !isBeaten);
        need<Node>("cleanup_icon")->setVisible(isBeaten);
        // The opening story can be replayed as soon as the fight has begun; the closing one only
        // after the boss is beaten.
        offer("story_start_btn", isFighting || isBeaten);
        offer("story_end_btn", isBeaten);
        updateTime();
    }

    void offer(const char* name, bool isOffered)
    {
        need<QzSprite>(name)->setGrayEnabled(!isOffered);
        need<QzSprite>(name)->setEnabled(isOffered, true);
    }

    void updateTime()
    {
        // True only for a listed boss with time left, so boss() can't be null where adNum is read
        // below.
        const bool isResting = showBossCooldown(*this, bossIndex_);
        // The button is only greyed, not disabled. A tap during the cooldown still reaches
        // onChallengeClick, which explains the wait.
        need<QzSprite>("challenge_btn")->setGrayEnabled(isResting);
        need<Node>("ads_btn")->setVisible(isResting && boss()->adNum < boss_rules::VideosForEachBoss);
        // While the whole scene is disabled, the video button is left as it is, so this timer
        // doesn't enable it in the meantime.
        if (isResting && isEnabled()) offer("ads_btn", QzUtils::isGetFreeRewardVideoReady(VideoKey));
    }

    void showLastAttackInfo(int score)
    {
        const std::string outcry = anyOutcry(boss()->bossTemplate());
        // A boss without an outcry shows no damage number either; both appear together or not at
        // all.
        if (outcry.empty() || score <= 0) return;
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("dialog_txt_label"), outcry);
        // Runs for 1.8 seconds (1.3 and 0.5), as does the damage number below (0.3, 1 and 0.5), so
        // both vanish at the same time.
        need<Node>("boss_dialog_layer")
            ->runAction(act::sequence({act::show(), act::delay(1.3f), act::fadeOut(0.5f), act::hide()}));

        Node *damage = need<Node>("boss_hp_reduce_layer"), *digits = need<Node>("reduce_count");
        float x = 0;
        for (const char digit : std::to_string(score)) {
            QzSprite* sprite =
                QzSprite::create(std::string("game/ui/system/event/bosschallenge/num/") + digit + ".png");
            sprite->setScale(0.5f);
            // The digits are drawn at half size, so each moves on by half its unscaled width:
            // sprites 80 wide stand at 0, 40 and 80. std::exchange yields the old x for this digit
            // and leaves the new one for the next.
            sprite->setPosition(std::exchange(x, x + sprite->contentSize().width / 2),
                                digits->contentSize().height / 2);
            digits->addChild(sprite);
        }
        damage->setScale(1.2f);
        damage->runAction(act::sequence({act::show(), act::scaleTo(0.3f, 1), act::delay(1),
                                         act::group({act::fadeOut(0.5f), act::moveBy(0.5f, {0, 50})}), act::hide()}));
    }

    // --- buttons ---

    void onChangePageClick(int step)
    {
        // The arrows are hidden at the ends of the list, but the list may have changed since they
        // were drawn, so the target is checked again.
        if (!model().bossAt(bossIndex_ + step)) return;
        // The index moves first, because boss(), tellStory and showBossView all go by it.
        bossIndex_ += step;
        if (step > 0) need<Node>("new_tips_icon")->setVisible(false);
        // Going forward to a boss whose opening story is still unheard plays that story instead of
        // drawing the page. Going back goes straight to the page.
        if (step > 0 && boss()->unheardStory() == Dialogue::BeforeBoss)
            tellStory(Dialogue::BeforeBoss);
        else
            showBossView();
    }

    void tellStory(int part)
    {
        if (boss()) openScene(GameNumber::Dialogue, DialogueCommand::create(part, boss()->bossId), true);
    }

    void onRefreshClick()
    {
        // Shares its key with onAdsClick, so a tap on one button also holds back the other for a
        // moment; a quick double tap can't both pay and start a video.
        if (QzUtils::canClick(RestClick, 1000)) endBossCooldown(this, bossIndex_);
    }

    void onAdsClick()
    {
        if (!QzUtils::canClick(RestClick, 1000)) return;
        // The videos left are checked before one is played. The wait isn't shortened here but in
        // onGetFreeVideoUnlocked, once the video has been earned.
        if (GameManager::getInstance()->mysteryShopData.adsRefreshTimes < 1) return tell("1120");
        playRewardVideo(this, VideoKey, VideoSource);
    }

    void onChallengeClick()
    {
        constexpr int StillResting = 1027;
        // The button's layer is hidden unless the boss is being fought, but the state is read
        // again here, as it may have changed since the page was drawn.
        if (!QzUtils::canClick("CHALLENGE", 500) || !boss() || boss()->state != WorldBossInfo::Fighting) return;
        if (!isLevelStillOpen(this, boss()->bossId)) return;
        // The cooldown comes before the stamina, so a player who has to wait anyway isn't sent to
        // get stamina first.
        if (boss()->cooldown() > 0) {
            if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(StillResting, this)) popup->show(this);
        } else if (affordOrShowShortage(this, ItemId::Stamina, boss_rules::AttackStamina)) {
            // The boss id is also the id of its level, so it serves as the task of the dressing
            // room.
            openScene(GameNumber::Room,
                      RoomCommand::create({.taskId = boss()->bossId, .clothesSet = ClothesSet::getDefaultSet()}));
        }
    }

    int bossIndex_ = 0;
};

} // namespace

PBase* createWorldBossScene(SceneEnterCommand* command)
{
    // The index is passed on unchecked; showBossView brings it into the range of the list.
    return create<WorldBossScene>(commandAs<WorldBossSceneCommand>(command)->bossIndex);
}

// The command isn't needed, as one layout serves for all bosses.
void preloadWorldBossScene(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }
