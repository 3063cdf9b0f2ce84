#pragma once

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/RoomBase.h"

#include <optional>

class NaiveRichText;

// The dressing room without a level. The player makes her look the picture that others see of her, writes a greeting,
// shares a picture and keeps outfits in boxes. The lookbook sends her here to dress the model of a post.
//
// Without a RoomCommand she wears her saved look.
class FreeDressRoom : public RoomBase {
public:
    // A command names it in the place of a level.
    enum class Mode { Free = 0, BackFromEditor = 998, ForLookBook = 999 };

    bool init();
    GameNumber getGameNumber() const override { return GameNumber::FreeDressRoom; }

    QzLayerJson* getRoomLayout() const override { return m_pRoomLayout; }
    // It lasts for this visit, unless she saves the look.
    int roomBackground() override { return m_roomBgId; }
    void playGameBgMusic() override;

    void changeToExecuteEnterCommon() override;
    void executeEnterCommand() override;
    void updateEnterCommand(int hint) override;
    void onEntered() override;
    void onLeave() override;
    void onBackButtonClick() override;

    void onClearButtonClicked() override;
    void onOutfitEntryClicked(RoomScrollItem* entry) override;
    void onChangeScrollType(RoomScrollType former, RoomScrollType kind) override;

    // --- sharing (FreeDressRoomShare.cpp) ---

    void initShareBonusButton() override { refrishShareReward(); }
    void onShareLayerBefore(Node* node) override;
    void onShareLayerClosed(Node* node) override;

protected:
    void setRoomBackground(int itemId) override { m_roomBgId = itemId; }
    std::vector<Node*> controls() override;

private:
    bool initRoomMenu();
    void initButtons();
    void adaptOnResolution();
    void arriveInSavedLook();
    void showLookBookMode();

    void onSaveButtonClick();
    void goToEditor(Mode onReturn);
    void takeShortcut(GameNumber scene, SceneEnterCommand* command);

    void onCustomOutfitButtonClick();
    // Its name stands above the figure.
    void chooseBox(std::optional<int> box);
    void renameChosenBox();

    void onShareButtonClick();

    // --- the greeting (FreeDressRoomGreeting.cpp) ---

    void initGreetingButtons();
    void initGreeting();
    void onGreetingExpandButtonClick();
    void onGreetingCollapseButtonClick();
    void onGreetingLayerClick();
    void setGreetingStr(const std::string& text);

    QzLayerJson* m_pRoomLayout = nullptr;                                                            // hidden child
    TextButton *m_pSaveButton = nullptr, *m_pCustomOutfitButton = nullptr, *m_pDoneButton = nullptr; // in the layout
    NaiveRichText* m_pGreetingText = nullptr;
    std::vector<Ref<Node>> m_hiddenForPicture;

    Mode m_mode = Mode::Free;
    int m_roomBgId = DefaultBackground;
    std::optional<int> m_chosenBox;
    bool m_isAvatarSet = false, m_isGreetingChanged = false; // during this visit

    // For the lookbook's editor.
    int m_eventId = 0, m_cardTemplateId = 0;
    Ref<SceneEnterCommand> m_followUpCommand;
};
