/*
 * Shows the clothes suggested for a level, two in a row, and lets the player wear what she owns or
 * see where to get a piece. createSuggestionDialog picks the dresses from the level's template,
 * and the entries are built from them again whenever an event tells that owned items changed. The
 * dialog doesn't dress the figure itself: it sends an event, and reads the figure's outfit
 * afterwards to show the right button. Those buttons exist in the dressing room alone, while
 * elsewhere the entries just lead to where the piece can be got.
 */
#include "Classes/game/scene/dressup/SuggestionDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ItemCount.h"
#include "config/tables/Levels.h"
#include "engine/core/Events.h"
#include "framework/bridge/QzUtils.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/ZvModalDialog.h"

namespace {

constexpr int Wear = 40095, TakeOff = 40096;
constexpr int FirstLevelsEnd = 200; // the pet gives its tips there
constexpr std::size_t LongestName = 11;

class SuggestionDialog : public TipDialog {
public:
    bool init(int taskId, const std::vector<int>& dresses, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/suggestionTips/suggestion_tips.json", scene)) return false;
        taskId_ = taskId;
        write("title_text_label", TextHelper::translateEntryById(taskId <= FirstLevelsEnd ? "1182" : "1177"));
        UILabelHelper::createLabel(need<QzLayer>("text_label"));
        // Serves as the pattern for the entries: createItems takes its size, and createItem clones
        // it and makes the clone visible.
        need<QzLayer>("tips001_layer")->setVisible(false);
        need<QzSprite>("page")->setVisible(false);
        createItems(dresses);
        setDialogTouchRect("background");
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        for (const char* event : OwnedChangedEvents) listen(event, [this](Event&) { createItems(dresses_); });
    }

private:
    // What changes on an entry.
    struct Entry {
        int itemId = 0;
        TextButton *wear = nullptr, *takeOff = nullptr;
    };

    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // Null outside the dressing room. isWorn uses the result unchecked, so it may be called just
    // for entries with buttons, which createItem adds when there is a figure.
    RoomModel* figure() const
    {
        const auto* room = dynamic_cast<RoomBase*>(ownerScene);
        return room && ownerScene->getGameNumber() == GameNumber::Room ? room->getRoomModel() : nullptr;
    }

    // Two in a row. Those that she lacked may be hers the next time.
    void createItems(const std::vector<int>& dresses)
    {
        // On a refresh the argument is this very member. The vector then assigns to itself, which
        // leaves it unchanged.
        dresses_ = dresses;
        // Entries hold plain pointers to buttons inside the area, so they have to go together with
        // its children.
        entries_.clear();
        auto* area = need<QzLayer>("info_scroll_rect");
        area->removeAllChildren();
        const Size size = need<QzLayer>("tips001_layer")->contentSize();
        ObjectList<QzScrollItem> rows;
        auto* list = engine::create<QzVScrollLayer>();
        QzLayer* row = nullptr;
        for (std::size_t i = 0; i < dresses.size(); ++i) {
            // An even index opens a new row. Five pieces make three rows, the last with its right
            // half empty.
            if (i % 2 == 0) {
                row = engine::create<QzLayer>();
                row->useAnchor(0, 0);
                row->setContentSize({2 * size.width, size.height});
                rows.push_back(QzScrollItem::create(row, 2 * size.width, size.height));
            }
            QzLayer* entry = createItem(dresses[i]);
            entry->setPosition(i % 2 == 0 ? 0 : size.width, 0);
            entry->setName("suggestion_" + std::to_string(dresses[i]));
            entry->noClickMoveEffect();
            // Lets the touch through to the list, which can then be scrolled by a drag that begins
            // on an entry.
            entry->setTouchSwallowsTouches(false);
            entry->setOnClick([this, list, itemId = dresses[i]](Node*, QzTouchEvent& event) {
                // An entry that is scrolled out of the list's area could still be hit, so the
                // touch has to lie within the list.
                if (list->containsTouchLocation(event.touch)) onSuggestionItemGetButtonClick(itemId);
            });
            row->addChild(entry);
        }
        const Size room = area->contentSize();
        // An area 500 high with two rows of 150 has 200 to spare: it shrinks to 300 and moves up
        // by 200. A refresh with the same rows then finds 0 to spare, so the panel isn't shortened
        // twice. More rows than fit also give 0, and the list scrolls.
        const float free = std::max(room.height - static_cast<float>(rows.size()) * size.height, 0.f);
        shrinkPanel("background", {0, free});
        area->setContentSize({room.width, room.height - free});
        area->setY(area->y() + free);
        list->initWithItems(rows, {{}, area->contentSize()}, {.clickable = false});
        area->addChild(list);
    }

