#include "Classes/game/scene/story/Dialogue.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/CusTomRichText.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/AudioHelper.h"
#include "Classes/game/util/ChapterConfigHelper.h"
#include "Classes/game/util/GameManager.h"
#include "Classes/game/util/GameRoleConfigHelper.h"
#include "Classes/game/util/PlayerData.h"
#include "Classes/game/util/RichTextHelper.h"
#include "Classes/game/util/TaskConfigHelper.h"
#include "Classes/game/util/UILabelHelper.h"
#include "config/tables/Story.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/RenderTarget.h"
#include "framework/QzLayerJson.h"
#include "framework/QzLayerJsonPreload.h"
#include "framework/QzSpriteShader.h"
#include "framework/QzUtils.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr char Layout[] = "game/json/UI/System/level/level_passage.json";
constexpr float FigureScale = 1.6f;
constexpr int HintAction = 10080, SkipButtonTag = 2020;

// Who speaks, by the number in a line.
enum Speaker { Player = 2, FirstCompanion = 5, SecondCompanion = 13, PlayerToo = 89, PasserBy = 997 };

bool isPlayer(int speaker) { return speaker == Player || speaker == PlayerToo; }

// Letters, black screens and full pictures; the sample story has none, and their lines are passed over.
bool isSpecialLine(int speaker) { return speaker == 996 || speaker == 998 || speaker == 999; }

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
    for (const char* later : {"branches_01_layer", "story_branches_layer", "letter_layer", "profile_card_layer"})
        if (Node* node = layout->getSubNode(later)) node->setVisible(false);
    return true;
}

void Dialogue::initSceneJson(const std::string& path)
{
    PBase::initSceneJson(path);
    if (!messages_.empty()) background_ = messages_.front().backgroundFile;
    createBg();
    UILabelHelper::createLabel(need<QzLayer>("level_name_label"), TaskConfigHelper::getTaskFullName(levelId_));

    auto* texts = need<QzLayer>("dialogue_layer");
    texts->setY(texts->y() - 24);
    texts->setVisible(false);
    initMainCharacter();
    for (const char* companion : {"pet", "lancelot"}) need<QzSprite>(companion)->setVisible(false);
    for (const CharacterProfileTemplate& character : CharacterProfileTemplate::all())
        if (!character.jsonName.empty()) initSubCharacter(character.jsonName + "_layer");
    hideCharacters();
    hideDialogueFrame();

    // The skip button stays when the layout is hidden.
    skipButton_ = need<QzSprite>("skip_button");
    const Vec2 place = toNode(skipButton_->getPositionWorld());
    skipButton_->moveTo(this, skipButton_->zOrder() + 100);
    skipButton_->setPosition(place);
    skipButton_->setTag(SkipButtonTag);
    setDressUpButtonTouchEvents(skipButton_, [this](Node*, QzTouchEvent&) { onSkipButtonClick(); });

    tapHint_ = need<QzSprite>("tap_to_continue");
    tapHint_->setVisible(false);
}

void Dialogue::adaptOnResolution()
{
    const float higher = (m_visibleSize.height - 1363) / 2, wider = (m_visibleSize.width - 768) / 2;
    const auto move = [this](const char* name, float x, float y) {
        auto* node = need<Node>(name);
        node->setPosition(node->position() + Vec2{x, y});
    };
    move("top_blackbg", 0, higher);
    move("level_name", 0, higher - m_marginTop);
    move("back_button", -wider, higher - m_marginTop);
    move("buttom_blackbg", 0, -higher);
    move("dialogue_layer", 0, -higher);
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
    outfit.makeupType = player.getMakeup();
    outfit.hairType = player.getHair();
    outfit.dressType = player.getDress();

    mainModel_ = RoomModel::create();
    mainModel_->loadClothesSet(outfit, true, true);
    mainModel_->setIgnoresAnchor(false);
    mainModel_->setAnchor(0, 0);
    mainModel_->setScale(FigureScale);
    mainModel_->setPosition(place->boundingBox().origin() + Vec2{-165, -300});
    place->parent()->addChild(mainModel_, place->zOrder());
}

void Dialogue::initSubCharacter(const std::string& name)
{
    auto* layer = sceneJson()->getSubLayer(name);
    if (!layer) return;
    layer->setScale(FigureScale);
    layer->setZOrder(mainModel_->zOrder());
    const float wider = (m_visibleSize.width - 768) / 2;
    const Vec2 world{std::min(layer->getPositionWorld().x, 45.f) + wider, mainModel_->getPositionWorld().y};
    layer->setPositionWorld(world);
}

void Dialogue::hideDialogueFrame()
{
    for (const char* frame : {"passage_major_layer", "passage_other_layer", "passage_npc"})
        need<Node>(frame)->setVisible(false);
}

void Dialogue::hideCharacters()
{
    mainModel_->setVisible(false);
    for (const char* companion : {"pet", "lancelot"}) need<QzSprite>(companion)->setVisible(false);
    for (const CharacterProfileTemplate& character : CharacterProfileTemplate::all())
        if (QzLayer* layer = sceneJson()->getSubLayer(character.jsonName + "_layer")) layer->setVisible(false);
}

