/*
 * Opens the community pages, shows the share page over a scene and books what a completed share
 * brings. showShareLayer takes a snapshot and remembers the share type; onSharePhotoComplete sends
 * that type to the server. The reply is booked first, which counts the share and receives its
 * items, and then shown by onShareReported if the scene is still there. The count in
 * summaryData.shareCount also decides which bonus is announced for the next share, so displays are
 * refreshed after the booking.
 */
#include "Classes/common/scene/PBaseWidgets.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/store/ShareBonusConfigHelper.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/Settings.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "framework/layouts/QzLayerJson.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace {

// One above the skip button at 8999; the reward of a share opens one higher still, at 9001.
constexpr int ShareZ = 9000;
constexpr int Refused = 9; // the server's answer
enum ShareType { OfRecalledFriends = 13, OfGreetingCard = 14 };
enum ShareStep { Opened = 0, Shared = 1, Rewarded = 4 };

// For the day, for tasks, and for the events that count shares.
void countShare(int type)
{
    GameManager* game = GameManager::getInstance();
    GameTaskUtils::addGameTaskPlane(GameTaskSource::Share, 1);
    ++game->summaryData.shareCount;
    if (type == OfRecalledFriends) game->activityData.shareCodeShared = true;
    if (type == OfGreetingCard) game->activityData.onAddGreetingCardActivityPlane();
}

std::vector<Node*> passingMessages(const Node& scene)
{
    // Collected before anything is hidden, so that showShareLayer brings back exactly these and
    // leaves alone what was hidden already.
    std::vector<Node*> messages;
    for (const Ref<Node>& child : scene.children())
        if (child->isVisible() && child->name() == PassingMessage) messages.push_back(child.get());
    return messages;
}

// --- community pages ---

// community.json has for each page its address, and whether it opens inside the game.
struct Page {
    std::string address;
    bool inside = true;
};

Page communityPage(const std::string& name)
{
    const auto pages = QzLayerJson::readJsonFromFile("community.json");
    // Without the file the address stays empty, which the callers treat as no such page. A page
    // without an _inApp entry opens inside the game.
    if (!pages) return {};
    return {pages->getText(name + "_url"), pages->getInt(name + "_inApp", 1) == 1};
}

void openPage(const std::string& name)
{
    const Page page = communityPage(name);
    if (!page.address.empty()) QzUtils::openURL(page.address, page.inside);
}

// Keeps ASCII letters, digits and the listed marks, and writes any other byte as % and two hex
// digits: + is 0x2B, so a+b becomes a%2Bb.
std::string encodeURIComponent(const std::string& text)
{
    constexpr std::string_view plain = "!'()*-._~", digits = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : text) {
        // char may be signed. Without the cast a byte above 127 could be negative, which isalnum
        // does not accept and which would index outside the digits.
        const auto byte = static_cast<unsigned char>(c);
        if (byte < 128 && (std::isalnum(byte) || plain.find(c) != std::string_view::npos))
            encoded += c;
        else
            (encoded += '%') += {digits[byte >> 4], digits[byte & 15]};
    }
    return encoded;
}

// Tells the forum who comes. Only the forum can read it.
std::string playerToken()
{
    rapidjson::StringBuffer json;
    // The writer escapes quotes and control characters, so a player name cannot break the JSON.
    rapidjson::Writer writer(json);
    writer.StartObject();
    writer.Key("id");
    writer.Int(GameQuestions::get().playerId());
    writer.Key("name");
    writer.String(GameQuestions::get().playerName());
    writer.Key("platform");
    writer.String("android");
    writer.EndObject();
    const Settings::Keys& keys = settings().keys;
    return ZvCryptUtils::base64Encode(ZvCryptUtils::AESEncode(keys.forumKey, keys.forumVector, json.GetString()));
}

} // namespace

void PBase::openFaceBookURL() { openPage("facebook"); }
void PBase::openDiscordURL() { openPage("discord"); }

void PBase::openCommunityURL()
{
    const Page page = communityPage("orvelbbs");
    // The token is base64 and can contain +, / and =, which may be misread in an address unless
    // they are encoded.
    if (!page.address.empty()) QzUtils::openURL(page.address + encodeURIComponent(playerToken()), page.inside);
}

bool PBase::hasCommunityURL() { return !communityPage("orvelbbs").address.empty(); }

// --- the share page ---

ShareLayer* PBase::getShareLayer() const { return widgets_->share; }

void PBase::showShareLayer(Node* node, const std::string& background, int type, std::function<void()> onClosed)
{
    // The page is created once and later reused with a new background.
    if (widgets_->share)
        widgets_->share->setBgSprite(background);
    else {
        widgets_->share = ShareLayer::create(background);
        if (!widgets_->share) return;
        widgets_->share->setVisible(false);
        addChild(widgets_->share, ShareZ);
    }
    m_shareType = type;
    // The default brings back what onShareLayerBefore hides; an onClosed from the caller takes its
    // place.
    if (!onClosed) onClosed = [this, node] { onShareLayerClosed(node); };
    widgets_->share->setOnClosed(std::move(onClosed));
    onShareLayerBefore(nullptr);
    const std::vector<Node*> messages = passingMessages(*this);
    // Hidden just around the snapshot, so that passing messages are not in the picture.
    for (Node* message : messages) message->setVisible(false);
    widgets_->share->showSnapshot(node ? node : this, {}, type != OfGreetingCard, false);
    for (Node* message : messages) message->setVisible(true);
    onShareLayerAfter(nullptr);
    trackShareEvent(Opened);
}

