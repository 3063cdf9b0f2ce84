/*
 * Builds the parts that the contest screens share: pictures cut from a contest's background, rows
 * of hearts, reward cells, tap areas and a scrolling column of blocks. Banner and scenery both go
 * through one cache of cut textures, and a part that isn't in it is added later, when it has been
 * cut. A ContestColumn is filled from the top down by its add methods, which keep count of the
 * height, and is then handed to a scroll area with putInto. Blocks have to be added before that,
 * because the height of the content is fixed there.
 */
#include "events/contests/ContestPieces.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/TextureClipHelper.h"
#include "config/tables/Contests.h"
#include "engine/animation/Action.h"
#include "engine/nodes/Clipping.h"
#include "framework/nodes/QzSprite.h"
#include "gxlib/GXModelTextureUpdateManager.h"

#include <algorithm>
#include <map>

namespace {

constexpr float BetweenBlocks = 15, BackgroundWidth = 1024;
// The z order for pictures that belong behind what the layout has already put into a node.
constexpr int BelowAll = -1;

std::string printed(const char* format, float number)
{
    char text[64];
    std::snprintf(text, sizeof text, format, static_cast<double>(number));
    return text;
}

// Themes come again, so a list shows the same few parts many times. One that is on screen isn't cut again.
Weak<Texture>& cutout(const std::string& file, const Rect& part)
{
    // The map holds its textures weakly: an entry stays, but it reads as null once no node uses
    // the texture, and the part is then cut anew. The file and all four numbers of the rectangle
    // make up the key.
    static std::map<std::tuple<std::string, float, float, float, float>, Weak<Texture>> known;
    return known[{file, part.x, part.y, part.width, part.height}];
}

void addCutout(Node* parent, Texture* part)
{
    auto* picture = create<Sprite>(part);
    picture->setAnchor(0, 0);
    parent->addChild(picture, BelowAll);
}

void putCutout(Node* parent, int contestId, const Rect& part)
{
    const std::string file = ContestHelper::getContestBackgroundPath(contestId);
    if (Texture* known = cutout(file, part)) return addCutout(parent, known);
    // The result may come after the screen has closed, so the parent is held weakly and checked. A
    // failed cut leaves the place as it was. Storing the texture and showing it happen in one
    // step.
    TextureClipHelper::cutInBackground(file, part, [=, parent = Weak(parent)](Texture* fresh) {
        if (fresh && parent) addCutout(parent, cutout(file, part) = fresh);
    });
}

NineSlice* stretched(const std::string& name, Size size)
{
    auto* picture = create<NineSlice>("game/ui/system/competition/" + name + ".png");
    picture->setAnchor(0, 0);
    picture->setContentSize(size);
    return picture;
}

Vec2 bannerCorner(int contestId)
{
    const CompetitionTemplate& contest = CompetitionTemplate::get(contestId);
    return {static_cast<float>(leadingInt(contest.bannerX)), static_cast<float>(leadingInt(contest.bannerY))};
}

} // namespace

std::string contestLayout(const std::string& name) { return "game/json/UI/System/competition/" + name + ".json"; }
std::string heartsText(float hearts) { return printed("%.2f", hearts); }
std::string tierText(const ContestHelper::Tier& tier) { return printed("%.1f", tier.hearts); }

// The mask is used twice: as the stencil that gives the banner its outline, and as a picture one
// step below the cutout, where it fills the window until that arrives. The frame goes in after the
// window on the same z order, so it lies over the edge.
void putBanner(Node* place, int contestId)
{
    const Size size = place->contentSize();
    auto* window = create<ClippingNode>(stretched("big_mask", size));
    window->setAlphaThreshold(0.5f);
    window->addChild(stretched("big_mask", size), BelowAll - 1);
    place->addChild(window, BelowAll);
    place->addChild(stretched("banner_frame", size), BelowAll);
    putCutout(window, contestId, {bannerCorner(contestId), size});
}

void putScenery(Node* place, int contestId)
{
    const Size size = place->contentSize();
    // Centred across the background: a place 640 wide starts at 192. Its top lies a third of its
    // height above the banner's, but not above the picture: with a height of 960, a banner at 500
    // gives 180 and one at 300 gives 0.
    const Vec2 corner{(BackgroundWidth - size.width) / 2, std::max(0.f, bannerCorner(contestId).y - size.height / 3)};
    putCutout(place, contestId, {corner, size});
}

// The sprite stays in the tree, hidden, as the mark for position, scale and z order, and keeps the
// present row as its user object. That is how a second call finds the old row and removes it. The
// sprite needs a parent, which takes the row.
void putHearts(QzSprite* place, float hearts, bool isCentred)
{
    if (auto* former = place->userObjectAs<Node>()) former->removeFromParent();
    QzLayer* row = ContestHelper::createContestScoreStarLayer(hearts, place);
    const Size size = row->contentSize();
    // The row's origin is its lower left corner, hence the shift by half its height. Centred at
    // 300, a row 120 wide begins at 240.
    row->setPosition(place->x() - (isCentred ? size.width / 2 : 0), place->y() - size.height / 2);
    place->parent()->addChild(row);
    place->setUserObject(row);
    place->setVisible(false);
}