void Dialogue::playGameBgMusic()
{
    if (part_ == AfterLevel)
        AudioHelper::getInstance()->playGameBgMusic(ChapterConfigHelper::getChapterBgMusic(levelId_ / 100, false));
}

void Dialogue::onEntered()
{
    PBase::onEntered();
    sceneJson()->setEnabled(false, false);
    skipButton_->setEnabled(false, false);
    backgroundPicture_->sprite()->runAction(act::fadeTo(0.5f, 255));
    runAction(act::sequence({act::delay(0.6f), act::call([this] { showNextMessage(); }), act::delay(0.25f),
                             act::call([this] { skipButton_->setEnabled(true, false); })}));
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
    // Lines that only hold a place are passed over, each at most once.
    for (std::size_t passed = 0; messageIndex_ >= 0 && passed < messages_.size(); ++passed) {
        const DialogueMessage& line = messages_[messageIndex_];
        if (!line.key.empty() && !isSpecialLine(std::atoi(line.character.c_str()))) break;
        nextIndex();
    }
    if (messageIndex_ < 0) {
        if (part_ == BeforeLevel) return endDialogue();
        leave();
        return runActionDelay(0.25f, [this] { onBackButtonClick(); });
    }

    const DialogueMessage line = messages_[messageIndex_];
    if (line.backgroundFile != background_) return changeBackground(line);
    hideDialogueFrame();
    hideCharacters();
    showSpeaker(line);
    showName(line);
    playPlayerSound(line.soundId);
    showText(line);
    nextIndex();
}

void Dialogue::showSpeaker(const DialogueMessage& line)
{
    const int speaker = std::atoi(line.character.c_str());
    if (isPlayer(speaker)) {
        need<Node>("passage_major_layer")->setVisible(true);
        mainModel_->setVisible(true);
        if (!line.expressionFile.empty()) mainModel_->setModelDialogueExpression(line.expressionFile);
        return;
    }
    const CharacterProfileTemplate* character = CharacterProfileTemplate::find(line.character);
    if (speaker == PasserBy || !character) return need<Node>("passage_npc")->setVisible(true);

    need<Node>("passage_other_layer")->setVisible(true);
    QzSprite* face = nullptr;
    if (speaker == FirstCompanion || speaker == SecondCompanion) {
        face = need<QzSprite>(speaker == FirstCompanion ? "pet" : "lancelot");
        face->setVisible(true);
    } else if (QzLayer* layer = sceneJson()->getSubLayer(character->jsonName + "_layer")) {
        layer->setVisible(true);
        face = sceneJson()->getSubSprite(character->jsonName + "_expression");
    }
    if (face && !line.expressionFile.empty()) face->loadSpriteTexture(line.expressionFile, false, true);
}

void Dialogue::showName(const DialogueMessage& line)
{
    const int speaker = std::atoi(line.character.c_str());
    if (speaker == PasserBy) return;
    auto* place = need<QzLayer>(isPlayer(speaker) ? "passage_major_name_label" : "passage_other_name_label");
    const std::string& name = CharacterProfileTemplate::get(line.character).name;
    UILabelHelper::reloadLabelWithLayerTemplate(place, name.empty() ? " " : name);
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
    auto* texts = need<QzLayer>("dialogue_layer");
    texts->stopAllActions();
    texts->runAction(act::sequence({act::hide(), act::delay(0.1f), act::show(), act::delay(0.2f),
                                    act::call([this] { sceneJson()->setEnabled(true, false); })}));
}

void Dialogue::changeBackground(const DialogueMessage& line)
{
    constexpr float fade = 0.4f;
    background_ = line.backgroundFile;
    const Color4 veil = line.videoId == 1 ? Color4(0, 0, 0, 0) : Color4(255, 255, 255, 0);
    auto* cover = engine::create<ColorLayer>(veil);
    addChild(cover, skipButton_->zOrder() - 1);
    const float duration = line.videoId == 0 ? 0 : fade;
    cover->runAction(act::sequence({act::fadeTo(duration, 255), act::call([this] {
                                        createBg();
                                        backgroundPicture_->sprite()->setOpacity(255);
                                        showNextMessage();
                                    }),
                                    act::fadeTo(duration, 0), act::removeSelf()}));
}

void Dialogue::nextIndex()
{
    const int next = messages_[messageIndex_].nextStep;
    const auto line = std::ranges::find(messages_, std::to_string(next), &DialogueMessage::key);
    messageIndex_ = next > 0 && line != messages_.end() ? static_cast<int>(line - messages_.begin()) : Ended;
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
    sceneJson()->setEnabled(false, false);
    showNextMessage();
}

void Dialogue::onSkipButtonClick()
{
    if (!QzUtils::canClick("dialogue_skip", 1000)) return;
    playPlayerSound({});
    AudioHelper::getInstance()->playGameEffect("Common:button");
    stopAllActions();
    auto* texts = need<QzLayer>("dialogue_layer");
    texts->stopAllActions();
    texts->setVisible(false);
    skipped_ = true;
    part_ == BeforeLevel ? endDialogue() : onBackButtonClick();
}

void Dialogue::onBackButtonClick()
{
    playPlayerSound({});
    PBase::onBackButtonClick();
}
