#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

class ItemBase;
class PBase;
class QzLayer;
class Screen;
enum class BrightmereSource : int;

// Card designs, letter papers and the card templates of posts: how they are offered, chosen and bought.

enum class CardOffer { Owned, Free, ForSale, Elsewhere };
CardOffer offerOf(const ItemBase& good);

// Owned ones first; then templates by their price and the others by their place, from the highest down.
std::vector<const ItemBase*> cardDesigns();
std::vector<const ItemBase*> letterPapers();
std::vector<const ItemBase*> cardTemplates();

// For what she lacks: asks whether to buy it and does so, or shows where it is got. A template is tracked with the
// source and shown. The callback may come after the screen has gone.
void acquireCardGood(PBase* scene, const ItemBase& good, BrightmereSource source, std::function<void()> onBought);
// A template that is free.
void claimCardTemplate(int templateId, std::function<void()> onClaimed);

// Gold, ribbons and diamonds, each with its "_icon", "_label" and "_add" in a layout.
struct MoneyStrip {
    std::string gold = "gold", ribbons = "ribbon", diamonds = "gem";

    // Each button says where more is got. What is shown stays true as long as the screen does.
    void init(Screen& screen, PBase* scene) const;
    void refresh(Screen& screen) const;
};

// Goods in pages of six, behind a cell for none. It stands in the nodes "letter_..." of a dialog, and is a member of
// it.
class CardGoodsGrid {
public:
    // Without a choice the first one is chosen, if she owns it.
    void init(Screen& dialog, PBase* scene, const std::vector<const ItemBase*>& goods, int chosenId);
    bool isBuilt() const { return !cells_.empty(); }
    // 0 for none.
    int chosenId() const { return chosenId_.value_or(0); }
    void refresh();

private:
    std::map<int, QzLayer*> cells_; // in the dialog
    std::optional<int> chosenId_;   // unset until she chooses, if she owns none
};
