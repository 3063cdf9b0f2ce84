#include "Classes/game/scene/story/Dialogue.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/PlayerData.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Story.h"
#include "engine/animation/Action.h"
#include "engine/nodes/RenderTarget.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/nodes/QzSpriteShader.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr char Layout[] = "game/json/UI/System/level/level_passage.json";
constexpr float FigureScale = 1.6f;
constexpr int HintAction = 10080, CoverOrder = 10000;
constexpr const char* Companions[] = {"pet", "lancelot"};

// Who speaks, by the number in a line.
enum Speaker {
    Player = 2,
    FirstCompanion = 5,
    SecondCompanion = 13,
    PlayerToo = 89,
    LetterLine = 996,
    PasserBy = 997,
    BlackScreen = 998,
    FullPicture = 999
};

int speakerOf(const DialogueMessage& line) { return std::atoi(line.character.c_str()); }
bool isPlayer(int speaker) { return speaker == Player || speaker == PlayerToo; }
// The place and who is there aren't seen then.
bool isDark(const DialogueMessage& line) { return speakerOf(line) == FullPicture || speakerOf(line) == BlackScreen; }

} // namespace

PBase* createDialogue(SceneEnterCommand* command)
{
    const auto* story = commandAs<DialogueCommand>(command);
    return engine::create<Dialogue>(story->part, story->levelId);
}

void preloadDialogue(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }

// --- the screen ---

bool Dialogue::init(int part, int levelId)
{
    if (!PBase::init()) return false;
    part_ = part;
    levelId_ = levelId;
    messages_ = TaskConfigHelper::getTaskDialogue(levelId, part);
    if (messages_.empty()) messageIndex_ = Ended;

    initSceneJson(Layout);
    adaptOnResolution();
    QzLayerJson* layout = sceneJson();
    layout->setClickAble(true);
    layout->noClickMoveEffect();
    layout->setTouchSwallowsTouches(true);
    layout->setInvisibleTouchAble(true);
    layout->setCustomizeTouchRect({{}, m_winSize}, false);
    layout->setOnClick([this](Node*, QzTouchEvent&) { onDialogueClick(); });
    need<QzSprite>("back_button")->setVisible(part_ == BeforeLevel);
    onTap("back_button", [this] { onBackButtonClick(); });
    for (const char* later : {"story_branches_layer", "letter_layer", "profile_card_layer"})
        need<Node>(later)->setVisible(false);
    profileCardPlace_ = need<Node>("profile_card_layer")->position();
    return true;
}

void Dialogue::initSceneJson(const std::string& path)
{
    PBase::initSceneJson(path);
    background_ = backgroundOf(0);
    createBg();
    UILabelHelper::createLabel(need<QzLayer>("level_name_label"), isBossStory()
                                                                      ? BossTemplate::get(levelId_).Name
                                                                      : TaskConfigHelper::getTaskFullName(levelId_));

    auto* texts = need<QzLayer>("dialogue_layer");
    texts->setY(texts->y() - 24);
    texts->setVisible(false);
    initMainCharacter();
    for (const CharacterProfileTemplate& character : CharacterProfileTemplate::all())
        if (!character.jsonName.empty()) initSubCharacter(character.jsonName + "_layer");
    hideCharacters();
    hideDialogueFrame();

    // The skip button stays when the layout is hidden.
    skipButton_ = need<QzSprite>("skip_button");
    const Vec2 place = toNode(skipButton_->getPositionWorld());
    skipButton_->moveTo(this, skipButton_->zOrder() + 100);
    skipButton_->setPosition(place);
    setDressUpButtonTouchEvents(skipButton_, [this](Node*, QzTouchEvent&) { onSkipButtonClick(); });

    // The story of a boss is heard once before it can be skipped.
    if (isBossStory() && !messages_.empty())
        skipButton_->setVisible(DataManager::getInstance()->isBossDialogueFinished(levelId_, firstKey()));

    tapHint_ = need<QzSprite>("tap_to_continue");
    tapHint_->setVisible(false);
}

void Dialogue::adaptOnResolution()
{
    const float higher = roomBeyondDesign().height / 2, wider = roomBeyondDesign().width / 2;
    const auto move = [this](const char* name, float x, float y) { shift(need<Node>(name), {x, y}); };
    move("top_blackbg", 0, higher);
    move("level_name", 0, higher - m_marginTop);
    move("back_button", -wider, higher - m_marginTop);
    move("buttom_blackbg", 0, -higher);
    move("dialogue_layer", 0, -higher);
    for (const char* small : {"pet", "lancelot", "passage_npc"}) {
        move(small, 0, -higher);
        need<Node>(small)->setScale(m_visibleSize.height / DesignSize.height);
    }
    skipButton_->setPosition(skipButton_->position() + Vec2{wider, higher - m_marginTop});
}

