// One piece of the wardrobe, large, with a page on what it is and one on how it scores.
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Arrows.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/ItemPicture.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/Paging.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/wardrobe/WardrobeTabs.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/lists/QzScrollLayer.h"

#include <algorithm>

namespace {

constexpr int GetButton = 10017, AccessZOrder = 2000;
// These count places in the layout, and node names are built from them starting at 1, up to
// status_param5 and material_02. A larger number needs nodes of those names.
constexpr std::size_t Styles = 5, MainStyles = 2, MaterialRows = 2;

class ClosetDetail : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::ClosetDetail; }

    bool init(const ClosetDetailCommand* command)
    {
        // A missing command or piece is refused before anything is built. From here on
        // m_pCurDressItem isn't null, and the methods below use it unchecked.
        if (!command || !command->dressItem || !PBase::init()) return false;
        m_pCurDressItem = command->dressItem;
        m_itemList = command->itemList;
        initSceneJson("game/json/UI/System/closet/closet_detail.json");
        if (!sceneJson()) return false;
        initTopDisplay();

        // The piece is looked up at the time of the tap, so the button needs no new callback after
        // paging.
        m_pGetButton = putButton(GetButton, [this] { showItemAccess(m_pCurDressItem->id, AccessZOrder, PopsIn); });
        m_pGetButton->setName("get_button");
        moveWithEdge(m_pGetButton, {0, -1}, *this);
        moveWithEdge(need<Node>("name_layer"), {0, 1}, *this);
        onTap("descr_switch_layer", [this] { onInfoSwitchClick(true); })->noClickMoveEffect();
        onTap("detail_switch_layer", [this] { onInfoSwitchClick(false); })->noClickMoveEffect();
        initPaging();

        // Needs m_pGetButton, whose visibility it sets, so the button has to be made before.
        initContents();
        setSwitchSelect(true);
        return true;
    }

    void onEnter() override
    {
        PBase::onEnter();
        // Ownership can change while the scene is open, for instance through the get button.
        // Filling in everything again brings the count and the lock up to date.
        for (const char* event : OwnedChangedEvents) listen(event, [this](Event&) { initContents(); });
    }

    void updateEnterCommand(int) override
    {
        // Stores the piece that is shown now, not the one the scene was opened with, so a return
        // to this entry continues where the player had paged to.
        SceneManager::getInstance()->updateTopEntryCommand(GameNumber::ClosetDetail,
                                                           ClosetDetailCommand::create(m_pCurDressItem, m_itemList));
    }

    // The wardrobe opens on the piece that was shown last.
    void onBackButtonClick() override
    {
        const SceneManager* scenes = SceneManager::getInstance();
        // Acts only while this scene is the top entry; a tap that arrives when another one is on
        // top is ignored.
        if (scenes->isEmpty() || scenes->topSceneEntry()->number() != GameNumber::ClosetDetail) return;
        // The command has to be in place before the base class goes back, or the wardrobe would
        // open with its old one.
        if (SceneEntry* below = scenes->lastEntry(); below && below->number() == GameNumber::Cloakroom)
            below->setCommand(CloakroomCommand::create(m_pCurDressItem->id));
        PBase::onBackButtonClick();
    }

private:
    // --- from piece to piece ---

    void initPaging()
    {
        for (const auto& [name, step] : {std::pair("prev_button", -1), std::pair("next_button", 1)}) {
            auto* arrow = need<QzSprite>(name);
            // With a single piece, or an empty list, there is nowhere to go and both arrows are
            // hidden.
            arrow->setVisible(m_itemList.size() > 1);
            setDressUpButtonTouchEvents(arrow, [this, step = step](Node*, QzTouchEvent&) { turn(step); });
            arrow->setTouchSwallowsTouches(true);
            enlargeButtonTouchRect(arrow, 2, 2);
            swayArrow(arrow, step);
        }
        turnOnSwipe(need<QzLayer>("info_layer"), [this](int step) { turn(step); });
    }

    void turn(int step)
    {
        // Swiping works even when the arrows are hidden, so the size is checked here again.
        if (m_itemList.size() < 2) return;
        playButtonEffect();
        m_pCurDressItem = neighbourIn(m_itemList, m_pCurDressItem, step);
        initContents();
    }

    // --- the piece ---

    void initContents()
    {
        // Runs again after each turn and each ownership event on the same nodes. Whatever depends
        // on the piece has to be set in both directions: a lock that was only ever shown would
        // stay on the next piece.
        const DressItem& item = *m_pCurDressItem;
        ItemPicture::on(need<Node>("item_icon"))->show(&item);
        write("name_label", item.name);
        write("item_count_label", TextHelper::getItemCountText(item.count));
        ItemMarks::showStars(need<QzSprite>("item_star"), item.star);
        ItemMarks::showEventBadge(need<QzSprite>("item_event"), &item);
        need<Node>("locked")->setVisible(!item.isActivated);
        m_pGetButton->setVisible(!ItemConfigHelper::isDefaultDressItem(item.id));
        initProfileLayer(item);
        initStatusLayer(item);
    }

    // Its icon, and its name in the label of the icon's name.
    void showStyle(const std::string& icon, const DressItem& item, std::size_t place)
    {
        ItemMarks::showStyle(need<QzSprite>(icon), item, place);
        // Places beyond the piece's styles are still visited, to clear what the former piece left.
        // A piece with three styles gets empty labels at places 3 and 4.
        const bool exists = place < item.paras.size();
        LayoutPart(sceneJson())
            .write(icon + "_label",
                   exists ? TextHelper::translateEntryByParamName(paraTypeToString(item.paras[place].type)) : "");
    }

    void initProfileLayer(const DressItem& item)
    {
        for (std::size_t i = 0; i < MainStyles; ++i) showStyle("profile_param" + std::to_string(i + 1), item, i);
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("profile_desp_label"), item.description)
            ->setHAlign(HAlign::Center);
    }

    void initStatusLayer(const DressItem& item)
    {
        for (std::size_t i = 0; i < Styles; ++i) {
            const std::string number = std::to_string(i + 1);
            showStyle("status_param" + number, item, i);
            auto* stars = need<QzSprite>("status_rank" + number);
            stars->setVisible(i < item.paras.size());
            // Skips the rest for a row without a style; paras[i] would read past the end. With
            // three styles, rows 4 and 5 stop here.
            if (!stars->isVisible()) continue;
            const int rank = ItemConfigHelper::getDressItemRankById(item.id, item.paras[i].score);
            stars->loadSpriteTexture("game/ui/common/icon/item_star/item_star_" + std::to_string(rank) + ".png");
        }
        // The layout has two rows: a piece with one material hides the second, and a third tag
        // isn't shown.
        for (std::size_t i = 0; i < MaterialRows; ++i) {
            const std::string row = "material_0" + std::to_string(i + 1);
            need<Node>(row + "_layer")->setVisible(i < item.materialTags.size());
            if (i >= item.materialTags.size()) continue;
            write(row + "_label", TextHelper::translateEntryByParamName(item.materialTags[i]));
            ItemMarks::showMaterial(need<QzSprite>(row + "_icon"), item.materialTags[i]);
        }
        setStyleLayerView(item.styleTags);
    }

    void setStyleLayerView(const std::vector<std::string>& tags)
    {
        constexpr float Gap = 30;
        auto* area = need<QzLayer>("status_tag_rect");
        // The list of the former piece goes first, even if the new one has no tags; otherwise
        // lists would pile up with each turn.
        area->removeAllChildren();
        if (tags.empty()) return;
        ObjectList<QzScrollItem> entries;
        for (const std::string& tag : tags) {
            // Entries differ in height with their text, so the measured size of each is passed to
            // the list.
            QzLayer* entry = createStyleEntry(tag);
            entries.emplace_back(QzScrollItem::create(entry, entry->contentSize().width, entry->contentSize().height));
        }
        auto* list = engine::create<QzVScrollLayer>();
        list->initWithItems(std::move(entries), {{}, area->contentSize()}, {.clickable = false, .itemSpacing = Gap});
        area->addChild(list);
    }

    // The tag, and below it as many lines as its explanation needs.
    QzLayer* createStyleEntry(const std::string& tag)
    {
        // This node serves as a pattern: its contents are copied into a new layer for each tag,
        // and it isn't changed itself.
        auto* design = need<QzLayer>("status_tag_layer");
        auto* entry = engine::create<QzLayer>();
        const LayoutPart face = LayoutPart::copy(design, entry);
        face.write("tag1_label", TextHelper::translateEntryByParamName(tag));
        float more = 0;
        if (auto* place = face.find<QzLayer>("status_tag1_label")) {
            const Label* words =
                UILabelHelper::reloadWrappedLabel(place, TextHelper::translateEntryByParamName(tag + "1"));
            // How far the explanation outgrows its place: 90 against 60 gives 30, and a shorter
            // text gives 0, so an entry doesn't shrink below the design.
            more = std::max(words->contentSize().height - place->contentSize().height, 0.f);
        }
        // y grows upwards, so raising the contents leaves the extra room below them. With a design
        // height of 100 and 30 more, they start at y = 30 in an entry 130 high.
        face.root()->setY(more);
        entry->useAnchor(0, 0);
        entry->setContentSize({design->contentSize().width, design->contentSize().height + more});
        return entry;
    }

    // --- the two pages ---

    void onInfoSwitchClick(bool toProfile)
    {
        // The layer's visibility is the record of which page is open, so a tap on the open page is
        // dropped without a sound.
        if (need<Node>("profile_layer")->isVisible() == toProfile) return;
        playButtonEffect();
        setSwitchSelect(toProfile);
    }

    void setSwitchSelect(bool isProfile)
    {
        // Sets both pages and both tabs together, so that exactly one page is visible;
        // onInfoSwitchClick depends on that.
        need<Node>("profile_layer")->setVisible(isProfile);
        need<Node>("status_layer")->setVisible(!isProfile);
        showWardrobeTab(*this, "descr_switch_choose_bg", "descr_text_layer", isProfile);
        showWardrobeTab(*this, "detail_switch_choose_bg", "detail_text_layer", !isProfile);
    }

    DressItem* m_pCurDressItem = nullptr; // records of the catalogue
    std::vector<DressItem*> m_itemList;
    TextButton* m_pGetButton = nullptr; // in the layout
};

} // namespace

PBase* createClosetDetail(SceneEnterCommand* command)
{
    return engine::create<ClosetDetail>(commandAs<ClosetDetailCommand>(command));
}
