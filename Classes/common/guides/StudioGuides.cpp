// The scripted guides of the studios.

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/store/ItemAccess.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/scene/studios/DesignStudio.h"
#include "Classes/game/scene/studios/DyeingStudio.h"
#include "Classes/game/scene/studios/SyntheticDrawStudio.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "config/StudioRules.h"
#include "config/tables/Studios.h"

using namespace guides;

namespace {

using Script = std::vector<Step>;

constexpr Finger Aside{{15, -15}}, Slow{.time = 0.6f};

// Of the popup that the step opens.
Step takeSamples(PBase* studio, const char* textId, Deed offer)
{
    // offer runs first and opens the popup, and only then is button 1 looked for in it. An offer
    // that opens no PopupDialog leaves the finger without a target.
    return pointAt(inDialog<PopupDialog>(studio, &PopupDialog::getButtonByIndex, 1), {{45, -15}})
        .first(std::move(offer))
        .after(0.7f)
        .deafFor(0.95f)
        .saying(textId);
}

// --- designing ---

Target tabOf(DesignStudio* studio, const char* kind)
{
    return [=] { return studio->getDesignCategoryBtn(kind); };
}

Script designStudioGuide(DesignStudio* studio)
{
    // Taps on the detail's panel don't close it, only taps beside it. If no panel is found, any
    // tap counts, so the guide can't get stuck on it.
    const auto isBesideDetail = [studio](Vec2 point) {
        QzBase* panel = partOf(openDialog<ItemDetail>(studio), "content_panel");
        return !panel || !boxOf(panel).contains(point);
    };
    // The make button's step lasts until the making is done, because the next step needs the
    // detail of the finished item to close.
    return {
        say("300060").after(0.25f),
        pointAt(tabOf(studio, "dress")).glittering(),
        pointAt([studio] { return studio->getDesignDressBtn(std::to_string(FirstRecipe)); })
            .after(0.25f)
            .glittering(Sparkle)
            .saying("300061", {360, 200}, Vec2{340, 200}),
        pointAt([studio] { return studio->getDesignMakeBtn(); })
            .after(0.25f)
            .glittering()
            .saying("300062", {-220, -220}, Vec2{-200, -200})
            .untilDone(),
        closeDetails(studio).takingTaps(isBesideDetail).deafFor(0.7f),
        say("300063"),
        say("300055").after(0.7f),
        run([studio] { finish(studio, nullptr, {"design_studio"}); }),
    };
}

Step askForMaterial(DesignStudio* studio, const char* frame, float rotation)
{
    // The finger's turn is left to the caller because the frames differ: the first material uses
    // 0, the second 80.
    return pointAt(nodeOf(studio, frame), {.rotation = rotation, .stroke = {-5, 15}, .time = 0.6f}).pausing(0.7f);
}

// The button is looked up by the enum's number as text. It exists only while ItemAccess is open,
// so askForMaterial has to come before any step that uses this target.
Target wayToLevel(DesignStudio* studio)
{
    return inDialog<ItemAccess>(studio, &ItemAccess::getAccessBtn,
                                std::to_string(static_cast<int>(ItemBaseAccess::LevelReward1)));
}

// The map's guide of this name goes on.
Step goToLevel(DesignStudio* studio, const char* name)
{
    // Handed over under ChapterMap, not Room, since the way leads to the map. The name is
    // "make_item" or "Repeat", depending on the guide that led here.
    return pointAt(wayToLevel(studio), Slow).untilDone([name] { handOver(GameNumber::ChapterMap, name); });
}

Script makeItemGuide(DesignStudio* studio)
{
    // The way to the level is shown twice, first framed with its text for reading, then with the
    // finger for pressing.
    return {
        lookAt(nodeOf(studio, "material_layer")).framed().saying("300079", {-100, -340}).deafFor(0),
        askForMaterial(studio, "material_frame001", 0),
        lookAt(wayToLevel(studio)).framed().saying("300080", {-100, -250}).deafFor(0),
        goToLevel(studio, "make_item"),
    };
}

Script swimwearGuide(DesignStudio* studio)
{
    // Puts the arrow at the middle of the row's bottom edge: a row from x 100 to 300 with its
    // bottom at 400 gets it at (200, 400).
    const auto pointFromBelow = [](GuideLayer& layer, const Rect& row) {
        layer.showArrowSprite({row.center().x, row.bottom()}, -30);
    };
    return {
        lookAt(tabOf(studio, "top")).after(0.25f).glittering().framed().saying("300078", {70, 175}, Vec2{50, 155}),
        pointAt(tabOf(studio, "top"), Slow).after(0.25f).glittering(),
        lookAt(nodeOf(studio, "material_layer002"))
            .drawing(pointFromBelow)
            .saying("300079", {-90, -260}, Vec2{-70, -240}),
        askForMaterial(studio, "material_frame002", 80).glittering(),
        goToLevel(studio, "Repeat").glittering().saying("300080", {-70, -230}, Vec2{-50, -210}),
    };
}

} // namespace