void Dialogue::createBg()
{
    if (backgroundPicture_) backgroundPicture_->removeFromParent();
    const Size view = m_visibleSize;
    backgroundPicture_ = engine::create<RenderTarget>(static_cast<int>(view.width), static_cast<int>(view.height));
    backgroundPicture_->setPosition(sceneJson()->contentSize().width / 2, sceneJson()->contentSize().height / 2);
    sceneJson()->addChild(backgroundPicture_, 1);

    const SpriteFrame* snapshot = background_.empty() ? GameManager::getInstance()->mapSnapshot.get() : nullptr;
    Sprite* picture = snapshot               ? engine::create<Sprite>(snapshot->texture(), snapshot->rect())
                      : !background_.empty() ? engine::create<Sprite>(background_)
                                             : nullptr;
    if (picture) {
        // The middle of the picture, as large as the screen needs it.
        const Size size = picture->contentSize();
        picture->setScale(std::max({view.width / size.width, view.height / size.height, 1.f}));
        picture->setPosition(view.width / 2, view.height / 2);
        picture->setShader(QzSpriteShader::blurQuick(picture->texture()->size()));
        backgroundPicture_->begin();
        backgroundPicture_->drawNode(picture);
        backgroundPicture_->end();
    }
    backgroundPicture_->sprite()->setOpacity(0);
}

void Dialogue::initMainCharacter()
{
    auto* place = need<QzSprite>("main");
    place->setVisible(false);
    ClothesSet outfit = TaskConfigHelper::getStoryClothesSet(levelId_, part_);
    const PlayerData& player = GameManager::getInstance()->playerData;
    if (isBossStory()) outfit = player.getClothesSet();
    outfit.makeupType = player.getMakeup();
    outfit.hairType = player.getHair();
    outfit.dressType = player.getDress();

    mainModel_ = RoomModel::create();
    mainModel_->loadClothesSet(outfit, true, true);
    mainModel_->useAnchor(0, 0);
    mainModel_->setScale(FigureScale);
    // On tall screens the text panel lies lower; the figures still have to reach it.
    const float higher = roomBeyondDesign().height / 2;
    mainModel_->setPosition(place->boundingBox().origin() + Vec2{-165, -300 - 0.7f * higher});
    place->parent()->addChild(mainModel_, place->zOrder());
}

void Dialogue::initSubCharacter(const std::string& name)
{
    auto* layer = sceneJson()->getSubLayer(name);
    if (!layer) return;
    layer->setScale(FigureScale);
    layer->setZOrder(mainModel_->zOrder());
    const float wider = roomBeyondDesign().width / 2;
    const Vec2 world{std::min(layer->getPositionWorld().x, 45.f) + wider, mainModel_->getPositionWorld().y};
    layer->setPositionWorld(world);
}

// A fight is told where it happens, the rest of a story wherever a line says.
std::string Dialogue::backgroundOf(int index) const
{
    if (isBossStory()) return BossTemplate::get(levelId_).Background;
    return index >= 0 && index < std::ssize(messages_) ? messages_[index].backgroundFile : "";
}

void Dialogue::hideDialogueFrame()
{
    for (const char* frame : {"passage_major_layer", "passage_other_layer", "passage_npc"})
        need<Node>(frame)->setVisible(false);
}

void Dialogue::hideCharacters()
{
    mainModel_->setVisible(false);
    for (const char* companion : Companions) need<QzSprite>(companion)->setVisible(false);
    for (const CharacterProfileTemplate& character : CharacterProfileTemplate::all())
        if (QzLayer* layer = sceneJson()->getSubLayer(character.jsonName + "_layer")) layer->setVisible(false);
}

void Dialogue::playGameBgMusic()
{
    if (levelId_ > 100000 && levelId_ < 9000000) {
        const auto looks = TaskConfigHelper::getEventChapterBgs(levelId_ / 100);
        const std::size_t number = levelId_ % 100;
        if (number >= 1 && number <= looks.size())
            AudioHelper::getInstance()->playGameBgMusic(looks[number - 1].soundKey);
    } else if (part_ == AfterLevel) {
        AudioHelper::getInstance()->playGameBgMusic(ChapterConfigHelper::getChapterBgMusic(levelId_ / 100, false));
    }
}

