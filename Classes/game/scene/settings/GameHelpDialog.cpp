/*
 * Shows a help topic as a row of pictures with one text below that changes with the page. reload
 * fills texts_ and the picture list side by side, so a page number is valid for both. Turning by
 * swipe or by the next button ends in setContentViewByIndex, which sets the text and decides which
 * of the two buttons is seen.
 */
#include "Classes/game/scene/settings/GameHelpDialog.h"

#include "Classes/common/lists/PagedList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int NextButton = 40058, CloseButton = 40059;

QzLayer* pageWith(const std::string& picture, Size size)
{
    auto* page = engine::create<QzLayer>();
    page->setContentSize(size);
    // A picture that can't be loaded still gives an empty page, which keeps the pages in step with
    // texts_.
    if (QzSprite* sprite = QzSprite::create("game/ui/common/img/helpsystem/" + picture)) {
        sprite->setPosition(size.width / 2, size.height / 2);
        page->addChild(sprite);
    }
    return page;
}

} // namespace

void GameHelpDialog::open(int topicId, PBase* scene, int zOrder)
{
    if (auto* dialog = engine::create<GameHelpDialog>(topicId, scene)) dialog->show(scene, zOrder);
}

bool GameHelpDialog::init(int topicId, PBase* scene)
{
    if (!TipDialog::init("game/json/UI/System/settings/help_popup.json", scene)) return false;
    showLayoutTexts();
    // pages_ is read at the tap, so the button also works on the list that a later reload puts
    // there.
    next_ = putButton(NextButton, [this] {
        pages_->showNextPage();
        setContentViewByIndex(pages_->page());
    });
    close_ = putButton(CloseButton, [this] { closeDialog(); });
    reload(topicId);
    return true;
}

void GameHelpDialog::reload(int topicId)
{
    auto* area = need<QzLayer>("helpinf_img_rect");
    std::vector<QzLayer*> pictures;
    texts_.clear();
    if (const HelpTemplate* topic = HelpTemplate::find(topicId)) {
        write("title_text_label", TextHelper::translateEntryById(topic->name));
        const std::pair<const std::string&, int> pages[] = {
            {topic->Img1, topic->textID1}, {topic->Img2, topic->textID2}, {topic->Img3, topic->textID3},
            {topic->Img4, topic->textID4}, {topic->Img5, topic->textID5}, {topic->Img6, topic->textID6}};
        for (const auto& [picture, textId] : pages) {
            // The first text id below 1 ends the topic: with ids 11, 12, 0, 14 there are two
            // pages, and the fourth is not looked at.
            if (textId < 1) break;
            texts_.push_back(TextHelper::translateEntryById(std::to_string(textId)));
            pictures.push_back(pageWith(picture, area->contentSize()));
        }
    }
    pages_ = PagedList::createIn(area, pictures, need<Node>("page001"));
    pages_->setOnTurned([this](int page) { setContentViewByIndex(page); });
    setContentViewByIndex(0);
}

void GameHelpDialog::setContentViewByIndex(int page)
{
    // The count is signed so that an empty topic works: count - 1 is then -1, and page 0 shows no
    // text and the close button. With three texts, pages 0 and 1 show the next button and page 2
    // the close button.
    const int count = static_cast<int>(texts_.size());
    setDialogRichText("helpinf_txt_label", page >= 0 && page < count ? texts_[page] : "",
                      UILabelHelper::getLabelFontId(need<QzLayer>("helpinf_txt_label")));
    next_->setVisible(page < count - 1);
    close_->setVisible(page >= count - 1);
}
