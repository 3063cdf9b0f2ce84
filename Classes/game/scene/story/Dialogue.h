#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/story/Envelope.h"
#include "Classes/game/util/levels/Dialogue.h"

#include <cstdlib>

namespace engine {
class RenderTarget;
}
class CusTomRichText;
class RoomModel;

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

    // Its scripted guides (SceneGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

private:
    // --- the screen ---
    bool isBossStory() const { return part_ == BeforeBoss || part_ == AfterBoss; }
    int firstKey() const { return std::atoi(messages_.front().key.c_str()); }
    void adaptOnResolution();
    std::string backgroundOf(int index) const; // of a line
    // The picture of the present background, or of the map that the player came from, softened.
    void createBg();
    void initMainCharacter();
    void initSubCharacter(const std::string& layer);
    void hideDialogueFrame();
    void hideCharacters();

    // --- lines ---
    void showNextMessage();
    // Lines that only hold a place, and choices that leave nothing to choose.
    void passEmptyMessages();
    void showSpeaker(const DialogueMessage& line);
    Node* figureOf(const DialogueMessage& line);
    void showName(const DialogueMessage& line);
    void showText(const DialogueMessage& line);
    // The story goes on behind black or white with another background.
    void changeBackground(const DialogueMessage& line);
    // The speakers and what is behind them.
    void showNormalDialogueComponent(bool visible);
    void hideTexts();
    void nextIndex();
    int indexOf(int key) const;
    void playPlayerSound(const std::string& key);
    void onDialogueClick();
    void onSkipButtonClick();

    // --- full pictures and black screens (DialoguePictures.cpp) ---
    void showCGMessage(const DialogueMessage& line);
    void showNextCGStep();
    void showCGText(const CGEntry& step);
    // Starts the picture's animations whose names begin like this, and says how long they take.
    float playCGAnimations(const std::string& prefix);
    void showCGFingerTip();
    void showCGComponent(bool visible);
    // Where the last one stood; the first one in the middle.
    void showOverlayText(const std::string& text, float margins);
    void stopAllCGSound();
    void showBlackBgMessage(const DialogueMessage& line);

    // --- letters, profile cards and choices (DialogueCards.cpp) ---
    void showEnvelopeMessage(const DialogueMessage& line);
    void initProfileCard(const DialogueMessage& line);
    void hideProfileCard();
    void showBranchSelection();
    void onBranchClick(int option);

    // --- the end of a story before a level (DialogueEnd.cpp) ---
    void endDialogue();
    void enterDressingRoom();
    void clearStoryLevel();

    static constexpr int Ended = -1;    // instead of a line
    static constexpr int Choosing = -1; // instead of the next line's key

    int part_ = BeforeLevel, levelId_ = 0;
    std::vector<DialogueMessage> messages_;
    int messageIndex_ = 0;
    std::string background_, voiceKey_, speaker_;
    bool skipped_ = false;
    Ref<RenderTarget> backgroundPicture_;
    RoomModel* mainModel_ = nullptr;     // child
    QzSprite* skipButton_ = nullptr;     // child
    QzSprite* tapHint_ = nullptr;        // of the layout
    CusTomRichText* richText_ = nullptr; // child

    QzLayerJson* cgLayer_ = nullptr; // child
    std::vector<CGEntry> cgSteps_;
    std::size_t cgStep_ = 0;
    std::vector<std::string> cgVoiceKeys_;
    Label* overlayText_ = nullptr;    // child, over full pictures and black
    Ref<Envelope> envelope_;          // the last letter
    bool profileCardPending_ = false; // so that a quick tap doesn't take it away unread
    Vec2 profileCardPlace_;
};
