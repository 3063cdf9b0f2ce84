/*
 * Fills the add menu, with requests above and recommended players below, and runs the search by
 * name or id. Opening it fetches the requests and then the recommended players, builds both lists
 * and only then shows the menu. While it is open, onRequestsUpdated rebuilds the requests when
 * they have changed and keeps the shown player selected if she still has a row. The two lists
 * share one column, so setAddScrollLayerLayoutView has to run after either is replaced or loses
 * rows. A search that finds somebody fills a list of its own and switches to the result menu.
 */
#include "Classes/game/friend/FriendScene.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "gxlib/GXEditBox.h"

#include <charconv>

namespace {

using enum FriendScroll::Kind;

constexpr std::size_t MostRecommended = 5, ShortestName = 3;
constexpr int LongestSearch = 32, RobotGuide = 10600;
constexpr float SlideUpTime = 0.2f;

// Refers to the manager's own list, so whoever sorts or cuts it has to work on a copy.
const FriendManager::Friends& listOf(FriendType type)
{
    return FriendManager::instance()->getFriendsByFriendType(type);
}

} // namespace

// --- the add menu ---

void FriendScene::onAddButtonClick()
{
    playButtonEffect();
    // Hidden while the fetches run, so she can't start them twice.
    setShown("friend_add_button", false);
    // Only None and GameFriends pass this comparison, so the button doesn't turn up in a menu that
    // goes without it.
    const auto failed = [this] { setShown("friend_add_button", menu_ <= MenuStatus::GameFriends); };
    const auto open = [this] {
        // The lists must be there before showMenu, which sets the buttons by them and picks a row.
        // Its own refreshRequests then finds the rows up to date and leaves them.
        initAddFriendMenu(listOf(FriendType::Recommended));
        showMenu(MenuStatus::AddFriend, true);
        setAddButtonCount();
        GuideModel::getInstance()->completeStep("100604");
    };
    // She looks for the request of which her friend has just told her.
    fetch(
        FriendType::Asking, true, GameErrorCode::FriendRequestList,
        [=, this] { fetch(FriendType::Recommended, false, GameErrorCode::RecommendedPlayers, open, failed); }, failed);
}

void FriendScene::setAddButtonCount()
{
    const int count = static_cast<int>(listOf(FriendType::Asking).size());
    setCountOnButton(need<QzSprite>("friend_add_button"), nullptr, count, 0.85f);
}

void FriendScene::initAddFriendMenu(const Friends& recommended)
{
    // The boxes are made once and kept. Each later call only empties them.
    if (!nameBox_)
        nameBox_ = InputField{.longest = LongestSearch, .hintId = "1651"}.putOn(need<QzLayer>("search_box_label"));
    if (!idBox_)
        idBox_ = InputField{InputField::Word, LongestSearch, "1681"}.putOn(need<QzLayer>("search_id_box_label"));
    nameBox_->setText("");
    idBox_->setText("");

    refreshRequests();
    initRecommendedFriendScroll(recommended);
    isAddMenuStale_ = false;
}

void FriendScene::refreshRequests()
{
    Friends requests = listOf(FriendType::Asking);
    // Leaving an unchanged list alone keeps its selection and its scroll position.
    if (lists(Requests, requests)) return;
    FriendScroll::sortFriendList(requests);
    putScroll(Requests, requests);
    setAddScrollLayerLayoutView();
}

void FriendScene::onRequestsUpdated()
{
    setAddButtonCount();
    // The count on the button is kept up in every menu, the rows only while the add menu is open.
    if (menu_ != MenuStatus::AddFriend || lists(Requests, listOf(FriendType::Asking))) return;
    refreshRequests();
    refreshButtons();
    for (const FriendScroll::Kind kind : {Requests, Recommended}) {
        FriendRow* row = scrolls_[kind] ? scrolls_[kind]->getFriendById(shownId_) : nullptr;
        if (!row) continue;
        // Row 4 scrolls to 3, and row 0 stays at 0 instead of becoming -1.
        scrolls_[kind]->scrollToRow(std::max(0, scrolls_[kind]->getItemIndex(row) - 1)); // one above it is in sight
        // The player on the left is the same as before, so only the row is marked and nothing
        // slides.
        return select(row);
    }
    showFirstPlayerToAdd();
}