void Dialogue::onEntered()
{
    PBase::onEntered();
    sceneJson()->setEnabled(false, false);
    skipButton_->setEnabled(false, false);
    // A story that begins with a picture or in the dark doesn't show the place first.
    const bool beginsDark = !messages_.empty() && (isDark(messages_.front()) || messages_.front().character == "CG" ||
                                                   messages_.front().character == "Black");
    showNormalDialogueComponent(!beginsDark);
    backgroundPicture_->sprite()->runAction(act::fadeTo(0.5f, 255));
    runAction(act::sequence({act::delay(beginsDark ? 0.25f : 0.6f), act::call([this] { showNextMessage(); }),
                             act::delay(0.25f), act::call([this] { skipButton_->setEnabled(true, false); })}));
}

void Dialogue::onLeave()
{
    if (part_ == BeforeLevel || part_ == AfterLevel) {
        BrightmereHelper::trackSingleEvent("storyLine",
                                           {std::to_string(levelId_), skipped_ ? "1" : "0",
                                            part_ == BeforeLevel ? "0" : "1", skipButton_->isVisible() ? "0" : "1"});
    }
    PBase::onLeave();
}

// --- lines ---

void Dialogue::showNextMessage()
{
    playPlayerSound({});
    tapHint_->stopActionsByTag(HintAction);
    sceneJson()->setEnabled(false, false);
    passEmptyMessages();
    if (messageIndex_ < 0) {
        if (part_ == BeforeLevel) return endDialogue();
        leave();
        return runActionDelay(0.25f, [this] { onBackButtonClick(); });
    }

    const DialogueMessage line = messages_[messageIndex_];
    const bool isChoice = line.nextStep == Choosing;
    showCGComponent(false);
    showNormalDialogueComponent(isChoice || !isDark(line));
    hideTexts();
    if (isChoice) return showBranchSelection();
    if (!isDark(line) && backgroundOf(messageIndex_) != background_) return changeBackground(line);

    nextIndex();
    const int speaker = speakerOf(line);
    if (speaker == FullPicture) return showCGMessage(line);
    if (speaker == BlackScreen) return showBlackBgMessage(line);
    if (speaker == LetterLine) return showEnvelopeMessage(line);
    showSpeaker(line);
    showName(line);
    playPlayerSound(line.soundId);
    showText(line);
    if (speaker > 0 && line.profile > 0) initProfileCard(line);
}

void Dialogue::passEmptyMessages()
{
    // Each at most once: they may lead to each other.
    for (std::size_t passed = 0; messageIndex_ >= 0 && passed < messages_.size(); ++passed) {
        const DialogueMessage& line = messages_[messageIndex_];
        const bool isUsedUp = line.nextStep == Choosing && std::ranges::all_of(line.branches, &DialogueBranch::flag);
        if (!line.key.empty() && !isUsedUp) return;
        nextIndex();
    }
}

void Dialogue::showNormalDialogueComponent(bool visible)
{
    sceneJson()->setVisible(visible);
    backgroundPicture_->setVisible(visible);
}

void Dialogue::hideTexts()
{
    hideDialogueFrame();
    hideCharacters();
    auto* texts = need<QzLayer>("dialogue_layer");
    texts->stopAllActions();
    texts->setVisible(false);
}

void Dialogue::showSpeaker(const DialogueMessage& line)
{
    Node* figure = figureOf(line);
    if (!figure) return;
    figure->setVisible(true);
    if (std::exchange(speaker_, line.character) == line.character) return;
    // Whoever takes the word does it with a little hop, over before the next tap counts.
    constexpr Vec2 up{0, 18}, down{0, -18};
    figure->runAction(act::sequence(
        {act::ease(act::moveBy(0.1f, up), Easing::SineOut), act::ease(act::moveBy(0.12f, down), Easing::SineIn)}));
}

// With the name plate and the face that belong to the line.
Node* Dialogue::figureOf(const DialogueMessage& line)
{
    const int speaker = speakerOf(line);
    if (isPlayer(speaker)) {
        need<Node>("passage_major_layer")->setVisible(true);
        if (!line.expressionFile.empty()) mainModel_->setModelDialogueExpression(line.expressionFile);
        return mainModel_;
    }
    const CharacterProfileTemplate* character = CharacterProfileTemplate::find(line.character);
    if (speaker == PasserBy || !character) return need<Node>("passage_npc");

    need<Node>("passage_other_layer")->setVisible(true);
    const bool isCompanion = speaker == FirstCompanion || speaker == SecondCompanion;
    QzSprite* face = isCompanion ? need<QzSprite>(speaker == FirstCompanion ? "pet" : "lancelot")
                                 : sceneJson()->getSubSprite(character->jsonName + "_expression");
    if (face && !line.expressionFile.empty()) face->loadSpriteTexture(line.expressionFile);
    return isCompanion ? face : sceneJson()->getSubNode(character->jsonName + "_layer");
}