    QzLayer* createItem(int itemId)
    {
        auto* entry = dynamic_cast<QzLayer*>(need<QzLayer>("tips001_layer")->clone(false, true)->nodeInstance());
        entry->setVisible(true);
        entry->useAnchor(0, 0);
        const LayoutPart parts(entry);
        const int count = owned(itemId);
        parts.write("item_name_label", TextHelper::subLongString(ItemConfigHelper::getItemName(itemId), LongestName));
        if (count > 1) parts.write("item_count_label", "x" + std::to_string(count));
        if (QzSprite* icon = parts.sprite("item_icon")) PBase::initItemIcon(icon, itemId);
        parts.show("none", count < 1);

        // Owning the piece isn't enough, there must be a figure to put it on. Otherwise the entry
        // shows the frame and text for getting it.
        const bool canBeWorn = figure() && count > 0;
        parts.writeOwnText("recommend_label");
        parts.show("get_now_farme", !canBeWorn);
        if (canBeWorn)
            addButtons(entry, itemId);
        else
            parts.write("get_now_layer", TextHelper::translateEntryById("1179"));
        return entry;
    }

    void addButtons(QzLayer* entry, int itemId)
    {
        const auto add = [&](int style) {
            TextButton* button = TextButton::createFromConfig(style, "game_arial");
            button->setName((style == Wear ? "wear_" : "take_off_") + std::to_string(itemId));
            // Keeps an index and not a reference, since entries_ may move its elements as it
            // grows. The size is the right index because both buttons are made before the entry is
            // appended.
            button->setClickCallback([this, index = entries_.size(), style] { wear(entries_[index], style == Wear); });
            if (Node* place = entry->findByName("button_" + std::to_string(style))) button->addByPlaceHolder(place);
            return button;
        };
        entries_.push_back({itemId, add(Wear), add(TakeOff)});
        showWorn(entries_.back(), isWorn(entries_.back()));
    }

    // Steps aside until she has seen where to get it. If she goes there from the map, she comes back to this level.
    void onSuggestionItemGetButtonClick(int itemId)
    {
        constexpr int AccessZ = 2700;
        // Changes the command of the map alone, where level 1203 belongs to chapter 12. In other
        // scenes it does nothing.
        const auto comeBackTo = [this](int enterType, int level) {
            if (ownerScene->getGameNumber() == GameNumber::ChapterMap)
                SceneManager::getInstance()->updateTopEntryCommand(
                    GameNumber::ChapterMap, ChapterMapCommand::create(enterType, taskId_ / 100, level));
        };
        // Must be set before the access view opens, because she may leave the scene from there.
        comeBackTo(ChapterMapCommand::OpenLevel, taskId_);
        getTipModalDialog()->setVisible(false);
        ownerScene->showItemAccess(itemId, AccessZ, PBase::PopsIn, whileShown([this, comeBackTo](ZvModalDialog*) {
                                       // She has stayed, so the map gets a plain visit again and
                                       // won't open the level the next time it is entered.
                                       comeBackTo(ChapterMapCommand::Visit, 0);
                                       runActionDelay(TimeToLeave, [this] { getTipModalDialog()->setVisible(true); });
                                   }));
    }

    // The room takes a moment to change a piece, in which the second half of a double tap would undo it. It may take
    // the place of another one.
    void wear(const Entry& entry, bool on)
    {
        constexpr int MostMilliseconds = 700;
        // The key holds the item id, so a second tap within 700 ms is dropped for the same piece,
        // while another piece can be tapped at once.
        if (!QzUtils::canClick("SUGGESTION_" + std::to_string(entry.itemId), MostMilliseconds)) return;
        // The button changes at once, ahead of the room. The event below is sent just when the
        // figure isn't yet as wished.
        showWorn(entry, on);
        if (isWorn(entry) != on) Events::get().dispatch(on ? "EVENT_WEAR_CLOTH" : "EVENT_TAKEOFF_CLOTH", entry.itemId);
        runActionDelay(MostMilliseconds / 1000.f, [this] {
            // Goes over the present entries and not the one that was tapped, which a refresh may
            // have replaced during the wait. If the room didn't make the change, this also sets
            // the button back.
            for (const Entry& each : entries_) showWorn(each, isWorn(each));
        });
    }

    bool isWorn(const Entry& entry) const { return figure()->outfit().isItemInClothesSetByItemId(entry.itemId); }

    static void showWorn(const Entry& entry, bool worn)
    {
        entry.wear->setVisible(!worn);
        entry.takeOff->setVisible(worn);
    }

    int taskId_ = 0;
    std::vector<int> dresses_;
    // Holds just the pieces with buttons, so its indices differ from those of dresses_: if the
    // second of two pieces is the one she owns, it is entry 0 here.
    std::vector<Entry> entries_;
};

} // namespace

TipDialog* createSuggestionDialog(int taskId, PBase* scene)
{
    std::vector<int> dresses;
    // Ids that aren't known as dresses are dropped. If none remain the result is null, which the
    // caller has to expect.
    for (const int itemId : itemsOf(LevelSuggestionTemplate::get(taskId).dressRun()))
        if (ItemDataManager::getInstance()->getDressById(itemId)) dresses.push_back(itemId);
    return dresses.empty() ? nullptr : engine::create<SuggestionDialog>(taskId, dresses, scene);
}

std::string suggestionButtonPicture(int taskId)
{
    return std::string("game/ui/common/button/dressup_shortcut_btn/") +
           (taskId <= FirstLevelsEnd ? "vezid_tips.png" : "vevuv_tips.png");
}
