/*
 * Times the opening and scrolling of two long lists: a collection of 600 cards and a box of 200
 * contents. Both are filled with the sample's clothes, repeated as often as needed, before
 * arrive() puts one such box among the player's items.
 */
#include "config/tables/Draws.h"
#include "Classes/game/scene/draws/LotteryCollection.h"
#include "Classes/game/scene/draws/RandomBoxDialogs.h"
#include "benches/Scenes.h"
#include "config/tables/Items.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"

namespace {

constexpr int Pool = 1, Cards = 600, Groups = 30, Box = 62901, Contents = 200;

class LongLists : Journey {
public:
    void TestBody() override
    {
        fillTables();
        arrive({.items = {{Box, 1}}});
        measure("a collection of 600 cards", [] { openLotteryCollection(Pool, PBase::getInstance()); });
        measure("a box of 200 contents", [] { RandomBoxDialog::showView(PBase::getInstance()); });
    }

private:
    void fillTables()
    {
        std::vector<int> clothes;
        for (const DressTemplate& piece : DressTemplate::all()) clothes.push_back(piece.id());
        std::vector<DrawCollectionTemplate> cards(Cards);
        for (int i = 0; DrawCollectionTemplate & card : cards) {
            // Spreads the cards evenly: i * 30 / 600 puts 20 in each group, so card 19 is in group
            // 0, card 20 in group 1 and card 599 in group 29.
            card.Key = std::to_string(1000 + i), card.dropID = Pool, card.groupID = i * Groups / Cards;
            // The index moves on in the last assignment, after the others have used it. The
            // remainder starts the clothes over when they run out, so there must be at least one.
            card.Info = "Group " + std::to_string(card.groupID), card.itemID = clothes[i++ % clothes.size()];
        }
        std::vector<DropTemplate> contents(Contents);
        for (int i = 0; DropTemplate & row : contents) {
            // The drop id comes from the box's own row, which ties these contents to it.
            row.Key = std::to_string(1000 + i), row.dropID = RandomBoxTemplate::get(Box).dropId1;
            row.itemID = clothes[i++ % clothes.size()], row.itemNum = row.weight = 1;
        }
        tables_.set(cards);
        tables_.set(contents);
    }

    void measure(const std::string& what, const std::function<void()>& show)
    {
        const double before = bench::millisecondsWorked();
        show();
        player.step();
        figure("Opening " + what, bench::millisecondsWorked() - before, bench::Goal::AtMost, 100, "ms");
        player.wait(1);
        measureScrolling(player, "A frame while scrolling " + what, {384, 450}, {384, 850});
        // Clears the stage, so that the next list is opened and scrolled alone.
        closePopups();
    }

    OwnTables tables_;
};

} // namespace

BENCH(draws) { LongLists().TestBody(); }
