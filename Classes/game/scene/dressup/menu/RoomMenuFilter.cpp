/*
 * Lets one button either open the filter dialog or drop the filter in force. m_filterMap holds
 * that filter, and setFilterMap changes it together with the button's label and the list. The
 * dialog is made at first use and kept, with ticks of its own that clearFilter resets too.
 */
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/ClothesFilterDialog.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/util/text/TextHelper.h"

#include <algorithm>

// A filter for the lists of clothes. Its button opens the choice, or takes the filter away.
namespace {

constexpr int DialogZOrder = 3000;

} // namespace

void RoomMenuLayer::initFilterButton()
{
    onTap("search_button", [this] {
        playButtonEffect();
        if (!isOpenClothesFilter()) {
            trackClick("2");
            return showClothesFilterDialog();
        }
        clearFilter();
    });
}

void RoomMenuLayer::clearFilter()
{
    if (!isOpenClothesFilter()) return;
    setFilterMap({});
    // Null if the dialog was never opened. Otherwise its ticks must go too, or it would come back
    // with a choice that is no longer in force.
    if (m_pFilterDialog) m_pFilterDialog->clearPropertyAndTagsSelectState();
}

void RoomMenuLayer::showClothesFilterDialog()
{
    if (m_pFilterDialog) return m_pFilterDialog->showByTipModalDialog();
    // Tries the filter before it takes effect. If nothing passes, or nothing that isAllowed
    // accepts, it returns false: the dialog stays open and the former filter remains.
    const auto apply = [this](const ClothesFilterDialog::Filter& filter) {
        const auto dresses =
            ItemDataManager::getInstance()->getDressByRoomScrollTypeAndFilter(RoomScrollType::None, filter, true, 0);
        if (std::ranges::none_of(dresses, [this](const DressItem* dress) { return isAllowed(*dress); })) return false;
        setFilterMap(filter);
        return true;
    };
    m_pFilterDialog = ClothesFilterDialog::create(m_pRoom, apply);
    if (!m_pFilterDialog) return;
    m_pFilterDialog->show(m_pRoom, DialogZOrder, false);
    m_pFilterDialog->setClickOutsideCloseByTipModalDialog(true);
}

void RoomMenuLayer::setFilterMap(std::map<int, std::vector<std::string>> filter)
{
    m_filterMap = std::move(filter);
    // The map must be set by now, since isOpenClothesFilter reads it to choose the text.
    write("search_label", TextHelper::translateEntryById(isOpenClothesFilter() ? "2321" : "2315"));
    refreshList();
}

bool RoomMenuLayer::isOpenClothesFilter() const
{
    // A kind with an empty list of values doesn't count as a filter.
    return std::ranges::any_of(m_filterMap, [](const auto& entry) { return !entry.second.empty(); });
}
