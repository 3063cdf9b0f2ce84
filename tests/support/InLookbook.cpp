/*
 * Goes through the lookbook by the names of its nodes and reads back what it shows, while posts
 * and books are made or looked up directly on the server. The current list is asked for anew each
 * time, because it changes with the page. What comes from the server is copied out inside the
 * visit, so tests hold values and not references into its world.
 */
#include "tests/support/InLookbook.h"

#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"

void InLookbook::openLookbook()
{
    player.tap("lookbook_button");
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    // The page can be up before its posts have come, so the first rows are waited for as well.
    ASSERT_TRUE(player.waitUntil([] { return list() && list()->getItemCount() > 0; }));
    player.wait(0.3);
}

void InLookbook::press(const std::string& name)
{
    player.tap(name);
    player.wait(0.6);
}

void InLookbook::press(const Node* row, const std::string& name)
{
    // Rows share the names of their buttons, so the search stays within the given row.
    Node* button = row->findByName(name);
    ASSERT_TRUE(button && button->isVisible()) << name;
    player.tap(button);
    player.wait(0.6);
}

void InLookbook::pullUp(QzCellList* list)
{
    // The jump to the last row comes first; from there the upward drag of 600 pulls beyond the end
    // instead of merely scrolling.
    list->scrollToItemByIndex(list->getItemCount() - 1);
    player.drag(Vec2{384, 400}, {384, 1000}, 1);
    player.wait(1);
}

LookBookPostList* InLookbook::list()
{
    const auto* page = dynamic_cast<LookBookPageBase*>(PBase::getInstance());
    // Null on a page outside the lookbook, so callers that wait have to check it.
    return page ? page->currentList() : nullptr;
}

std::vector<LookBookNotifyItem*> InLookbook::news()
{
    return rowsOf<LookBookNotifyItem>(dynamic_cast<QzCellList*>(player.find("diary_inf_rect")->children()[0].get()));
}

std::string InLookbook::textIn(const Node* row, const std::string& name)
{
    const Node* place = row->findByName(name);
    // The label hangs on the named node as its user object. "(nothing)" tells a missing label from
    // one with an empty text.
    const auto* label = place ? place->userObjectAs<Label>() : nullptr;
    return label ? label->text() : "(nothing)";
}

std::string InLookbook::text(int id) { return TextHelper::translateEntryById(id); }

bool InLookbook::shows(const std::string& words) const
{
    std::string all, wanted = words;
    for (const std::string& line : player.texts()) all += line;
    // Spaces go from both sides, as a line break may have replaced one: "a nice" and "day" still
    // contain "a nice day". Words that run on from one text into the next match too.
    for (std::string* letters : {&all, &wanted}) std::erase(*letters, ' ');
    return all.find(wanted) != all.npos;
}

std::string InLookbook::viewOf(const std::string& caption, int dress)
{
    // The outfit is a row of part:item pairs, each closed by a semicolon; just the pair of the
    // dress varies.
    return outside::toJson(
        outside::Composition{.placed = {{101, {.x = 23400, .y = 43000}}},
                             .background = 2000002,
                             .outfits = {{101, "31:310002;38:380001;51:510001;32:" + std::to_string(dress) + ';'}},
                             .caption = caption,
                             .cropY = 620});
}

std::string InLookbook::publish(int owner, const std::string& view, int secondsOld)
{
    int64_t id = 0;
    servers.game.change([&](outside::World& world) {
        // Dated back from the server's present time, so 3600 gives a post that is an hour old.
        id = outside::publish(world, {.owner = owner, .time = now() - secondsOld, .view = view}).id;
    });
    return std::to_string(id);
}

outside::Lookbook InLookbook::bookOf(int playerCode)
{
    outside::Lookbook book;
    onServer([&](outside::Player& her) { book = outside::lookbookOf(her); }, playerCode);
    return book;
}

outside::Post InLookbook::postOf(const std::string& id)
{
    outside::Post post;
    servers.game.change([&](outside::World& world) {
        // An unknown id leaves the post as it was made, with its default values.
        if (const outside::Post* found = outside::findPost(world, id)) post = *found;
    });
    return post;
}