void DesignStudio::checkGuideLayerStatus()
{
    // A player new to designing gets the basics first, and in that case neither handed-over guide
    // is even asked for.
    if (isNewToDesigning()) return begin(this, "Design_Studio", 11);
    if (takeOver(GameNumber::DesignStudio, "Swimwear")) return begin(this, "Swimwear", 5);
    // The number is Room although this is the design studio, because goThere in the room's guides
    // hands over under Room wherever it leads. Swimwear is handed over under DesignStudio instead.
    if (takeOver(GameNumber::Room, "make_item")) begin(this, "make_item", 10);
}

void DesignStudio::showGuideLayer()
{
    // The names must match those given to begin above, letter for letter, capitals included.
    if (isInGuide(this, "Design_Studio")) return play(this, designStudioGuide(this));
    if (isInGuide(this, "Swimwear")) return play(this, swimwearGuide(this));
    if (isInGuide(this, "make_item")) play(this, makeItemGuide(this));
}

// --- exchanging ---

void SyntheticDrawStudio::checkGuideLayerStatus()
{
    // What counts is whether an exchange was made, not whether the guide was seen, which fits the
    // nullptr passed to finish below.
    if (!hasDone(Done::Exchange) && isPassed(301)) begin(this, "SyntheticDraw_Studio", 10);
}

void SyntheticDrawStudio::showGuideLayer()
{
    const auto offer = [this] { createClaimResolveItem("310007"); };
    // The order follows the use of the studio: choose a box, see what it yields, take the samples,
    // then fill and exchange. Filling comes after takeSamples so that there is something to fill
    // with. Each closeDetails clears the detail left by the step before it.
    play(this, {
                   say("300100").after(0.25f),
                   pointAt([this] { return getResolveBoxBtn("2"); }, Aside).after(0.25f).saying("300112").pausing(0.5f),
                   lookAt(nodeOf(this, "drop_layer")).after(0.25f).framed(20).saying("300101"),
                   takeSamples(this, "300113", offer),
                   closeDetails(this),
                   pointAt([this] { return fillButton_; }, Aside).after(0.25f).saying("300102").pausing(0.5f),
                   lookAt(nodeOf(this, "item_layer")).after(0.25f).framed(20).saying("300103"),
                   pointAt([this] { return exchangeButton_; }, Aside).after(0.25f).saying("300104").untilDone(),
                   closeDetails(this),
                   say("300105").after(0.25f).then([this] {
                       // With nullptr, no finished name is given; the two names in braces go along
                       // separately.
                       finish(this, nullptr, {"syntheticdraw_studio", "synthetic"});
                   }),
               });
}

// --- dyeing ---

void DyeingStudio::checkGuideLayerStatus()
{
    if (!hasDone(Done::Dyeing) && isPassed(404)) begin(this, "Dyeing_Studio", 10);
}

void DyeingStudio::showGuideLayer()
{
    // The samples are the guide colour's materials with one pair of the guide's shoes put in
    // front: materials {A, 2} and {B, 1} become {shoes, 1}, {A, 2}, {B, 1}. showSamples is passed
    // along as a callback for the same colour and shoes.
    const auto offer = [this] {
        std::vector<ItemCount> samples = studio_rules::materialsOf(DyeingTemplate::get(GuideColor));
        samples.insert(samples.begin(), {GuideShoes, 1});
        offerSamples(samples, [this] { showSamples(GuideColor, GuideShoes); });
    };
    // The shoes are chosen through chooseDress before the samples are offered, and the dye
    // button's step comes last because dyeing needs both. That step lasts until the dyeing is
    // done.
    play(this, {
                   say("300106").after(0.25f),
                   pointAt([this] { return getCategoryBtn("shoes"); }, Aside)
                       .after(0.25f)
                       .framed()
                       .saying("300107")
                       .pausing(0.5f),
                   pointAt([this] { return getDyeItem(std::to_string(GuideShoes)); }, Aside)
                       .after(0.05f)
                       .doing([this] { chooseDress(GuideShoes); })
                       .pausing(0.2f),
                   lookAt(nodeOf(this, "guide_rect_layer")).after(0.25f).framed().saying("300108").pausing(0.3f),
                   takeSamples(this, "300109", offer),
                   closeDetails(this),
                   pointAt([this] { return getDyeBtn(); }, Aside).after(0.25f).untilDone(),
                   say("300110").after(0.2f).then([this] { finish(this, nullptr, {"dyeing_studio"}); }),
               });
}
