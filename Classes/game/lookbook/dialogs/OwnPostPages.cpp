/*
 * Loads the player's posts and lays them out as cards in a paged list inside another dialog.
 * loadInto sends the request and offers a retry on failure; its reply goes to fill, which makes
 * the cards, spreads them over pages and connects the taps. Pictures are drawn only as their page
 * comes near, through onShow of the card.
 */
#include "Classes/game/lookbook/dialogs/OwnPostPages.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/PagedList.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/rows/LookBookRow.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/data/Json.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/ZvModalDialog.h"

bool LookBookDeleteLogItem::init(QzLayer* pattern, LookBookLogInfo* post)
{
    if (!QzLayer::init()) return false;
    // Held by a Ref, because the list of posts that the card was made from is gone once the reply
    // is handled.
    post_ = post;
    setName("look_" + post->attribute.key.logId);
    setContentSize(pattern->contentSize());
    LayoutPart::copy(pattern, this).show("lbevent_icon", post->isInRunningEvent());
    showReactionCounts(this, post->attribute);
    setChosen(false);
    return true;
}

void LookBookDeleteLogItem::onShow()
{
    auto* area = LayoutPart(this).find<QzLayer>("look_img");
    // Makes repeated calls harmless: an area that already has a child is left as it is.
    if (!area || !area->children().empty()) return;
    QzLayer* picture = post_->createShowLayer();
    picture->setPosition(0, 0);
    area->setClipArea({{}, area->contentSize()});
    area->addChild(picture);
}

// The visible tick is the state itself; there is no separate flag to keep in step.
void LookBookDeleteLogItem::setChosen(bool chosen) { findByName("look_select_layer")->setVisible(chosen); }
bool LookBookDeleteLogItem::isChosen() const { return findByName("look_select_layer")->isVisible(); }

namespace {

using Card = LookBookDeleteLogItem;

constexpr int PerPage = 2;

std::vector<QzLayer*> pagesOf(const std::vector<QzLayer*>& entries, Size size)
{
    std::vector<QzLayer*> pages;
    for (int place = 0; QzLayer * entry : entries) {
        if (place % PerPage == 0) pages.emplace_back(create<QzLayer>())->setContentSize(size);
        entry->useAnchor(0.5f, 0);
        // The anchor is at the middle of the bottom edge, so x is the centre of the entry's half.
        // On a page 600 wide the first entry is at 150 and the second at 450, and the third opens
        // a new page.
        entry->setPosition(size.width * (static_cast<float>(place++ % PerPage) + 0.5f) / PerPage, 0);
        entry->setVisible(true);
        // Entries may already have a parent, as firstEntry does in the layout, so they are moved
        // and not just added.
        entry->moveTo(pages.back());
    }
    return pages;
}

void fill(const OwnPostPages& pages, TipDialog* dialog, const LookBookLogInfoVector& posts)
{
    std::vector<Card*> cards;
    for (const auto& post : posts) cards.push_back(create<Card>(dialog->need<QzLayer>("look_img_layer"), post.get()));
    std::vector<QzLayer*> entries(cards.begin(), cards.end());
    // It counts as an entry, so with it the list is not empty even if there are no posts.
    if (pages.firstEntry) entries.insert(entries.begin(), pages.firstEntry);
    dialog->need<Node>("look_empty_layer")->setVisible(entries.empty());
    if (entries.empty()) return;

    auto* area = dialog->need<QzLayer>(pages.area);
    PagedList* list =
        PagedList::createIn(area, pagesOf(entries, area->contentSize()), dialog->need<Node>("look_page001"));
    list->setName("look_pages");
    // The next page too: a finger pulls it into view.
    const auto draw = [entries](int page) {
        // Starts from the first entry, since drawn cards skip themselves. Page 0 draws up to 4
        // entries and page 1 up to 6, cut to the number there are. The cast passes over
        // firstEntry, which is no card.
        for (int i = 0; i < std::min<int>((page + 2) * PerPage, std::ssize(entries)); ++i)
            if (auto* card = dynamic_cast<Card*>(entries[i])) card->onShow();
    };
    list->setOnTurned(draw);
    // The first page is shown without a turn, so it is drawn by hand.
    draw(0);
    for (Card* card : cards) {
        onCellTap(LayoutPart(card).sprite("look_img_bg"), [onTap = pages.onTap, card, cards] {
            AudioHelper::getInstance()->playGameEffect("Common:button1");
            onTap(card, cards);
        });
    }
}

} // namespace

void OwnPostPages::loadInto(TipDialog* dialog, PBase* scene) const
{
    // The lambdas copy the whole struct, so the caller's OwnPostPages may be a temporary that is
    // gone before the reply or a retry.
    const auto again = dialog->whileShown([pages = *this, dialog, scene] { pages.loadInto(dialog, scene); });
    const auto offerRetry = [again, scene, order = dialog->getTipModalDialog()->zOrder() + 1](int) {
        CommonGameDialog::showNetRetryDialog(scene, again, true, order);
        return true;
    };
    const auto show = dialog->whileShown([pages = *this, dialog](const Json& reply) {
        const auto posts = LookBookLogInfoVector::createWithJson(reply.get("lblogs"));
        fill(pages, dialog, posts);
        // Counts the posts alone, without firstEntry, and so brings the stored number in line with
        // the reply.
        setPostCount(static_cast<int>(posts.size()));
    });
    NetworkDataHelper::lbGetSelfLogsReq(GameManager::getInstance()->playerData.userCode,
                                        awaitReply(scene, {.onFailed = offerRetry}, show));
}
