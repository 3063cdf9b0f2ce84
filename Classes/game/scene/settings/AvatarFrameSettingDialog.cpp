/*
 * Lets the player choose a frame for her avatar from a scrolling grid, with a preview of it on her
 * own figure. A tap on a cell sets `selected_`, from which the preview, the texts and the two
 * buttons are then renewed. Confirming only sends the request: the dialog closes when the refresh
 * event arrives. The cells are filled late, so a cell has to remember its selection until it has a
 * mark to show it with.
 */
#include "Classes/game/scene/settings/AvatarFrameSettingDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/CusTableScroll.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/settings/AvatarFrameModel.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int ConfirmButton = 40153, BuyButton = 40154, FramesInARow = 4;

const PlayerData& player() { return GameManager::getInstance()->playerData; }

// It copies its looks from the layout only when it comes near the view.
class FrameItem : public CusTableScrollItem {
public:
    bool init(QzLayer* looks)
    {
        if (!QzListCell::init(looks, looks->contentSize())) return false;
        setContentSize(cellSize);
        return true;
    }
    // The list multiplies its pattern cell this way. The copies share the same layout node until
    // they are filled.
    FrameItem* clone() override { return engine::create<FrameItem>(dynamic_cast<QzLayer*>(content)); }

    void onItemEnter(CusTableItemLoadType) override
    {
        // A cell can enter the view many times but is filled only once.
        if (std::exchange(loaded, true)) return;
        Node* looks = content->clone(false, true)->nodeInstance();
        looks->setName("frame_" + std::to_string(loadData.key));
        looks->setPosition(0, 0);
        looks->setVisible(true);
        addChild(looks);
        auto* icon = dynamic_cast<QzSprite*>(findByName("item_icon"));
        // The width as drawn, taken before the picture changes. A placeholder 100 wide at scale
        // 0.5 gives 50, so a new picture 200 wide gets the scale 0.25.
        const float width = icon->contentSize().width * icon->scaleX();
        // Key 0 is no item and keeps the picture of the layout.
        if (loadData.key != 0 && PBase::initItemIcon(icon, loadData.key))
            icon->setScale(width / icon->contentSize().width);
        findByName("item_inactivated_icon")->setVisible(!AvatarFrameModel::canWear(loadData.key));
        // The cell may have been selected before it had a mark, so the stored state is applied
        // now.
        setIsSelected(selected);
    }

    void setIsSelected(bool on) override
    {
        selected = on;
        // There is no mark until the cell has been filled. `selected` keeps the choice until then.
        if (Node* mark = findByName("item_choose_icon")) mark->setVisible(on);
    }
};

class FrameDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/settings/frame_setting_popup.json", scene)) return false;
        showLayoutTexts();
        setDialogTouchRect("popup_bg");
        // Both buttons must exist before `refreshFrameInfo` runs, as it shows and hides them.
        confirm_ = putButton(ConfirmButton, [this] { onConfirmBtnClick(); });
        buy_ = putButton(BuyButton, [this] {
            playButtonEffect();
            ownerScene->showItemAccess(selected_);
        });

        auto* place = need<QzSprite>("avatar_head");
        // Only a placeholder: the avatar takes over its width, position and z order.
        place->setVisible(false);
        avatar_ = CircleAvatar::create(player().getClothesSet(), selected_, true, true);
        avatar_->setScale(place->contentSize().width / avatar_->contentSize().width);
        avatar_->setPosition(place->position());
        place->parent()->addChild(avatar_, place->zOrder());

        initItemScrollView();
        refreshFrameInfo();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        // The end of a successful choice: `onConfirmBtnClick` leaves the dialog open after its
        // request.
        listen("EVENT_AVATAR_FRAME_REFRESH", [this](Event&) { closeDialog(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void initItemScrollView()
    {
        auto* area = need<QzLayer>("scroll_rect");
        list_ = CusTableScroll::create(CusTableScrollType::Vertical, Rect({}, area->contentSize()),
                                       engine::create<FrameItem>(need<QzLayer>("item_layer")), FramesInARow);
        list_->setItemSpace(15, 15, 7.5f);
        area->addChild(list_);

        std::vector<CusTableLoadData> frames;
        for (const int frame : AvatarFrameModel::framesToChooseFrom()) frames.push_back({.key = frame});
        const auto worn = std::ranges::find(frames, selected_, &CusTableLoadData::key);
        // Starts at the worn frame, or at the first one if the worn frame isn't in the list. In
        // that case `selected_` still holds the worn one.
        list_->setItems(frames, worn == frames.end() ? 0 : static_cast<int>(worn - frames.begin()));
        for (const Ref<QzListCell>& cell : list_->getItems()) {
            cell->setOnClick([this, area, index = cell->index](Node*, QzTouchEvent& event) {
                // Cells scrolled out of the area still exist, so a touch outside it is ignored.
                if (area->containsTouchLocation(event.touch)) onItemEntryClick(index);
            });
            cell->noClickMoveEffect();
            // Lets the touch go on to the list, so that a drag which starts on a cell can still
            // scroll.
            cell->setTouchSwallowsTouches(false);
        }
    }

    void onItemEntryClick(int index)
    {
        playButtonEffect();
        list_->setSelectedByIndex(index);
        selected_ = list_->getItem<FrameItem>(index)->loadData.key;
        // The same node is set up again, so its place and parent stay as they are.
        avatar_->init(player().getClothesSet(), selected_, true, true);
        refreshFrameInfo();
    }

    void refreshFrameInfo()
    {
        // Null for an id without an entry. The texts are then empty and there is nothing to buy.
        const AvatarFrameItem* frame = ItemDataManager::getInstance()->getAvatarFrameById(selected_);
        write("name_label", frame ? frame->name : "");
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("introduce_label"), frame ? frame->description : "");
        confirm_->setVisible(AvatarFrameModel::canWear(selected_));
        // At most one of the two buttons is visible: a frame she can wear is confirmed, another
        // known one leads to where it can be got.
        buy_->setVisible(frame && !AvatarFrameModel::canWear(selected_));
    }

    void onConfirmBtnClick()
    {
        if (!AvatarFrameModel::canWear(selected_)) return ownerScene->tell("401024");
        // Already worn, so there is nothing to send and no event to wait for.
        if (selected_ == player().frameId) return closeDialog();
        playButtonEffect();
        AvatarFrameModel::setAvatarFrameReq(selected_);
    }

    // Starts as the worn frame, already before `init`, which uses it for the avatar and the list.
    int selected_ = player().frameId;
    CircleAvatar* avatar_ = nullptr; // children
    CusTableScroll* list_ = nullptr;
    TextButton *confirm_ = nullptr, *buy_ = nullptr;
};

} // namespace

void AvatarFrameSettingDialog::showView()
{
    PBase* scene = PBase::getInstance();
    // Does nothing without a running scene or if the dialog can't be built.
    if (auto* dialog = scene ? engine::create<FrameDialog>(scene) : nullptr) dialog->show(scene);
}
