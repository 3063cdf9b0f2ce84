#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "events/shops/Bargaining.h"

#include <array>

class PBase;
class Screen;
class TextButton;
struct DiscountTemplate;

// What a page of the bargain shows and does: the three outfits, the steps and the price of the chosen one, and the
// tokens to pay in. It is a member of that page, whose layout has its nodes.
class BargainBoard {
public:
    // The name of the sprite for the chosen outfit.
    explicit BargainBoard(std::string picture) : picture_(std::move(picture)) {}
    void init(Screen& screen, Node* layout, const ActivityTemplate& event, PBase* scene);

    // By what the server has last told.
    void refreshView();

private:
    int tokenCount() const;
    int mostToPay() const;
    void showSteps(const DiscountTemplate& row, int total);
    void showPrices(const DiscountTemplate& row, const bargaining::Standing& standing);
    void setAmount(int amount);
    void contribute();

    std::string picture_;
    Screen* screen_ = nullptr;
    Node* layout_ = nullptr;
    const ActivityTemplate* event_ = nullptr;
    PBase* scene_ = nullptr;
    std::array<LayoutPart, 3> markers_; // nodes of the layout
    TextButton* contributeButton_ = nullptr;
    int selected_ = 1, amount_ = 1;
};