void onAreaTap(QzLayer* area, std::function<void()> action, bool swallows)
{
    // The size is read now, so a layer that is resized later needs another call.
    area->setCustomizeTouchRect({{}, area->contentSize()}, true);
    area->setClickAble(true);
    onCellTap(area, std::move(action));
    area->setTouchSwallowsTouches(swallows);
}

// Gathers what all the outfits lack and asks for it in one go. With nothing missing, show runs
// before this returns, so the caller must be ready for it at once.
void whenDrawable(const std::vector<ClothesSet>& outfits, std::function<void()> show)
{
    std::vector<std::string> missing;
    for (const ClothesSet& outfit : outfits)
        for (const auto& [slot, itemId] : outfit.clothesMap()) RoomModel::checkItemMissRes(outfit, itemId, missing);
    if (missing.empty()) return show();
    gxlib::GXModelTextureUpdateManager::getInstance()->updateTextures(missing, std::move(show));
}

void showRewardCells(const LayoutPart& row, const RewardCells& names, const std::vector<ItemCount>& rewards,
                     PBase* scene)
{
    constexpr int NameLength = 3;
    for (std::size_t i = 0; i < 2; ++i) {
        const std::string number = "00" + std::to_string(i + 1);
        auto* cell = row.find<QzLayer>(names.cell + number);
        // Cells without a reward are hidden, and rewards after the second are not shown.
        cell->setVisible(i < rewards.size());
        if (i >= rewards.size()) continue;
        const ItemCount reward = rewards[i];
        PBase::initItemIcon(row.sprite(names.icon + number), reward.itemId);
        row.write(names.name + number,
                  reward.count > 1
                      ? std::to_string(reward.count)
                      : TextHelper::subLongString(ItemConfigHelper::getItemName(reward.itemId), NameLength));
        if (!scene) continue;
        // The reward is captured by value, as the caller's list may be gone by the time of the
        // tap. The scene is a bare pointer and must outlive the row.
        onCellTap(cell, [scene, reward] {
            scene->showItemDetail(reward.itemId, 1, PBase::ItemZ, PBase::PopsInCalmly, RibbonType::None,
                                  ButtonType::None);
        });
    }
}

// --- the column ---

ContestColumn::ContestColumn() : blocks_(create<QzLayer>()) {}

// Blocks hang downwards from 0. After one of 200, the next is placed at -215; if that is 300 high,
// the total becomes 530, with the gap after the last one included.
void ContestColumn::add(Node* block, float height)
{
    block->moveTo(blocks_);
    block->setPosition(0, -height_);
    height_ += height + BetweenBlocks;
}

void ContestColumn::addIntro(Screen& screen, int contestId)
{
    auto* place = screen.need<QzLayer>("intro_desp_label");
    const Node* text = putRichText(place, ContestHelper::getContestDescription(contestId), RichTextAlign::Left);
    // The label's y is below 0, so subtracting it adds the space above the text: 200 of text at
    // -40 make a block of 240.
    add(screen.need<QzLayer>("intro_layer"), text->contentSize().height - place->y());
}

std::vector<LayoutPart> ContestColumn::addRequirements(Screen& screen, int contestId,
                                                       const std::vector<DressLimitStruct>& requirements,
                                                       const std::function<void(int)>& onSearch)
{
    const std::string bonus = ContestHelper::getContestBonusRequirement(contestId).first;
    auto* icon = screen.need<QzSprite>("requirement_style");
    ContestHelper::loadBonusRequirementSprite(icon, bonus, screen.need<QzSprite>("requirement_tag"),
                                              screen.need<QzLayer>("tag_label"));
    if (icon->isVisible()) screen.write("requirement_style_label", ContestHelper::getBonusName(bonus));

    auto *block = screen.need<QzLayer>("requirement_layer"), *pattern = screen.need<QzLayer>("requirement_entry_layer");
    // Starts one row above the pattern, so that the first copy lands exactly on it. With a pattern
    // at -200 and 80 high, two rows stand at -200 and -280, and the block is 280 high.
    float bottom = pattern->y() + pattern->contentSize().height;
    std::vector<LayoutPart> rows;
    for (const DressLimitStruct& requirement : requirements) {
        const int index = static_cast<int>(rows.size());
        // This reference holds only until the next emplace_back, which can move the rows. The tap
        // handler therefore keeps the index, which is also the requirement's place in the list.
        const LayoutPart& row = rows.emplace_back(LayoutPart::copy(pattern, block));
        row.root()->setY(bottom -= pattern->contentSize().height);
        row.write("requirement_entry_name", requirement.text);
        row.write("requirement_entry_count", "x" + std::to_string(requirement.count));
        PBase::setDressUpButtonTouchEvents(row.sprite("requirement_entry_search_button"),
                                           [onSearch, index](Node*, QzTouchEvent&) { onSearch(index); });
    }
    add(block, -bottom);
    return rows;
}

void ContestColumn::putInto(Node* area, Node* arrow)
{
    auto* content = create<QzLayer>();
    content->setContentSize({area->contentSize().width, height_});
    // Lifts the origin of the blocks to the top edge of the content, so that everything hanging
    // below it falls inside.
    blocks_->setPosition(0, height_);
    content->addChild(blocks_);
    putScrolling(area, content, arrow);
}
