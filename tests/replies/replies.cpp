// Whatever the server answers, the game doesn't crash, nothing overflows, and no cover stays up. See Tour.h.
#include "tests/replies/Tour.h"
#include "tests/support/Wish.h"

#include <sstream>

namespace {

// Joins the tours of all topics. The order here gives each tour its index, which the tests below
// use as their parameter.
std::vector<Tour> allTours()
{
    std::vector<Tour> all;
    // Each call returns a fresh list, so its tours can be moved out of it and needn't be copied.
    for (const auto topic : {accountTours, storyTours, shopTours, companyTours, eventTours, lookbookTours})
        std::ranges::move(topic(), std::back_inserter(all));
    return all;
}

class Replies : public Tourist, public testing::WithParamInterface<std::size_t> {};

const std::vector<Tour>& tours()
{
    // Built at the first call and kept, so an index and a reference stay good for the whole run.
    static const std::vector<Tour> all = allTours();
    return all;
}

std::set<std::string> pathsOnTours()
{
    std::set<std::string> all;
    for (const Tour& tour : tours())
        for (const Row& row : tour.rows) {
            // Splits at blanks: "/flist /getfinvites" gives two paths, and an empty text gives
            // none.
            std::istringstream paths(row.paths);
            all.insert(std::istream_iterator<std::string>(paths), {});
        }
    return all;
}

TEST_P(Replies, DoNoHarmWhenDamaged)
{
    // Has to be set before the tour is taken. The set of paths lists the words that a wish can
    // name.
    onlyPath = wishedWord("DAMAGE_PATH", pathsOnTours());
    take(tours()[GetParam()]);
}

// The parameter is an index, and the name of the tour becomes the name of the test. Names
// therefore have to be unique and made of letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(, Replies, testing::Range<std::size_t>(0, tours().size()),
                         [](const auto& info) { return tours()[info.param].name; });

// Those on which she plays.
const std::vector<Tour>& startedTours()
{
    // Works on a copy, so tours() stays whole. The indices differ between the two lists once a
    // tour has been left out.
    static const std::vector<Tour> all = [] {
        std::vector<Tour> started = tours();
        std::erase_if(started, [](const Tour& tour) { return !tour.start; });
        return started;
    }();
    return all;
}

class LostReplies : public Tourist, public testing::WithParamInterface<std::size_t> {};

TEST_P(LostReplies, LeaveTheBooksBalanced)
{
    onlyPath = wishedWord("LOSS_PATH", pathsOnTours());
    // The index counts in startedTours(), so it must not be used on tours().
    takeWithLosses(startedTours()[GetParam()]);
}

INSTANTIATE_TEST_SUITE_P(, LostReplies, testing::Range<std::size_t>(0, startedTours().size()),
                         [](const auto& info) { return startedTours()[info.param].name; });

TEST(Tours, ReachEveryEndpoint)
{
    // Reports and notes whose replies the client doesn't look at.
    std::set<std::string> covered = pathsOnTours();
    // These four are let off by hand. Any other endpoint has to stand in a row, or the test names
    // it.
    covered.insert({"/writeclog", "/downloadfailedinfo", "/guideindex", "/giftactivate"});
    for (const auto& [path, endpoint] : outside::GameServer::rows())
        EXPECT_TRUE(covered.contains(std::string(path))) << path << " needs a row in one of the tours";
}

} // namespace