void Dialogue::showName(const DialogueMessage& line)
{
    const int speaker = speakerOf(line);
    if (speaker == PasserBy) return;
    write(isPlayer(speaker) ? "passage_major_name_label" : "passage_other_name_label",
          CharacterProfileTemplate::get(line.character).name);
}

void Dialogue::showText(const DialogueMessage& line)
{
    auto* place = need<QzLayer>("passage_label");
    if (!richText_) {
        richText_ = CusTomRichText::create(place->contentSize().width, 0, RichTextAlign::Left);
        copyNodeTransform(richText_, place);
        place->parent()->addChild(richText_, place->zOrder() + 10);
    }
    CusTomRichTextHelper::reloadCustomRichText(richText_, line.text, place, 0, RichTextAlign::Left);

    tapHint_->setOpacity(0);
    tapHint_->runAction(act::sequence({act::delay(10), act::show(), act::fadeIn(1)})->setTag(HintAction));
    // The panel is there at once, since it hides where the figures end; only the words take a moment.
    richText_->setCascadesOpacity(true);
    richText_->setOpacity(0);
    richText_->runAction(act::fadeIn(0.25f));
    auto* texts = need<QzLayer>("dialogue_layer");
    texts->setVisible(true);
    texts->runAction(act::sequence({act::delay(0.3f), act::call([this] { sceneJson()->setEnabled(true, false); })}));
}

void Dialogue::changeBackground(const DialogueMessage& line)
{
    background_ = backgroundOf(messageIndex_);
    const auto exchange = [this] {
        createBg();
        backgroundPicture_->sprite()->setOpacity(255);
    };
    if (line.videoId == 0) {
        exchange();
        return showNextMessage();
    }
    auto* cover = engine::create<ColorLayer>(line.videoId == 1 ? Color4(0, 0, 0, 0) : Color4(255, 255, 255, 0));
    addChild(cover, CoverOrder);
    const bool couldSkip = skipButton_->isVisible();
    skipButton_->setVisible(false);
    cover->runAction(act::sequence({act::fadeTo(1, 255), act::delay(0.2f), act::call(exchange), act::fadeTo(1, 0),
                                    act::delay(0.3f), act::call([this, couldSkip] {
                                        skipButton_->setVisible(couldSkip);
                                        showNextMessage();
                                    }),
                                    act::removeSelf()}));
}

void Dialogue::nextIndex() { messageIndex_ = indexOf(messages_[messageIndex_].nextStep); }

int Dialogue::indexOf(int key) const
{
    const auto line = std::ranges::find(messages_, std::to_string(key), &DialogueMessage::key);
    return key > 0 && line != messages_.end() ? static_cast<int>(line - messages_.begin()) : Ended;
}

void Dialogue::playPlayerSound(const std::string& key)
{
    if (!voiceKey_.empty()) AudioHelper::getInstance()->stopGameVoice(voiceKey_);
    voiceKey_ = key;
    if (!key.empty()) AudioHelper::getInstance()->playGameVoice(key);
}

void Dialogue::onDialogueClick()
{
    tapHint_->setVisible(false);
    if (cgLayer_ && cgLayer_->isVisible()) {
        sceneJson()->stopAllActions();
        return showNextCGStep();
    }
    if (need<Node>("letter_layer")->isVisible()) return envelope_->showNextEnvelopeStep();
    if (profileCardPending_) {
        profileCardPending_ = false;
        return;
    }
    hideProfileCard();
    showNextMessage();
}

void Dialogue::onSkipButtonClick()
{
    if (!QzUtils::canClick("dialogue_skip", 1000)) return;
    playButtonEffect();
    playPlayerSound({});
    stopAllCGSound();
    stopAllActions();
    sceneJson()->stopAllActions();
    hideProfileCard();
    hideTexts();
    if (envelope_) envelope_->putAway();
    need<Node>("story_branches_layer")->setVisible(false);
    showCGComponent(false);
    showNormalDialogueComponent(true);
    skipped_ = true;
    messageIndex_ = Ended;
    if (part_ == BeforeLevel)
        endDialogue();
    else
        onBackButtonClick();
}

void Dialogue::onBackButtonClick()
{
    if (isBossStory() && !messages_.empty()) DataManager::getInstance()->saveBossDialogueFinished(levelId_, firstKey());
    playPlayerSound({});
    stopAllCGSound();
    PBase::onBackButtonClick();
}
