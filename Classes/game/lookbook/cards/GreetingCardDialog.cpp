/*
 * Lets her choose a post, a letter paper or both for the card, and edit the words on the paper.
 * The mode decides which page comes first and whether she is led from posts to papers by step
 * buttons. showGreetingCardDialog builds the dialog, fills in the posts unless just a paper is
 * wanted, and then shows it. Nothing reaches the scene until confirm(), which hands over the
 * choice and closes; the text popup works the same way with its second button.
 */
#include "Classes/game/lookbook/cards/GreetingCardDialog.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/lists/PagedList.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/cards/CardGoods.h"
#include "Classes/game/lookbook/cards/GreetingCardScene.h"
#include "framework/nodes/ZvToolbar.h"
#include "gxlib/GXEditBox.h"

namespace {

using Mode = GreetingCardChoice;

// One layout holds both pages, and showPage() switches between them. mode_ stays as it was given
// and says what the dialog is for; the page on view is read from the visibility of the layers.
class GreetingCardDialog : public TipDialog {
public:
    bool init(GreetingCardScene* scene, Mode mode, int letterPaperId)
    {
        if (!TipDialog::init("game/json/UI/System/greetingcard/greetingcard_choose.json", scene)) return false;
        scene_ = scene;
        mode_ = mode;
        firstPaperId_ = letterPaperId;
        for (const char* name : {"title_text_label", "look_choose_txt_label", "letter_choose_txt_label"})
            writeOwnText(name);
        writeWrapped(need<QzLayer>("look_nolook_label"));
        MoneyStrip().init(*this, scene);
        // May come before the papers are built; the grid then has no cells and the refresh does
        // nothing.
        listen("EVENT_LATE_ANSWER", [this](Event&) { papers_.refresh(); });
        setDialogTouchRect("choose_popup");

        onTap("look_build_btn", [this] { buildLook(); });
        buildButton_ = putButton(40073, [this] {
            if (hasFreeLookSlot())
                buildLook();
            else
                showLookBookSlotLimitDialog(scene_, 2002);
        });
        nextButton_ = putButton(40072, [this] { goOn(); });
        backButton_ = putButton(40074, [this] { showPage(Mode::Post); });
        // With two steps the next button confirms on the last page, so this one would let her skip
        // the papers.
        putButton(40075, [this] { confirm(); })->setVisible(mode != Mode::PostAndPaper);
        if (mode == Mode::PostAndPaper) leadBack();
        showPage(mode == Mode::Paper ? Mode::Paper : Mode::Post);
        return true;
    }

    // Two on a page, which are drawn when it is first seen.
    void setLogs(const LookBookLogInfoVector& posts, const std::string& logId)
    {
        need<Node>("look_nolook_layer")->setVisible(posts.empty());
        nextButton_->setGrayEnabled(posts.empty());
        if (posts.empty()) return;

        posts_ = posts;
        std::vector<QzLayer*> pages;
        for (std::size_t i = 0; i < posts.size(); ++i) {
            if (i % 2 == 0) pages.push_back(engine::create<QzLayer>());
            addCell(pages.back(), i);
            // If the id is empty or not among the posts, chosen_ keeps its 0 and the first post is
            // chosen.
            if (posts[i]->attribute.key.logId == logId) chosen_ = i;
        }
        choose(chosen_);
        PagedList* list = PagedList::createIn(need<QzLayer>("look_thumbnail_rect"), pages, need<Node>("look_page001"));
        list->setOnTurned([this](int page) { drawPage(page); });
        list->openAt(static_cast<int>(chosen_ / 2));
        // Draws the opening page whether or not openAt() reports a turn; drawing twice does no
        // harm, as drawPage() passes over places that are filled.
        drawPage(list->page());
    }

private:
    // Without a look there is no card to stay for.
    void leadBack()
    {
        // Calls the base version by name, since the scene's own onBackButtonClick() would first
        // ask whether to leave.
        const auto leave = [scene = scene_] { scene->PBase::onBackButtonClick(); };
        onTap("title_close", leave);
        addChild(ZvToolbar::createBackKey([this, leave] {
            if (isEnabled() && !scene_->isCovered()) leave();
        }));
    }

    void onShow() override { setClickOutsideCloseByTipModalDialog(mode_ != Mode::PostAndPaper); }