void FriendScene::initRecommendedFriendScroll(Friends players)
{
    FriendManager& manager = *FriendManager::instance();
    FriendScroll::sortFriendList(players);
    // The vector is a copy, but its pointers lead to the shared Friend objects, so the relation
    // written here is seen wherever the same object is used.
    for (Friend* player : players) player->type = manager.relationTo(player->id);
    // Inserted after sorting, so the robot stands first whatever her collection, and before the
    // cut, so she isn't dropped: 5 players and the robot make 6, and the last player goes.
    if (isInRobotGuide()) players.emplace(players.begin(), manager.getRobotFriend());
    if (players.size() > MostRecommended) players.resize(MostRecommended);
    putScroll(Recommended, players);
    setAddScrollLayerLayoutView();
    refreshButtons();
    if (!isInRobotGuide()) return;
    // Needs the row that putScroll has just made.
    setRowStatus(Recommended, {Friend::RobotId}, Friend::IsStranger);
    runActionDelay(0.5f, [this] { triggerGuideLayerNextStep(); });
}

// Without requests the recommended players slide up and take their room.
void FriendScene::setAddScrollLayerLayoutView()
{
    auto *requests = need<QzLayer>("requested_layer"), *recommended = need<QzLayer>("recommended_layer");
    showsRequests_ = scrolls_[Requests] && scrolls_[Requests]->getItemCount() > 0;
    requests->setVisible(showsRequests_);

    const Vec2 home = recommended->getSavedPosition();
    // The raised layer ends where the top of the requests was. With requests at y 300 and 200
    // high, and recommended 400 high with its home at 40, raised is 100 and gain is 60.
    const float raised = requests->y() + requests->contentSize().height - recommended->contentSize().height;
    const float gain = showsRequests_ ? 0 : raised - home.y;
    // A slide still running would go on moving the layer after it has been put back home.
    recommended->stopAllActions();
    if (showsRequests_)
        recommended->setPosition(home);
    else
        recommended->runActionMoveTo(SlideUpTime, {home.x, raised});
    const Size room = need<QzLayer>("recommended_scroll_rect")->contentSize();
    // The rect reaches below the layer by what the layer has risen. With a gain of 60 it starts at
    // -60 and is 60 higher, so the lower edge stays in place. Home and room are fixed values, so
    // repeated calls don't add up.
    if (scrolls_[Recommended]) scrolls_[Recommended]->setScrollRect({0, -gain, room.width, room.height + gain});
}

void FriendScene::onRecommendedRefreshButtonClick()
{
    playButtonEffect();
    fetch(FriendType::Recommended, true, GameErrorCode::RecommendedPlayers, [this] {
        initRecommendedFriendScroll(listOf(FriendType::Recommended));
        FriendRow* first = selectedOrFirst(Recommended);
        // While a request is selected, the new recommendations leave it and the shown player
        // alone.
        if (!first || (scrolls_[Requests] && scrolls_[Requests]->selectedRow())) return;
        select(first);
        slideToPlayer(first->player());
    });
}

// --- the search ---

void FriendScene::onSearchExecButtonClick()
{
    playButtonEffect();
    // The size is in bytes, not characters: in UTF-8 a single character of three bytes is long
    // enough.
    if (nameBox_->getText().size() < ShortestName) return tell("1655");
    // The search doesn't go through fetch, so the cover is put up here and taken down in
    // onSearchReply.
    showCoverLayer(true);
    FriendManager::instance()->reqSearchFriend(nameBox_->getText(),
                                               whileShown([this](int code) { onSearchReply(code); }));
}

void FriendScene::onSearchExecIdButtonClick()
{
    playButtonEffect();
    const std::string& text = idBox_->getText();
    int id = 0;
    // Fails for empty text and for numbers beyond int, such as 3000000000. It stops at the first
    // character that is no digit and would take 12 from 12a, so the whole text is checked as well.
    const bool fits = std::from_chars(text.data(), text.data() + text.size(), id).ec == std::errc();
    if (!fits || !StringUtils4Me::isNumber(text)) return tell("700157");
    showCoverLayer(true);
    FriendManager::instance()->reqSearchFriendById(id, whileShown([this](int code) { onSearchReply(code); }));
}

void FriendScene::onSearchReply(int code)
{
    hideCoverLayer();
    const Friends& found = listOf(FriendType::Found);
    // Finding nobody is handled like a failure, with a text of its own. The present menu and any
    // earlier result stay.
    if (code != ReplyCode::Success || found.empty())
        return showTextTipByErrorCode(
            TextHelper::translateEntryById(code == ReplyCode::Success ? "1675" : texts::DidNotWork),
            GameErrorCode::FriendSearch, code);
    putScroll(SearchResult, found);
    showMenu(MenuStatus::SearchResult, true);
}

// --- the guide that brings the robot friend ---

bool FriendScene::isInRobotGuide()
{
    const GuideModel& guides = *GuideModel::getInstance();
    // Both must hold: the key names this guide, and the index hasn't reached its number yet.
    return guides.guideKey == std::to_string(RobotGuide) && guides.guideIndex < RobotGuide;
}
