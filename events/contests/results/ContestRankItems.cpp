/*
 * Builds the two kinds of entries in the world ranking, the large pages and the rows below. A page
 * starts with scenery and a loading text. Once loadModel finds enough entries it picks some at
 * random, waits until their outfits can be drawn, and has draw turn the dressed figures into a
 * single picture behind the captions. Until then, or if something is lacking, the loading text
 * stays. A row is simpler: it fills in banner, title, closing date and her own score when its view
 * is needed.
 */
#include "events/contests/results/ContestRankItems.h"

#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigLanguageSetting.h"
#include "engine/core/Lookup.h"
#include "engine/core/Random.h"
#include "engine/nodes/RenderTarget.h"
#include "events/contests/ContestPieces.h"
#include "framework/layouts/QzLayerJson.h"
#include "mail/MailManager.h"

#include <algorithm>
#include <chrono>
#include <numeric>

namespace {

constexpr int MostShown = 50;
// The picture of the figures lies behind the captions, and the loading text in front of both.
enum ZOrder { Figures = 1, Captions, Loading };

// Where a figure stands on the stage, and what its captions are called.
struct Place {
    std::string model, info, name, rank, suffix, crown;
    bool isMirrored = false;
};

// The better ones first.
std::vector<Place> placesFor(int figures)
{
    // Names in the layouts for two and three figures follow from that of the model: model004 has
    // model004_info_layer, model004_crown and so on. The layout for one figure has names of its
    // own, so they are spelled out below.
    const auto place = [](const std::string& model, bool isMirrored = false) {
        return Place{model,
                     model + "_info_layer",
                     model + "_name_label",
                     model + "_rank001_label",
                     model + "_rank002_add_label",
                     model + "_crown",
                     isMirrored};
    };
    if (figures == 1)
        return {{"model001", "pic00_title_bg", "pic001_player_label", "pic001_rank_label", "pic001_rank_add_label",
                 "pic001_crown"}};
    if (figures == 2) return {place("model002", true), place("model003")};
    return {place("model004"), place("model005", true), place("model006")};
}

void showCaptions(const LayoutPart& captions, const Place& place, const RankEntity& entry)
{
    // Ranks after the third have an empty path. The crown is then hidden, and no picture is loaded
    // for it.
    const std::string crown = ContestRankTopItem::getTopViewContestCrownPath(entry.rank);
    captions.show(place.info, true);
    captions.write(place.name, entry.getViewName());
    captions.write(place.rank, std::to_string(entry.rank));
    captions.write(place.suffix, TextHelper::getNumberRankSuffix(entry.rank));
    captions.show(place.crown, !crown.empty());
    if (!crown.empty()) captions.showPicture(place.crown, crown);
}

} // namespace

// --- a page ---

bool ContestRankTopItem::init(QzLayer* pictureLayer, int contestId, Size size, int figures)
{
    constexpr UILabelConfig LoadingStyle = 9008;
    if (!QzLayer::init()) return false;
    contestId_ = contestId;
    figures_ = figures;
    setContentSize(size);
    putScenery(this, contestId);
    captions_ = pictureLayer;
    // From here on the caption layer is a child of the page and moves with it, so it can't serve a
    // second page.
    captions_->moveTo(this, Captions);
    captions_->useAnchor(0.5f, 0.5f);
    captions_->setPosition(size.width / 2, size.height / 2);

    const std::string text = TextHelper::translateEntryById("1905");
    loading_ = LabelScale9Layer::create("game/ui/kit/shade.png", text, LoadingStyle, {30, 16});
    loading_->useAnchor(0.5f, 0.5f);
    loading_->setPosition(captions_->position());
    addChild(loading_, Loading);
    // The lambda keeps its own counter, and the text runs through one, two, three and no dots.
    // Overflow does no harm, since the range of an unsigned is a multiple of four.
    schedule(
        "loading",
        [this, text, dots = 0u](float) mutable { loading_->setLabelText(text + std::string(++dots % 4, '.')); }, 0.6f);
    return true;
}

void ContestRankTopItem::loadModel()
{
    const auto* ranking = lookUp(GameManager::getInstance()->contestData.getContestResultRankData(), contestId_);
    const int entries = ranking ? std::min(static_cast<int>(ranking->size()), MostShown) : 0;
    // One figure fewer than planned is accepted, but never none: a page for three needs two
    // entries, a page for two or one needs one. A return here leaves the loading text running.
    if (entries < std::max(1, figures_ - 1)) return;
    std::vector<int> picked = getTopViewContestRandomRanks(figures_, entries);
    // Sorting puts the picks back into the order of the ranking: {17, 3, 40} becomes {3, 17, 40},
    // and the first place on the stage goes to entry 3.
    std::ranges::sort(picked);
    ContestData::Ranking shown;
    std::vector<ClothesSet> outfits;
    // emplace_back returns the new element, so both lists are filled in the same order.
    for (const int index : picked) outfits.push_back(shown.emplace_back((*ranking)[index])->contestClothesSet);
    // The page may be gone by the time the outfits are ready, hence the weak pointer. Drawing is
    // left to the page's scheduler, so it doesn't happen inside the callback.
    const auto drawSoon = [page = Weak(this), shown] {
        if (page)
            page->scheduleOnce(
                "model", [page, shown](float) { page->draw(shown); }, 0);
    };
    whenDrawable(outfits, drawSoon);
}

