// Whatever the server answers, the game doesn't crash, nothing overflows, and no cover stays up. See Tour.h.
#include "tests/replies/Tour.h"

#include <sstream>

namespace {

std::vector<Tour> allTours()
{
    std::vector<Tour> all;
    for (const auto topic : {accountTours, storyTours, shopTours, companyTours, eventTours, lookbookTours})
        std::ranges::move(topic(), std::back_inserter(all));
    return all;
}

class Replies : public Tourist, public testing::WithParamInterface<std::size_t> {};

const std::vector<Tour>& tours()
{
    static const std::vector<Tour> all = allTours();
    return all;
}

TEST_P(Replies, DoNoHarmWhenDamaged) { take(tours()[GetParam()]); }

INSTANTIATE_TEST_SUITE_P(, Replies, testing::Range<std::size_t>(0, tours().size()),
                         [](const auto& info) { return tours()[info.param].name; });

// Those on which she spends something.
const std::vector<Tour>& shoppingTours()
{
    static const std::vector<Tour> all = [] {
        std::vector<Tour> tours = shopTours();
        std::ranges::move(eventTours(), std::back_inserter(tours));
        std::erase_if(tours, [](const Tour& tour) { return !tour.start; });
        return tours;
    }();
    return all;
}

class LostReplies : public Tourist, public testing::WithParamInterface<std::size_t> {};

TEST_P(LostReplies, CostHerNothingMore) { takeWithLosses(shoppingTours()[GetParam()]); }

INSTANTIATE_TEST_SUITE_P(, LostReplies, testing::Range<std::size_t>(0, shoppingTours().size()),
                         [](const auto& info) { return shoppingTours()[info.param].name; });

TEST(Tours, ReachEveryEndpoint)
{
    // Reports and notes whose replies the client doesn't look at.
    std::set<std::string> covered{"/writeclog", "/downloadfailedinfo", "/guideindex", "/giftactivate"};
    for (const Tour& tour : tours())
        for (const Row& row : tour.rows) {
            std::istringstream paths(row.paths);
            covered.insert(std::istream_iterator<std::string>(paths), {});
        }
    for (const auto& [path, endpoint] : outside::GameServer::rows())
        EXPECT_TRUE(covered.contains(std::string(path))) << path << " needs a row in one of the tours";
}

} // namespace
