// The banners above the tabs.
#include "Classes/common/lists/PagedList.h"
#include "Classes/game/scene/purchases/IapStore.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

// One key for the timer, so that dragging can stop it and a new start can replace it.
constexpr const char* Turning = "banners";
// After a drag the first turn comes 3 + 15 = 18 seconds later, and then one every 15.
constexpr float TurnPeriod = 15, RestAfterDrag = 3;

// Also the key by which refreshTopScroll() finds a package's page, so both must use this function.
std::string bannerName(const IapGiftPackageItem& package) { return "banner_" + std::to_string(package.id); }

IapGiftPackageManager::Packages packagesWithBanner()
{
    auto packages = IapGiftPackageManager::getInstance()->getOpenedGiftPkgItems(true);
    std::erase_if(packages, [](const IapGiftPackageItem* package) {
        return package->bannerFile.empty() || !GameManager::getInstance()->isPassChapterTask(package->taskStart);
    });
    return packages;
}

void showTimeLeft(const Node* banner, IapGiftPackageItem& package)
{
    PackageParts(banner, package).showCountdown("ads_end_bg", "ads_end_label");
}

} // namespace

void IapStore::createTopScroll()
{
    std::vector<QzLayer*> pages;
    for (IapGiftPackageItem* package : packagesWithBanner()) pages.push_back(createTopScrollItem(*package));
    // The sign fills the strip when there are no banners. A list of zero pages is still made, and
    // the other methods use it without a null check.
    need<Node>("shop_sign")->setVisible(pages.empty());
    m_topScroll = PagedList::createIn(need<QzLayer>("top_scroll_rect"), pages, need<QzSprite>("page001"));
    m_topScroll->setSilent(true);
    m_topScroll->setArrows(need<QzSprite>("prev_button"), need<QzSprite>("next_button"), true);
    m_topScroll->setOnMoving([this](Node*, QzTouchEvent&) { unschedule(Turning); });
    m_topScroll->setOnMoveEnded([this](Node*, QzTouchEvent&) { turnBannersAfter(RestAfterDrag + TurnPeriod); });
    turnBannersAfter(TurnPeriod);
}

// When a package has closed the strip is made anew.
void IapStore::refreshTopScroll()
{
    const auto packages = packagesWithBanner();
    const auto hasBanner = [this](const IapGiftPackageItem* package) {
        return m_topScroll->findByName(bannerName(*package)) != nullptr;
    };
    // The count alone would miss one package closing as another opens: with pages for 7 and 9 and
    // packages 9 and 12 the counts match, but banner_12 isn't found.
    if (std::ssize(packages) != m_topScroll->pageCount() || !std::ranges::all_of(packages, hasBanner)) {
        const int shown = m_topScroll->page();
        createTopScroll();
        // If page 4 was shown and 3 pages are left, it opens at 2. The inner max keeps the upper
        // bound from being -1 when none are left.
        return m_topScroll->openAt(std::clamp(shown, 0, std::max(m_topScroll->pageCount() - 1, 0)));
    }
    for (IapGiftPackageItem* package : packages) showTimeLeft(m_topScroll->findByName(bannerName(*package)), *package);
}

QzLayer* IapStore::createTopScrollItem(IapGiftPackageItem& package)
{
    QzLayer* page = PackageParts::copyOf(need<QzLayer>("ads_layer"));
    page->setName(bannerName(package));
    PackageParts::showPicture(page, "ads002", package.bannerFile);
    showTimeLeft(page, package);
    if (auto* picture = dynamic_cast<QzSprite*>(page->findByName("ads002"))) {
        picture->noClickMoveEffect();
        // Lets touches that begin on the picture also reach the list beneath, which needs them for
        // dragging.
        picture->setTouchSwallowsTouches(false);
        picture->setOnClick([this, id = package.id](Node*, QzTouchEvent&) { showGiftPackageBuyDialog(id, this); });
    }
    return page;
}

void IapStore::turnBannersAfter(float seconds)
{
    unschedule(Turning);
    // The last argument delays the first turn only; later ones follow at TurnPeriod.
    schedule(
        Turning, [this](float) { topScrollUpdate(); }, TurnPeriod, Scheduler::Forever, seconds);
}

// To and fro.
void IapStore::topScrollUpdate()
{
    const int page = m_topScroll->page();
    // The direction changes at the ends alone, so four pages run 0, 1, 2, 3, 2, 1, 0. In between,
    // the flag keeps its value, even after the player has dragged to another page.
    if (page == 0 || page == m_topScroll->pageCount() - 1) m_topScrollForward = page == 0;
    if (m_topScrollForward)
        m_topScroll->showNextPage();
    else
        m_topScroll->showPrevPage();
}
