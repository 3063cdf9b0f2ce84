/*
 * Shows what a pool can give, as a scrolling dialog of titles and cards. The dialog asks for the
 * pool's groups and turns each into one title row and as many card rows as its entries need. The
 * rows take their data in init and write it to their nodes in fillView, through parts(). The
 * pool's rate-up state is read once and handed down to the card rows, which mark entries by it.
 */
#include "Classes/game/scene/draws/LotteryCollection.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/draws/DrawDeals.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Draws.h"

#include <algorithm>

namespace {

constexpr std::size_t CardsInRow = 4, NameLength = 12;

class TitleRow : public LazyRow {
public:
    bool init(QzLayer* model, std::string title)
    {
        title_ = std::move(title);
        return LazyRow::init(model);
    }

private:
    void fillView() override { parts().write("package_title_label", title_); }

    std::string title_;
};

class CardRow : public LazyRow {
public:
    bool init(QzLayer* model, std::vector<int> entries, bool isRateUp, PBase* scene)
    {
        entries_ = std::move(entries);
        isRateUp_ = isRateUp;
        scene_ = scene;
        return LazyRow::init(model);
    }

private:
    void fillView() override
    {
        // A row with fewer than four entries hides the places that are left over: with two, _1 and
        // _2 are filled while _3 and _4 are hidden. The test before fillCard also keeps
        // entries_[i] in range.
        for (std::size_t i = 0; i < CardsInRow; ++i) {
            const std::string place = "_" + std::to_string(i + 1);
            parts().show("item_layer" + place, i < entries_.size());
            if (i < entries_.size()) fillCard(place, DrawCollectionTemplate::get(entries_[i]));
        }
    }

    void fillCard(const std::string& place, const DrawCollectionTemplate& entry)
    {
        const int item = entry.itemID;
        if (auto* icon = parts().sprite("item_icon" + place)) PBase::initItemIcon(icon, item);
        parts().write("item_name_label" + place,
                      TextHelper::subLongString(ItemConfigHelper::getItemName(item), NameLength));
        parts().show("item_get" + place, owns(item));
        parts().show("rateup_icon" + place, isRateUp_ && entry.upTag);
        // The tap comes after this call has returned, so it keeps the item's id by value and no
        // reference to the entry.
        onPartTap("item_bg" + place, [this, item] {
            scene_->showItemDetail(item, 1, PBase::ItemZ, PBase::PopsInCalmly, RibbonType::None, ButtonType::Get);
        });
    }

    std::vector<int> entries_;
    bool isRateUp_ = false;
    PBase* scene_ = nullptr;
};

class LotteryCollection : public TipDialog {
public:
    bool init(int pool, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/lottery/collection_detail.json", scene)) return false;
        writeOwnText("title_text_label");
        setDialogTouchRect("collection_bg");
        auto* area = need<QzLayer>("scroll_rect");
        area->addChild(engine::create<LazyRowList>(rowsOf(pool), Rect{{}, area->contentSize()}, 5.f));
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    std::vector<LazyRow*> rowsOf(int pool)
    {
        // One reading serves both the choice of entries and the marks on the cards, so the two
        // can't disagree.
        const bool isRateUp = haveProbabilityUpActivity(pool);
        QzLayer *title = need<QzLayer>("package_layer"), *cards = need<QzLayer>("cards_layer");
        std::vector<LazyRow*> rows;
        for (const auto& [group, entries] :
             LotteryConfigHelper::getLotteryCollectionItemsByTypeWithLimit(pool, isRateUp)) {
            // The first entry's Info is the title of its whole group, so a group must hold at
            // least one entry.
            rows.push_back(engine::create<TitleRow>(title, DrawCollectionTemplate::get(entries.front()).Info));
            // Ten entries make three rows: first is 0, 4 and 8, and the ranges end at 4, 8 and 10.
            // std::min keeps the last one inside the vector.
            for (std::size_t first = 0; first < entries.size(); first += CardsInRow) {
                const auto end = entries.begin() + std::min(first + CardsInRow, entries.size());
                rows.push_back(engine::create<CardRow>(cards, std::vector<int>(entries.begin() + first, end), isRateUp,
                                                       ownerScene));
            }
        }
        return rows;
    }
};

} // namespace

void openLotteryCollection(int pool, PBase* scene)
{
    if (auto* dialog = engine::create<LotteryCollection>(pool, scene)) dialog->show(scene);
}
