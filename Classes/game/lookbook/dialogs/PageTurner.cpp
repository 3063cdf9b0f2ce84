/*
 * Turns taps on two buttons into requests for the neighbouring page, while page_ moves only in
 * show(), so a failed request leaves the display as it was.
 */
#include "Classes/game/lookbook/dialogs/PageTurner.h"

#include "Classes/common/scene/Screen.h"
#include "Classes/game/util/text/OutOf.h"
#include "engine/text/Label.h"

void PageTurner::init(Screen& screen, const char* previousButton, const char* nextButton, std::function<void(int)> ask)
{
    screen_ = &screen;
    previous_ = screen.need<Node>(previousButton);
    next_ = screen.need<Node>(nextButton);
    screen.onTap(previousButton, [this, ask] { ask(page_ - 1); })->noClickMoveEffect();
    screen.onTap(nextButton, [this, ask] { ask(page_ + 1); })->noClickMoveEffect();
    show(1, 0);
}

void PageTurner::show(int page, int players)
{
    // Rounds up: 13 players give (13 + 5) / 6 = 3 pages, and 0 players give 0, which hides the
    // label.
    const int pages = (players + PageSize - 1) / PageSize;
    page_ = page;
    screen_->write("pagenum_label", outOf(page, pages))->setVisible(pages > 0);
    previous_->setVisible(page > 1);
    next_->setVisible(page < pages);
}