// The figures become one picture, and are not kept.
void ContestRankTopItem::draw(const ContestData::Ranking& shown)
{
    QzLayerJson* layout = QzLayerJson::create(contestLayout("competition_rank_pic"));
    Node* stage = layout ? layout->getSubNode("info_layer") : nullptr;
    auto* target = create<RenderTarget>(static_cast<int>(contentSize().width), static_cast<int>(contentSize().height));
    if (!stage || !target) return;
    const LayoutPart captions(captions_);
    const std::vector<Place> places = placesFor(figures_);
    // There are never more entries than places, as loadModel draws at most figures_ of them. With
    // two entries on a page for three, model006 stays empty and its captions aren't touched.
    for (std::size_t i = 0; i < shown.size(); ++i) {
        RoomModel* figure = RoomModel::create();
        figure->loadClothesSet(shown[i]->contestClothesSet, true, false);
        figure->setFlippedX(places[i].isMirrored);
        stage->findByName(places[i].model)->addChild(figure);
        showCaptions(captions, places[i], *shown[i]);
    }
    const std::string picture = "pic00" + std::to_string(figures_);
    captions.show(picture + "_title_bg", true);
    captions.write(picture + "_competition_label", getTopViewContestName(ContestHelper::getContestName(contestId_)));

    // Centred across the page and standing on its lower edge. A stage 800 wide on a page of 1000
    // starts at 100.
    stage->setPosition((contentSize().width - stage->contentSize().width) / 2, 0);
    // The stage is never added to the page. It is drawn once into the target, between begin and
    // end, and only the texture is used afterwards.
    target->begin();
    target->drawNode(stage);
    target->end();
    auto* figures = create<Sprite>(target->texture());
    // The texture of the target is upside down, so the sprite turns it over.
    figures->setFlippedY(true);
    figures->setPosition(captions_->position());
    addChild(figures, Figures);
    // Hiding the label alone would leave the timer writing dots into it.
    unschedule("loading");
    loading_->setVisible(false);
    // Not at once: the stage and its figures still exist here, and their textures would count as
    // used.
    runActionDelay(0.1f, [] { CustomTextureManager::getInstance()->removeUnusedTextures(); });
}

std::string ContestRankTopItem::getTopViewContestName(std::string name)
{
    // Only language 0 gets capitals, and of its letters only a to z. Other bytes stay as they are,
    // so characters of several bytes aren't damaged.
    if (ConfigLanguageSetting::instance()->getCurLanguage() != 0) return name;
    for (char& letter : name)
        if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';
    return name;
}

std::string ContestRankTopItem::getTopViewContestCrownPath(int rank)
{
    return rank >= 1 && rank <= 3 ? "game/ui/system/competition/rank/crown00" + std::to_string(rank) + ".png" : "";
}

// A shuffle that stops after the numbers needed. For two out of five, drawing position 3 turns 0 1
// 2 3 4 into 3 1 2 0 4. Drawing 3 again swaps 1 and 0, and the result is 3, 0. What has been drawn
// lies before i and can't come up again. If n is zero or less the result is empty, and if count
// reaches n it is a full permutation.
std::vector<int> ContestRankTopItem::getTopViewContestRandomRanks(int count, int n)
{
    std::vector<int> pool(std::max(n, 0));
    std::iota(pool.begin(), pool.end(), 0);
    const int drawn = std::clamp(count, 0, static_cast<int>(pool.size()));
    for (int i = 0; i < drawn; ++i) std::swap(pool[i], pool[Random::between(i, n - 1)]);
    pool.resize(drawn);
    return pool;
}

// --- a row ---

bool ContestRankBlockItem::init(QzLayer* model, int contestId)
{
    if (!LazyRow::init(model)) return false;
    contestId_ = contestId;
    setName("contest_" + std::to_string(contestId));
    return true;
}

void ContestRankBlockItem::fillView()
{
    putBanner(parts().find("intro_entry_scene"), contestId_);
    parts().write("intro_entry_title_label", ContestHelper::getContestName(contestId_));
    parts().write("end_limit_label", getEndTime());
    // Null if there is no such mail, and then the part with her score is hidden and not written.
    const auto* mail = dynamic_cast<ContestMail*>(MailManager::getInstance()->getMail(contestId_, MailBase::Contest));
    parts().show("mine_rank_layer", mail);
    if (mail)
        parts().write("mine_result_label",
                      heartsText(ContestHelper::getContestPlayerScore(mail->vote, mail->para, mail->unworn)));
}

std::string ContestRankBlockItem::getEndTime() const
{
    using namespace std::chrono;
    // Months count from 1, so January is text 1750 and December 1761.
    constexpr int BeforeJanuary = 1749;
    // Cut down to whole days in UTC, so the date can differ from the one on her own clock.
    const year_month_day date(floor<days>(sys_seconds(seconds(ContestHelper::getContestCloseTime(contestId_)))));
    const int dayOfMonth = static_cast<int>(unsigned{date.day()});
    return TextHelper::translateEntryById("1748") + ' ' +
           TextHelper::translateEntryById(BeforeJanuary + static_cast<int>(unsigned{date.month()})) +
           std::to_string(dayOfMonth) + TextHelper::getNumberRankSuffix(dayOfMonth);
}
