#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "events/contests/ContestHelper.h"

#include <functional>
#include <string>
#include <vector>

class PBase;
class Screen;

// What several screens of the contests show.

// "competition_main" as the path of that layout.
std::string contestLayout(const std::string& name);
// "4.50"
std::string heartsText(float hearts);

// Fill a node with a part of the contest's background, when that has been read: its banner in a round frame, or the
// scenery around that.
void putBanner(Node* place, int contestId);
void putScenery(Node* place, int contestId);

// A row of hearts begins where the sprite stands, or has its middle there. It takes the place of the sprite and of an
// earlier row.
void putHearts(QzSprite* place, float hearts, bool isCentred = false);

// The whole layer takes taps, whatever it holds. A list switches those of its rows off, so call it when that is made.
void onAreaTap(QzLayer* area, std::function<void()> action, bool swallows = true);

// Runs when the pictures of these outfits are on the device, or can't be had.
void whenDrawable(const std::vector<ClothesSet>& outfits, std::function<void()> show);

// A row with up to two rewards. Its cells and their parts have these names, with "001" and "002" behind them.
struct RewardCells {
    std::string cell, icon, name;
};
// With a scene, a tap shows the item there.
void showRewardCells(const LayoutPart& row, const RewardCells& names, const std::vector<ItemCount>& rewards,
                     PBase* scene = nullptr);
// "4.5"
std::string tierText(const ContestHelper::Tier& tier);

// Blocks that scroll together, one below the other. Each is a layer whose parts hang below its origin.
class ContestColumn {
public:
    ContestColumn();
    void add(Node* block, float height);
    // The two blocks of competition/details.part. Gives the rows of the requirements.
    void addIntro(Screen& screen, int contestId);
    std::vector<LayoutPart> addRequirements(Screen& screen, int contestId,
                                            const std::vector<DressLimitStruct>& requirements,
                                            const std::function<void(int index)>& onSearch);
    // The arrow, if there is one, says that there is more below.
    void putInto(Node* area, Node* arrow = nullptr);

private:
    Ref<QzLayer> blocks_;
    float height_ = 0;
};
