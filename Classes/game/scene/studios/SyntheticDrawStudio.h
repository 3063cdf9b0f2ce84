#pragma once

#include "Classes/game/scene/studios/StudioScene.h"
#include "Classes/game/util/studios/ExchangeSlots.h"

struct SyntheticDrawTemplate;

// The exchange studio: five spare pieces for a draw from a chest. It shows the list of chests, or one chest with its
// slots and the pieces that fit them.
class SyntheticDrawStudio : public StudioScene {
public:
    bool init();
    GameNumber getGameNumber() const override { return GameNumber::SyntheticDrawStudio; }

    // The list stays for a chest that is locked or isn't there.
    void setSyntheticDrawLayerViewByTreasureChestId(int chestId);
    // Empties the slots, and lists the spare pieces with so many stars.
    void refreshGoodsItemPanel(int star);
    // From the first pieces of the grid.
    void randomAddGoodsItem();

    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    void onBackButtonClick() override;
    void onEnter() override;
    void onLeave() override;

    // For guides; null for what isn't there.
    QzBase* getResolveItem(const std::string&) const;
    QzBase* getResolveSureBtn() const;
    QzBase* getResolveItemLayer();
    QzBase* getDesignRequirmentLayer();
    QzBase* getResolveBoxBtn(const std::string& number) const;
    // Gives her five samples of the piece.
    QzBase* createClaimResolveItem(const std::string& itemId);
    // Its scripted guides (StudioGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

    // The one opened last; 0 before the first.
    // Nothing in the game calls this.
    int getCurOpeTreasureChestId() const { return chestId_; }

private:
    void initChangeChestsLayer();
    void showChestList(bool shown);
    void setDropScrollLayerView(const SyntheticDrawTemplate& chest);

    void markItem(GoodsItem& cell) override;
    void onItemClick(GoodsItem& cell, bool) override;
    void refreshCounts() override;
    // Those of which she still has a spare copy.
    void putIntoSlots(const std::vector<int>& pieces);
    // Pieces from this slot on have just come.
    void showSlots(std::size_t firstNew);

    void onSyntheticDrawReq();
    void exchange(int chestId, const std::vector<int>& pieces);
    // The server doesn't know of them. While she has them an exchange is the guide's, and takes nothing else.
    void lendSamples(const ItemCount& samples);
    void addSamples();
    void takeSamplesBack();

    ExchangeSlots slots_;
    ItemCount samples_{};
    int ownedWithSamples_ = 0;
    int chestId_ = 0, star_ = 0;
    TextButton *fillButton_ = nullptr, *exchangeButton_ = nullptr; // children
};
