#pragma once

#include "Classes/common/PBase.h"
#include "Classes/game/util/Dialogue.h"

namespace engine {
class RenderTarget;
}
class CusTomRichText;
class RoomModel;
struct LevelResultRecord;

// The story of a level: one line after the other, with its speaker, until the dressing room opens or the way goes back.
// A tap shows the next line.
class Dialogue : public PBase {
public:
    enum Part { BeforeLevel = 1, AfterLevel, BeforeBoss, AfterBoss };

    bool init(int part, int levelId);
    GameNumber getGameNumber() const override { return GameNumber::Dialogue; }
    void initSceneJson(const std::string& path) override;
    void playGameBgMusic() override;
    void onBackButtonClick() override;
    bool comesBackThroughLoading() const override { return part_ == AfterLevel; }

    void onEntered() override;
    void onLeave() override;

private:
    // --- the screen ---
    void adaptOnResolution();
    // The picture of the present background, or of the map that the player came from, softened.
    void createBg();
    void initMainCharacter();
    void initSubCharacter(const std::string& layer);
    void hideDialogueFrame();
    void hideCharacters();

    // --- lines ---
    void showNextMessage();
    void showSpeaker(const DialogueMessage& line);
    void showName(const DialogueMessage& line);
    void showText(const DialogueMessage& line);
    // The story goes on behind black or white with another background.
    void changeBackground(const DialogueMessage& line);
    void nextIndex();
    void playPlayerSound(const std::string& key);
    void onDialogueClick();
    void onSkipButtonClick();

    // --- the end of a story before a level (DialogueEnd.cpp) ---
    void endDialogue();
    void enterDressingRoom();
    void clearStoryLevel();
    void onStageClearCallback(int code, const Json* data);
    void book(LevelResultRecord& result, int staminaCost, int diamonds);
    void showRewards(const LevelResultRecord& result, int diamonds, int stamina);

    static constexpr int Ended = -1, Choosing = -2;

    int part_ = BeforeLevel, levelId_ = 0;
    std::vector<DialogueMessage> messages_;
    int messageIndex_ = 0;
    std::string background_, voiceKey_;
    bool skipped_ = false;
    Ref<RenderTarget> backgroundPicture_;
    RoomModel* mainModel_ = nullptr;     // child
    QzSprite* skipButton_ = nullptr;     // child
    QzSprite* tapHint_ = nullptr;        // of the layout
    CusTomRichText* richText_ = nullptr; // child
    Vec2 tapHintPlace_;
};
