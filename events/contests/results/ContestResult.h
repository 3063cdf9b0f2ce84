#pragma once

#include "Classes/game/util/state/ContestData.h"
#include "events/contests/ContestScene.h"
#include "mail/MailBase.h"

#include <optional>
#include <vector>

class ContestResultScroll;
class LabelScale9Layer;
class LookPiecesList;
class RoomModel;

// A closed contest: how the player did, and the rankings of her friends and of everybody. A figure beside them wears
// the entry that is chosen. A result that she sees for the first time comes step by step, and then its reward is
// claimed.
class ContestResult : public ContestScene {
public:
    enum EnterType : int { FromMail, FromRanking };
    enum Tab { ResultTab, FriendsTab, HighRankTab };

    GameNumber getGameNumber() const override { return GameNumber::ContestResult; }
    bool init(int contestId, int enterType);

    // For guides.
    QzBase* getScoreLayer() { return need<QzLayer>("score_layer"); }

    void onEntered() override;
    void playGameBgMusic() override;
    void onShareLayerBefore(Node* node) override;
    void onShareLayerClosed(Node* node) override;
    void initShareBonusButton() override { refrishShareReward(); }

private:
    void adaptOnResolution();
    void initTabLayers();
    void onTabBtnEvent(Tab tab);
    // A tap first ends the animation, or closes the list of clothes. True when it did.
    bool interrupt();
    void changeTabView(Tab tab);
    void showFrameOf(Tab tab);
    void onShareBtnClicked();

    // --- the figure ---
    void initShowLayer();
    // Player 0 is she herself.
    void showLook(const ClothesSet& look, const std::string& name, int playerCode);
    void showOwnLook();
    void onSelectDressBtnClicked();
    void showClothesList(bool isShown);

    // --- her result (ContestResultScore.cpp) ---
    void initResultLayer();
    void initRewardDetailLayer();
    void showResult();
    void playResult();
    void setResultView();
    void setTotalStar(float hearts);
    void onGetRewardReq();

    // --- rankings (ContestResultRankings.cpp) ---
    void showWorldRanking();
    void showFriendRanking();
    std::optional<RankEntity> ownEntry() const;
    void initSelfRankItemLayer();
    void setRankLayerView(const ContestData::Ranking& ranking);
    // -1 is her own entry where the list lacks it.
    void chooseRow(int index);

    int contestId_ = 0;
    Ref<ContestMail> mail_; // null when she hasn't taken part
    float totalScore_ = 0;
    Tab tab_ = ResultTab;
    bool isResultShown_ = false, isPlaying_ = false;
    std::vector<Node*> rewardRows_; // all of these are in the layout

    RoomModel* figure_ = nullptr;
    LabelScale9Layer* namePlate_ = nullptr;
    LookPiecesList* clothesList_ = nullptr;
    std::optional<ClothesSet> shownLook_;
    int shownPlayerCode_ = 0;

    ContestResultScroll* rankScroll_ = nullptr;
    int ownRow_ = -1;
};
