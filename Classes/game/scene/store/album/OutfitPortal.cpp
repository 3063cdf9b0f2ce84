#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/store/album/OutfitPageScroll.h"
#include "Classes/game/scene/store/album/OutfitScrollMenu.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/store/StoreDeals.h"
#include "Classes/game/util/text/OutOf.h"
#include "config/tables/Outfits.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/layouts/QzLayerJsonPreload.h"

namespace {

constexpr char Layout[] = "game/json/UI/System/outfits/outfits.json";
constexpr int FirstPage = 1;

ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }

const OutfitBase* firstWithReward()
{
    for (const OutfitsNameTemplate* page : OutfitConfigHelper::getOutfitPageList())
        if (const auto outfits = catalogue().getAllCanGetRewardOutfitByPage(page->id(), false); !outfits.empty())
            return outfits.front();
    return nullptr;
}

// The album: its pages, how far the open one is, and its outfits.
class OutfitPortal : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::OutfitPortal; }

    bool init(const OutfitPortalCommand* command)
    {
        if (!PBase::init()) return false;
        initSceneJson(Layout);
        if (!m_sceneJson) return false;
        adaptOnResolution();
        initTopDisplay();

        auto* strip = need<QzLayer>("outfit_page_scroll_rect");
        pages_ =
            engine::create<OutfitPageScroll>(Rect({}, strip->contentSize()), need<QzLayer>("outfit_page_entry_layer"),
                                             [this](int page) { onOutfitPageClick(page); });
        strip->addChild(pages_);
        outfits_ = OutfitScrollMenu::in(need<QzLayer>("outfit_scroll_rect"), need<QzLayer>("outfit_entry_layer"));

        const OutfitBase* outfit = command ? catalogue().getOutfitById(command->outfitId) : firstWithReward();
        openedOn_ = outfit ? outfit->pageId : FirstPage;
        showPage(openedOn_, outfit ? outfit->id : 0);
        return true;
    }

    void onEnter() override
    {
        PBase::onEnter();
        listen("EVENT_LATE_ANSWER", [this](Event&) {
            for (OutfitScrollMenuItem* row : outfits_->rows()) row->refresh();
            if (const OutfitBase* outfit = catalogue().getOutfitById(lastSeen_)) initSummary(outfit->pageId);
            showClaims();
        });
        pages_->scrollToPage(openedOn_);
        outfits_->playEnterAni();
    }

    void updateEnterCommand(int) override
    {
        SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), OutfitPortalCommand::create(lastSeen_));
    }

    void onOutfitCountChanged(int outfitId) override
    {
        const OutfitBase* outfit = catalogue().getOutfitById(outfitId);
        if (OutfitPageItem* page = outfit ? pages_->getPageById(outfit->pageId) : nullptr) page->refreshRewardCount();
    }

private:
    void adaptOnResolution()
    {
        const float aside = (m_visibleSize.width - m_sceneJson->contentSize().width) / 2;
        for (const char* name : {"outfit_page_scroll_rect", "outfit_scroll_rect"}) {
            auto* area = need<QzLayer>(name);
            area->setX(area->x() - aside);
            area->setContentSize({area->contentSize().width + 2 * aside, area->contentSize().height});
        }
    }

    void showPage(int page, int outfitId)
    {
        const auto outfits = catalogue().getOutfitsByPage(page, true);
        lastSeen_ = outfitId == 0 && !outfits.empty() ? outfits.front()->id : outfitId;
        pages_->setSelectedPage(page);
        initSummary(page);
        outfits_->setOutfits(outfits);
        for (OutfitScrollMenuItem* row : outfits_->rows())
            row->setEvents([this](auto* tapped) { onOutfitItemClick(tapped->getOutfitBase()); },
                           [this](auto* tapped) { onOutfitItemRewardClick(tapped); });
        if (const OutfitScrollMenuItem* row = outfits_->getRowById(outfitId))
            outfits_->setScrollToPosByIndex(row->index);
    }

    void initSummary(int page)
    {
        const std::size_t total = catalogue().getOutfitsByPage(page, false).size();
        const std::size_t done = catalogue().getFinishOutfitByPage(page).size();
        const std::size_t percent = total == 0 ? 0 : done * 100 / total;
        write("summary_icon_label", OutfitConfigHelper::getOutfitPageName(page));
        write("summary_bar_label", outOf(done, total));
        write("summary_percent_label", std::to_string(percent) + "%");
        ProgressNode* bar = LayoutPart(m_sceneJson).bar("summary_bar");
        if (!bar) return;
        bar->stopAllActions();
        bar->setPercentage(0);
        bar->runAction(act::progressTo(0.5f, static_cast<float>(percent)));
    }

    void onOutfitPageClick(int page)
    {
        AudioHelper::getInstance()->playGameEffect("Common:button2");
        showPage(page, 0);
        outfits_->playEnterAni();
    }

    void onOutfitItemClick(OutfitBase* outfit)
    {
        AudioHelper::getInstance()->playGameEffect("Common:button3");
        lastSeen_ = outfit->id;
        openScene(GameNumber::OutfitDetail,
                  OutfitDetailCommand::create(outfit, catalogue().getOutfitsByPage(outfit->pageId, true)));
    }

    void onOutfitItemRewardClick(const OutfitScrollMenuItem* row)
    {
        playButtonEffect();
        if (row->getRewardClaimStatus() != OutfitScrollMenuItem::Claimable) return;
        const int outfitId = row->getOutfitBase()->id;
        claimOutfitReward(outfitId, whileShown([this] { showClaims(); }));
    }

    void showClaims()
    {
        for (OutfitScrollMenuItem* row : outfits_->rows())
            if (row->getOutfitBase()->isRewarded) row->setRewardClaimStatus(OutfitScrollMenuItem::Claimed);
        for (const OutfitsNameTemplate* page : OutfitConfigHelper::getOutfitPageList())
            pages_->getPageById(page->id())->refreshRewardCount();
    }

    int openedOn_ = FirstPage;
    int lastSeen_ = 0;                  // the outfit to come back to
    OutfitPageScroll* pages_ = nullptr; // children
    OutfitScrollMenu* outfits_ = nullptr;
};

} // namespace

PBase* createOutfitPortal(SceneEnterCommand* command)
{
    return engine::create<OutfitPortal>(commandAs<OutfitPortalCommand>(command));
}

void preloadOutfitPortal(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }
