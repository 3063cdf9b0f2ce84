/*
 * Shows one piece of news in a dialog, with a title line and a rich text that scrolls up and down.
 * init loads the layout before anything is written into it, then fills it through the same two
 * setters that can change the title and content later. dateOf needs no dialog and makes a title
 * from a time.
 */
#include "Classes/game/scene/map/BulletinSystem.h"

#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/lists/QzScrollLayer.h"

#include <ctime>

namespace {

constexpr int CloseButton = 70007, ContentStyle = 1007;

} // namespace

BulletinSystem* BulletinSystem::create(PBase* scene, const std::string& title, const std::string& content)
{
    return engine::create<BulletinSystem>(scene, title, content);
}

bool BulletinSystem::init(PBase* scene, const std::string& title, const std::string& content)
{
    if (!TipDialog::init("game/json/UI/System/bulletin/bulletin.json", scene)) return false;
    write("title_text_label", TextHelper::translateEntryById("500524"));
    setTitleText(title);
    setContentText(content);
    putButton(CloseButton, [this] { closeDialog(); });
    setDialogTouchRect("bulletin_box_bg");
    return true;
}

void BulletinSystem::setTitleText(const std::string& title)
{
    write("bulletin_content_title", TextHelper::translateEntryById("500525") + ' ' + title);
}

void BulletinSystem::setContentText(const std::string& content)
{
    auto* area = need<QzLayer>("bulletin_scroll_rect");
    // Without this, setting the content a second time would put a new list over the old one.
    area->removeAllChildren();
    CusTomRichText* text = CusTomRichTextHelper::createCustomRichTextWithConfig(
        content, ContentStyle, need<QzLayer>("bulletin_txt")->contentSize().width, RichTextAlign::Left);
    text->useAnchor(0, 0);
    // The whole text is a single item as large as the text itself, seen through a window of the
    // area's size.
    auto* list = engine::create<QzVScrollLayer>();
    list->initWithItems({QzScrollItem::create(text, text->contentSize().width, text->contentSize().height)},
                        {{}, area->contentSize()}, {.clickable = false});
    area->addChild(list);
}

// The time is in seconds since 1970. tm_mon counts from 0 and tm_year from 1900, so 5 March 2021
// is held as 2, 5 and 121 and gives "3/5/2021", without leading zeros.
std::string BulletinSystem::dateOf(int64_t time)
{
    const std::time_t seconds = time;
    std::tm date{};
    localtime_r(&seconds, &date);
    return std::to_string(date.tm_mon + 1) + '/' + std::to_string(date.tm_mday) + '/' +
           std::to_string(date.tm_year + 1900);
}