    void showPage(Mode page)
    {
        const bool isPapers = page == Mode::Paper, hasSteps = mode_ == Mode::PostAndPaper;
        need<Node>("look_choose_layer")->setVisible(!isPapers);
        need<Node>("letter_choose_layer")->setVisible(isPapers);
        need<Node>("money_layer")->setVisible(isPapers);
        nextButton_->setVisible(hasSteps);
        buildButton_->setVisible(hasSteps && !isPapers);
        backButton_->setVisible(hasSteps && isPapers);
        // The papers are built when their page is first seen and then kept, so going back to the
        // posts and forth again doesn't lose the chosen paper.
        if (!isPapers || papers_.isBuilt()) return;
        papers_.init(*this, scene_, letterPapers(), firstPaperId_);
    }

    void addCell(QzLayer* page, std::size_t index)
    {
        // Cells must be added in the order of the posts: drawPage() and choose() use one index for
        // both lists.
        const LayoutPart part = cells_.emplace_back(LayoutPart::copy(need<QzLayer>("look_thumbnail_img_layer"), page));
        auto* cell = static_cast<QzLayer*>(part.root());
        cell->setName("look_" + std::to_string(index + 1));
        cell->setX(index % 2 == 0 ? 5 : cell->contentSize().width + 32.2f);
        cell->setCustomizeTouchRect(cell->getSelfRectInNode(), true); // the picture is larger than what is seen of it
        onCellTap(cell, [this, index] { choose(index); });
    }

    void drawPage(int page)
    {
        // Page 1 holds the posts 2 and 3; with three posts in all, 3 is out of range and is passed
        // over.
        for (const int index : {2 * page, 2 * page + 1}) {
            if (index < 0 || index >= std::ssize(cells_)) continue;
            auto* place = cells_[index].find<QzLayer>("look_thumbnail_img");
            if (!place || !place->children().empty()) continue;
            place->setClipArea(place->getSelfRectInNode());
            place->addChild(posts_[index]->createShowLayer());
        }
    }

    void choose(std::size_t index)
    {
        chosen_ = index;
        // Goes through the whole list, not just the new cell, so that the former mark is taken
        // off.
        for (std::size_t i = 0; i < cells_.size(); ++i) cells_[i].show("look_choice_icon", i == index);
    }

    void buildLook()
    {
        playButtonEffect();
        startNewLook(scene_);
    }

    void goOn()
    {
        if (need<Node>("letter_choose_layer")->isVisible()) return confirm();
        if (!posts_.empty()) showPage(Mode::Paper);
    }

    void confirm()
    {
        // In Paper mode setLogs() isn't called, so posts_ is empty and the scene keeps the post it
        // has.
        if (!posts_.empty()) scene_->setLogData(posts_[chosen_]->attribute.key.logId);
        // In Post mode the papers were not built and chosenId() would give 0, which would take the
        // letter off the card.
        if (mode_ != Mode::Post) scene_->setLetter(papers_.chosenId());
        closeAndPlayCloseEffect();
    }

    GreetingCardScene* scene_ = nullptr;
    Mode mode_{};
    TextButton *buildButton_ = nullptr, *nextButton_ = nullptr, *backButton_ = nullptr; // in the layout
    LookBookLogInfoVector posts_;
    std::vector<LayoutPart> cells_; // one for each post
    std::size_t chosen_ = 0;
    CardGoodsGrid papers_;
    int firstPaperId_ = 0;
};

} // namespace

void showGreetingCardDialog(GreetingCardScene* scene, Mode mode, const LookBookLogInfoVector& posts,
                            const std::string& logId, int letterPaperId)
{
    auto* dialog = create<GreetingCardDialog>(scene, mode, letterPaperId);
    if (!dialog) return;
    if (mode != Mode::Paper) dialog->setLogs(posts, logId);
    dialog->show(scene);
}

void showGreetingEditDialog(GreetingCardScene* scene, const std::string& text)
{
    constexpr int LongestGreeting = 150;
    PopupDialog* popup = PopupDialog::createWithConifg(1112, scene, false);
    if (!popup) return;
    gxlib::GXEditBox* box =
        InputField{.longest = LongestGreeting, .hintId = "600026"}.putOn(popup->need<QzLayer>("mood_input_label"));
    box->setLabelDisplayWidth(box->contentSize().width);
    box->setText(text);
    popup->setButtonEvent(1, [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); });
    // The text goes to the scene before the popup that holds the box is closed. An empty text is
    // handed on too, and it brings back the scene's hint.
    popup->setButtonEvent(2, [scene, box](TipDialog* dialog) {
        scene->setLetterText(box->getText());
        dialog->closeAndPlayCloseEffect();
    });
    popup->show(scene);
    popup->setClickOutsideCloseByTipModalDialog(true);
}
