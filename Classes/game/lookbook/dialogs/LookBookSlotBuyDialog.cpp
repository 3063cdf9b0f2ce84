/*
 * Sells extra places for posts: the player sets a count, sees its price, and buys. The number
 * already bought is not stored here but derived from lookbookLogLimit whenever it is needed, so
 * limits, price and labels follow the player's present state. After a purchase the first dialog
 * closes and a second one shows the totals before and after.
 */
#include "Classes/game/lookbook/dialogs/LookBookSlotBuyDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/lookbook/LookBookConfigHelper.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/ZvModalDialog.h"

#include <algorithm>

namespace {

constexpr int ExtraSlots = MostLookSlots - FreeLookSlots;

// With 10 free places and a limit of 13 this is 3. A limit below the free places counts as none
// bought.
int slotsBought() { return std::max(GameManager::getInstance()->lookbookLogLimit - FreeLookSlots, 0); }

class LookBookSlotBuySucceedDialog : public TipDialog {
public:
    bool init(int bought, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_slot/purchase_ok.json", scene)) return false;
        showLayoutTexts();
        // This relies on the limit having been raised before the dialog is made. If 2 were just
        // bought and slotsBought() now gives 5, "befor" shows 3 extra places and "after" shows 5.
        // The odd spelling is part of the node names.
        for (const auto& [when, extra] :
             {std::pair<std::string, int>("befor", slotsBought() - bought), {"after", slotsBought()}}) {
            write("total_" + when + "_count_label", outOf(FreeLookSlots + extra, MostLookSlots));
            write("extra_" + when + "_count_label", outOf(extra, ExtraSlots));
        }
        putButton(40079, [this] { closeAndPlayCloseEffect(); });
        return true;
    }
};

class LookBookSlotBuyDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_slot/buy_slot.json", scene)) return false;
        writeWrapped(need<QzLayer>("tips_label"));
        showLayoutTexts();
        // The step of "max_btn" is as large as the whole range, so from any count it overshoots
        // and setCount cuts it to most().
        for (const auto& [name, step] :
             {std::pair("slot_reduce_btn", -1), {"slot_add_btn", 1}, {"max_btn", ExtraSlots}})
            onButton(name, [this, by = step] { setCount(count_ + by); });
        putButton(40003, [this] { closeAndPlayCloseEffect(); });
        putButton(10024, [this] { buy(); });
        setDialogTouchRect("popup_bg");
        refresh();
        return true;
    }

private:
    // At least 1 even when nothing is left, because std::clamp needs an upper bound that is not
    // below the lower one.
    static int most() { return std::max(ExtraSlots - slotsBought(), 1); }
    // Depends on the places already bought as well as on the count, so it is asked for anew at
    // each use.
    ItemCount price() const { return LookBookConfigHelper::getBuyLogLimitPrice(slotsBought(), count_); }

    void setCount(int wanted)
    {
        const int count = std::clamp(wanted, 1, most());
        // A tap that changes nothing, such as minus at 1, makes no sound and redraws nothing.
        if (std::exchange(count_, count) == count) return;
        AudioHelper::getInstance()->playGameEffect("Common:button1");
        refresh();
    }

    void refresh()
    {
        write("add_slot_count_label", std::to_string(count_));
        write("purchased_count_label", outOf(slotsBought(), ExtraSlots));
        write("spend_money_label", std::to_string(price().count));
        PBase::initItemIcon(need<QzSprite>("spend_money_icon"), price().itemId);
        need<QzSprite>("slot_add_btn")->setGrayEnabled(count_ >= most());
        need<QzSprite>("slot_reduce_btn")->setGrayEnabled(count_ <= 1);
    }

    void buy()
    {
        // Read while this dialog is still open, since it closes before the next one is shown in
        // front of where it was.
        const int above = getTipModalDialog()->zOrder() + 1;
        // The count is copied into the callback, so the result tells what was ordered even if
        // count_ changes during the wait.
        buyPostSlots(count_, price(), whileShown([this, above, bought = count_] {
                         closeAndPlayCloseEffect();
                         if (auto* done = engine::create<LookBookSlotBuySucceedDialog>(bought, ownerScene))
                             done->show(ownerScene, above);
                     }));
    }

    int count_ = 1;
};

} // namespace

TipDialog* showLookBookSlotBuyDialog(PBase* scene, int zOrder)
{
    TipDialog* dialog = create<LookBookSlotBuyDialog>(scene);
    // The result is null if the dialog could not be made, so callers have to check it before use.
    if (dialog) dialog->show(scene, zOrder);
    return dialog;
}
