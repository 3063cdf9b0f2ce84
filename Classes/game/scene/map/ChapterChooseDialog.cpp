/*
 * Shows chapters as a scrolling grid and hands the tapped one to the caller's callback if it is
 * open. The layout's "chapter_layer" is the model for it all: entries are its clones, and its size
 * determines the cells and rows. Whether a chapter is open is asked once, when its entry is built;
 * the picture, the name plate and the click all follow that answer.
 */
#include "Classes/game/scene/map/ChapterChooseDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Arrows.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>
#include <span>

namespace {

constexpr char Layout[] = "game/json/UI/System/level/level_choose.json";
constexpr size_t ChaptersInRow = 3;
// In points. The height of a row already includes BetweenChapters, and the list adds BetweenRows
// to it. NearEnd is how far before the end of the list the arrow disappears.
constexpr float BetweenChapters = 40, BetweenRows = 18, NearEnd = 75;

class ChapterChooseDialog : public TipDialog {
public:
    bool init(PBase* scene, bool advanced, std::function<void(int)> travel)
    {
        if (!TipDialog::init(Layout, scene)) return false;
        travel_ = std::move(travel);
        showMode(advanced);
        showLayoutTexts();
        // Only its clones are to be seen; createEntry makes each of them visible again.
        need<QzLayer>("chapter_layer")->setVisible(false);
        showChapters(ChapterConfigHelper::getChapterList(advanced));
        setDialogTouchRect("bg");
        return true;
    }

private:
    // Once there are master chapters, too.
    void showMode(bool advanced)
    {
        need<QzLayer>("mode_layer")->setVisible(ChapterConfigHelper::isAdvancedChapterPreConditionFinished());
        // For the normal mode the icon and label stay as the layout has them.
        if (!advanced) return;
        need<QzSprite>("normal_icon")->loadSpriteTexture("game/ui/common/button/mode_change_button/master_bg.png");
        write("mode_label", TextHelper::translateEntryById("804031"));
    }

    void showChapters(const std::vector<int>& chapters)
    {
        ObjectList<QzScrollItem> rows;
        // Seven chapters give rows of 3, 3 and 1. The minimum keeps the last span within the list,
        // and an empty list gives no rows at all.
        for (size_t first = 0; first < chapters.size(); first += ChaptersInRow)
            rows.push_back(
                createRow(std::span(chapters).subspan(first, std::min(ChaptersInRow, chapters.size() - first))));
        auto* frame = need<QzLayer>("chapter_scroll_rect");
        const bool hasMore =
            rows.size() * need<QzLayer>("chapter_layer")->contentSize().height > frame->contentSize().height;
        QzScrollLayer* list = QzScrollLayer::create(false);
        list->initWithItems(std::move(rows), Rect({}, frame->contentSize()),
                            {.clickable = false, .itemSpacing = BetweenRows});
        frame->addChild(list, 100);

        auto* more = need<QzSprite>("page");
        more->setVisible(hasMore);
        // When all rows fit, the arrow stays hidden and nothing needs to be watched.
        if (!hasMore) return;
        bob(more);
        // Checked again and again, because the player can scroll either way: the arrow goes within
        // 75 points of the end and comes back when the list is scrolled back.
        schedule(
            "more", [list, more](float) { more->setVisible(list->y() < list->getMaxPosition() - NearEnd); }, 0);
    }

    QzScrollItem* createRow(std::span<const int> chapters)
    {
        const Size entry = need<QzLayer>("chapter_layer")->contentSize();
        const Size cell{entry.width + BetweenChapters, entry.height + BetweenChapters};
        auto* row = engine::create<QzLayer>();
        row->useAnchor(0, 0);
        // A row is three cells wide even if it has fewer chapters, so a short last row begins at
        // the left like the others.
        row->setContentSize({ChaptersInRow * cell.width, cell.height});
        // Entries are placed by their middle, so the first stands at half an entry's width. With
        // entries 200 wide a cell is 240, and the middles are at 100, 340 and 580.
        float x = (cell.width - BetweenChapters) / 2;
        for (const int chapter : chapters) {
            QzLayer* shown = createEntry(chapter);
            shown->setPosition(x, (cell.height - BetweenChapters) / 2);
            row->addChild(shown, 10);
            x += cell.width;
        }
        return QzScrollItem::create(row, row->contentSize().width, cell.height);
    }

    QzLayer* createEntry(int chapter)
    {
        // Fixed for as long as the dialog lives; a chapter that opens meanwhile still looks and
        // acts closed here.
        const bool open = ChapterConfigHelper::isChapterOpen(chapter, true) == ChapterConfigHelper::Open;
        auto* entry = dynamic_cast<QzLayer*>(need<QzLayer>("chapter_layer")->clone(false, false)->nodeInstance());
        entry->setName("chapter_" + std::to_string(chapter));
        entry->setVisible(true);
        entry->useAnchor(0.5f, 0.5f);
        if (auto* picture = dynamic_cast<QzSprite*>(entry->findByName("chapter_icon")))
            picture->loadSpriteTexture(chapterPicture(chapter, open));
        // Two name plates lie in the layout, and exactly one of them is shown.
        LayoutPart(entry).show("chapter_name_bg", open);
        LayoutPart(entry).show("chapter_name_lock_bg", !open);
        // Only the last two digits are written, so chapter 102 appears as 2.
        LayoutPart(entry).write("chapter_name_label",
                                TextHelper::translateEntryById("1212") + ' ' + std::to_string(chapter % 100));
        entry->noClickMoveEffect();
        // The touch goes on to the list, so a drag that begins on an entry can still scroll.
        entry->setTouchSwallowsTouches(false);
        entry->setOnClick([this, chapter, open](Node*, QzTouchEvent&) { choose(chapter, open); });
        return entry;
    }

    // Neither case closes the dialog here. A closed chapter only brings a message from the owner
    // scene, and the callback isn't called.
    void choose(int chapter, bool open)
    {
        playButtonEffect();
        if (open)
            travel_(chapter);
        else
            ownerScene->tell("1175");
    }

    std::function<void(int)> travel_;
};

} // namespace

void openChapterChooseDialog(PBase* scene, bool advanced, std::function<void(int chapter)> travel)
{
    auto* dialog = engine::create<ChapterChooseDialog>(scene, advanced, std::move(travel));
    // When the dialog can't be built, nothing opens and `travel` is never called.
    if (!dialog) return;
    dialog->show(scene);
    dialog->setClickOutsideCloseByTipModalDialog(true);
}

// Advanced chapters look like those of the story that they continue.
std::string chapterPicture(int chapter, bool open)
{
    // For an advanced chapter 102 this is 2, which gives "chapter002.png", or "chapter002_s.png"
    // while it is closed.
    const int base = ChapterConfigHelper::isAdvancedChapter(chapter) ? chapter % 100 : chapter;
    return "game/ui/system/level/masterLevel/chapter00" + std::to_string(base) + (open ? ".png" : "_s.png");
}