void PBase::onShareLayerBefore(Node*)
{
    if (widgets_->skipButton) {
        // Saved first, since the button may be hidden already and should then stay so after the
        // share page closes.
        widgets_->skipButton->saveCurrentVisible();
        widgets_->skipButton->setVisible(false);
    }
    setTouchEffectLayerVisible(false);
}

void PBase::onShareLayerClosed(Node*)
{
    setTouchEffectLayerVisible(true);
    if (widgets_->skipButton) widgets_->skipButton->restoreSavedVisible();
}

void PBase::trackShareEvent(int step)
{
    if (step != Opened && step != Shared) return;
    BrightmereHelper::trackSingleEvent("share",
                                       {BrightmereHelper::getShareSource(getGameNumber()), std::to_string(step)});
}

// --- a completed share ---

// She may leave before the reply is there; what it brings is hers all the same.
void PBase::onSharePhotoComplete()
{
    // whileShown wraps the part that uses the scene. book captures a copy of the type and no this,
    // so counting and receiving do not need the scene.
    auto show = whileShown([this](int code, const Json* data) { onShareReported(code, data); });
    auto book = [type = m_shareType, show](int code, const Json* data) mutable {
        if (code == 0 && data && data->getInt("rt") == 0) {
            // Has to come before show, which refreshes the bonus display from the new shareCount.
            countShare(type);
            receiveItems(data->find("items"));
        }
        show(code, data);
    };
    const auto bookLate = [type = m_shareType](const Json& reply) {
        countShare(type);
        // onShareReported plays no part here, so the award goes out as an event to whichever scene
        // listens by then.
        Events::get().dispatch("EVENT_SHOW_AWARD", receiveItems(reply.find("items")));
    };
    NetworkDataHelper::faceBookShareReq(m_shareType, {book, {.book = bookLate}});
    trackShareEvent(Shared);
}

void PBase::onShareReported(int code, const Json* data)
{
    if (code != 0 || !data) return;
    const int result = data->getInt("rt");
    if (result == Refused) tell(texts::DidNotWork);
    if (result != 0) return;

    AppsflyerHelper::trackEvent("sharetofb");
    widgets_->refreshShareBonus();
    const Json* items = data->find("items");
    showShareRewards(items ? reportShareReward(*items) : std::vector<ItemCount>());
    initShareBonusButton();
    if (m_shareType == OfRecalledFriends) Events::get().dispatch("share_recall_code_nof");
}

std::vector<ItemCount> PBase::reportShareReward(const Json& items)
{
    // Reads the items again for tracking and display; book has already received them.
    const std::vector<ItemCount> rewards = readItems(&items);
    std::vector<BrightmereEvent> events = BrightmereHelper::genRewardItemEvents(rewards, BrightmereSource::Share);
    if (getGameNumber() == GameNumber::ContestResult) events.push_back(BrightmereEvent("share", {"4", "1"}));
    BrightmereHelper::trackEvent(events);
    trackShareEvent(Rewarded);
    return rewards;
}

void PBase::showShareRewards(const std::vector<ItemCount>& rewards)
{
    // One card, for the first item. The Reward ribbon also keeps a box from opening the dialog for
    // its contents.
    if (!rewards.empty())
        showItemDetail(rewards.front().itemId, rewards.front().count, ShareZ + 1, PopsIn, RibbonType::Reward,
                       ButtonType::None);
}

// --- what the next share brings ---

void PBase::Widgets::refreshShareBonus() const
{
    // The cast gives null when no detail is open or when the dialog is of another kind.
    if (auto* detail = dynamic_cast<ItemDetail*>(itemDetail.get())) detail->refreshShareButton();
    if (share) share->initShareBonus();
}

void PBase::showShareBonus(QzSprite* icon, Label* label, QzSprite* background)
{
    // Looks up the bonus of the next share: after 2 shares, that of the third. If there is none,
    // icon, label and background are hidden.
    const ShareBonusTemplate* bonus =
        ShareBonusConfigHelper::getShareBonusConfigByShareCount(GameManager::getInstance()->summaryData.shareCount + 1);
    if (bonus) {
        icon->loadSpriteTexture("game/ui/common/item/icon/" + bonus->icon + ".png");
        label->setText("+" + std::to_string(bonus->rewardNumber));
    }
    icon->setVisible(bonus);
    label->setVisible(bonus);
    if (background) background->setVisible(bonus);
}

void PBase::refrishShareReward()
{
    QzSprite* icon = m_sceneJson ? m_sceneJson->getSubSprite("share_bonus_icon") : nullptr;
    QzLayer* place = m_sceneJson ? m_sceneJson->getSubLayer("share_bonus_label") : nullptr;
    if (!icon || !place) return;
    // Takes the label already attached to the place, if there is one, before making another.
    auto* label = place->userObjectAs<Label>();
    if (!label) label = UILabelHelper::createLabel(place);
    showShareBonus(icon, label, m_sceneJson->getSubSprite("share_bonus_bg"));
}

void PBase::setShareRewardVisible(bool visible)
{
    // Without a scene layout or a share_layer in it, nothing happens.
    if (Node* layer = m_sceneJson ? m_sceneJson->getSubNode("share_layer") : nullptr) layer->setVisible(visible);
}
