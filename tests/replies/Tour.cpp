/*
 * Plays a tour and, before each step that sends a row's requests, tries in copies of the game what
 * damaged replies do to it. stepsOf() flattens the rows into steps, the last of each row carrying
 * its paths. For such a step tryDamages() first lets a copy make the move with the real replies,
 * reads these from the servers' journal, and then runs one copy for each damage. The copies use
 * the same servers as the tour, so each trial puts the world back before the tour makes the move
 * itself.
 */
#include "tests/replies/Tour.h"

#include "Classes/GameApplication.h"
#include "Classes/common/scene/Loading.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "engine/core/Director.h"
#include "engine/data/Files.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "tests/replies/Damage.h"
#include "tests/support/Twins.h"

#include <span>
#include <sstream>

namespace {

constexpr float Frame = 1 / 20.f; // a slow phone: the waits cost less
constexpr double Moment = 0.8, Patience = 5;
constexpr std::size_t MovesAfterDamage = 2;
constexpr char UnreadableRequest[] = R"("rt":9002)";

// An empty text gives no parts: a row without paths isn't tried, and a deed, whose touches are
// empty, adds no touch.
std::vector<std::string> split(const std::string& text, char between)
{
    std::vector<std::string> parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, between);) parts.push_back(part);
    return parts;
}

// Takes the end off a word, from the mark on.
std::optional<std::string> cut(std::string& word, char mark)
{
    // The first mark counts: "cell#2" becomes "cell" and gives "2". A word without the mark stays
    // as it is.
    const std::size_t place = word.find(mark);
    if (place == word.npos) return std::nullopt;
    std::string rest = word.substr(place + 1);
    word.resize(place);
    return rest;
}

bool isCalled(const Node* node, const std::string& name)
{
    // A leading quote asks for the text of a label instead of the name of a node. Blanks separate
    // touches, so an underscore stands for one.
    if (!name.starts_with('\'')) return node->name() == name;
    const auto* label = dynamic_cast<const Label*>(node);
    std::string words = name.substr(1);
    std::ranges::replace(words, '_', ' ');
    return label && label->text().starts_with(words);
}

void collect(Node* node, const std::string& name, std::vector<Node*>& found)
{
    // A hidden node hides its children too. Parents are listed before their children, and the
    // numbers in find() count in that order.
    if (!node->isVisible()) return;
    if (isCalled(node, name)) found.push_back(node);
    for (Node* child : node->children()) collect(child, name, found);
}

Node* find(Node* owner, const std::string& path)
{
    for (std::string name : split(path, '/')) {
        const auto number = cut(name, '#');
        std::vector<Node*> found;
        if (owner) collect(owner, name, found);
        // Without a number the last one found is taken. If there is none, size() - 1 wraps round
        // to the largest size_t, which the next line turns into null, and the rest of the path
        // finds nothing either.
        const std::size_t place = number ? std::stoul(*number) : found.size() - 1;
        owner = place < found.size() ? found[place] : nullptr;
    }
    return owner;
}

// Failures before this moment don't count.
auto watchForFailure()
{
    const auto failures = [] {
        return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
    };
    return [failures, before = failures()] { return failures() != before; };
}

} // namespace

// onOwnChannel() in accounts.cpp writes into this string, which would otherwise keep the channel
// for the next tour.
Tourist::~Tourist() { const_cast<std::string&>(QzUtils::getOrvelChannel()).clear(); }

void Tourist::launch()
{
    player.start(std::make_unique<GameApplication>());
    Director::get().setFrameInterval(Frame);
    player.waitUntil([this] { return player.find("repair_btn") || player.find("button_001"); }, 30);
}

void Tourist::touch(std::string word)
{
    // Here the @ belongs to the address that is typed, so such a word can't carry a wait as well.
    const bool isAddress = word.find('=') != word.npos && word.ends_with(".org");
    const auto seconds = isAddress ? std::nullopt : cut(word, '@');
    const auto typed = cut(word, '=');
    if (word.empty()) {
        // only the wait
    } else if (std::isdigit(word[0]) && word.find(',') != word.npos) {
        // stof stops at the comma: "384,700" gives 384, and the part cut off gives 700.
        player.tap(Vec2{std::stof(word), std::stof(*cut(word, ','))});
    } else if (player.waitUntil([&] { return find(player.scene(), word); }, Patience)) {
        player.tap(find(player.scene(), word));
    } else {
        player.waitFor(word, 0); // fails, and says what is there
        return ADD_FAILURE() << "she finds no " << word, void();
    }
    if (typed) player.type(*typed);
    // make() adds its own moment to this: "confirm_btn@3" takes at least 3.8 seconds.
    if (seconds) player.wait(std::stod(*seconds));
}

bool Tourist::takesTouchesSoon()
{
    return player.waitUntil([] {
        const PBase* scene = PBase::getInstance();
        return scene && !scene->isCovered() && !Loading::isLoading() && !Input::get().touchesBlocked();
    });
}

void Tourist::make(const Move& move)
{
    const Ref<Scene> before = player.scene();
    if (move.deed)
        move.deed(*this);
    else
        touch(move.touches);
    player.wait(Moment);
    // Only a new scene or a running load needs the longer wait. Whether it succeeds isn't judged
    // here, but at the end of a trial.
    if (player.scene() == before.get() && !Loading::isLoading()) return;
    takesTouchesSoon();
    player.wait(Moment);
}

void Tourist::tryDamages(std::span<const Step> steps, std::size_t movesAfter, unsigned turnOfSave)
{
    if (onlyPath && std::ranges::count(steps[0].paths, *onlyPath) == 0) return;
    const outside::World world = servers.game.snapshot();
    Twins twins(Files::get().writablePath());
    // With "/buy /gettransaction" the server does the first request but its answer is dropped, and
    // only the reply to the question is damaged. As an offset below, true skips the first path.
    const bool asksAgain = steps[0].paths.back() == "/gettransaction";
    // Faults of the caller are added before this and cleared here with the rest. The journal is
    // emptied at the start only, so that the caller can read afterwards what this trial sent.
    const auto trial = [&](std::size_t moves) {
        if (asksAgain) servers.game.listener().addFault({.path = steps[0].paths[0], .dropAfter = true});
        servers.journal.clear();
        const std::string fate = twins.run([&] {
            const auto hasStumbled = watchForFailure();
            for (const Step& step : steps.first(std::min(moves, steps.size())))
                if (!hasStumbled()) make(step.move);
            // A single move only serves to collect the real replies, so the game needn't take
            // touches again yet.
            if (moves == 1) return true;
            player.wait(1.2); // the game looks at its clock once a second
            return takesTouchesSoon();
        });
        servers.game.listener().clearFaults();
        servers.game.restore(world);
        return fate;
    };

    // If even the real replies fail, damaged ones would prove nothing.
    ASSERT_EQ(trial(1), "") << "with the real reply to " << steps[0].paths[0];
    std::map<std::string, std::string> replies;
    for (const std::string& path : std::span(steps[0].paths).subspan(asksAgain)) {
        const auto exchanges = servers.journal.entries(path);
        if (exchanges.empty()) {
            player.waitFor("what sends " + path, 0);
            continue;
        }
        // When a path is asked for several times, its first answer is the one to damage.
        replies[path] = exchanges.front().answered;
        EXPECT_EQ(replies[path].find(UnreadableRequest), std::string::npos) << "the server can't read " << path;
    }
    for (const auto& [path, real] : replies) {
        for (const Damage& damage : turnOfSave ? damagesOfSave(real, turnOfSave) : damagesOf(real)) {
            servers.game.listener().addFault({.path = path, .text = damage.reply});
            // With MovesAfterDamage this makes three moves: the one that asks and two more, or
            // fewer at the end of the tour.
            const std::string fate = trial(1 + movesAfter);
            if (!fate.empty()) ADD_FAILURE() << path << ": " << fate << " when " << damage.what;
            // Without this a trial that never got the damaged reply would count as passed.
            EXPECT_GT(servers.journal.count(path), 0u) << "the damaged reply to " << path << " wasn't asked for";
        }
    }
}

std::vector<Tourist::Step> Tourist::stepsOf(const Tour& tour)
{
    std::vector<Step> steps;
    for (const Row& row : tour.rows) {
        for (const Move& move : row.moves) {
            if (move.deed) steps.push_back({move});
            for (const std::string& word : split(move.touches, ' ')) steps.push_back({word.c_str()});
        }
        // A row needs at least one step, or its paths would land on the last step of the row
        // before.
        steps.back().paths = split(row.paths, ' ');
    }
    return steps;
}

void Tourist::take(const Tour& tour)
{
    const std::vector<Step> steps = stepsOf(tour);
    if (tour.start) {
        arrive(*tour.start);
        Director::get().setFrameInterval(Frame);
        // What a save brings is used much later, so with a damaged one she takes the whole tour.
        std::vector<Step> all{{::comeAgain, {"/getsave"}}};
        all.insert(all.end(), steps.begin(), steps.end());
        // The sum of the letters gives each name a fixed turn, 721 for "Profile", and thus its own
        // mixture on every run. Zero would mean the damages of an ordinary reply.
        tryDamages(all, all.size(), std::accumulate(tour.name.begin(), tour.name.end(), 0u));
    }
    for (std::size_t next = 0; next < steps.size(); ++next) {
        // This has to come before the move is made, as the copies start from the state in which
        // the request is still to be sent.
        if (!steps[next].paths.empty()) tryDamages(std::span(steps).subspan(next), MovesAfterDamage);
        const auto hasStumbled = watchForFailure();
        make(steps[next].move);
        ASSERT_FALSE(hasStumbled()) << "the tour ends at its move " << next + 1;
    }
}

// --- moves ---

static Move withoutHer(Move move)
{
    // tryLosses() repeats only the moves after the last one marked so: the clock or the server's
    // world mustn't be changed twice.
    move.isHers = false;
    return move;
}

const Move popups = [](Tourist& she) { she.closePopups(); };
const Move rewards = [](Tourist& she) {
    // Rewards may follow one another, so each gets a second to appear. The limit of 20 ends the
    // loop if one won't go away.
    for (int taps = 0; taps < 20 && she.player.waitUntil([&] { return she.player.find("item_detail"); }, 1); ++taps)
        she.touch("10,10@0.8");
};
const Move back = [](Tourist& she) { she.player.pressBack(); };
const Move toMap = [](Tourist& she) { she.backToMap(); };
const Move comeAgain = withoutHer([](Tourist& she) { she.comeAgain(); });

Move scene(GameNumber number, std::function<SceneEnterCommand*()> command)
{
    return [=](Tourist&) {
        ASSERT_TRUE(PBase::getInstance());
        // The command is made anew each time, because the same move is made in several copies and
        // then in the tour.
        PBase::getInstance()->openScene(number, command ? command() : nullptr);
    };
}

Move event(int id)
{
    return scene(GameNumber::ActivityScene, [id] { return ActivityCommand::create(id); });
}

Move tier(int rewardId)
{
    return [=](Tourist& she) { she.tapReward(rewardId); };
}

Move wear(std::vector<int> pieces)
{
    return [=](Tourist&) {
        auto* room = dynamic_cast<RoomBase*>(PBase::getInstance());
        ASSERT_TRUE(room);
        for (const int piece : pieces) room->dressClothes(piece);
    };
}

Move later(int64_t seconds)
{
    return withoutHer([=](Tourist& she) { she.passTime(seconds); });
}

Move she(std::function<void(outside::Player&)> change)
{
    return withoutHer([=](Tourist& tourist) { tourist.onServer(change); });
}

Move world(std::function<void(outside::World&, int her, int64_t now)> change)
{
    // Her code and the time are read when the move is made, not when the table is built, so an
    // earlier later() is counted in.
    return withoutHer(
        [=](Tourist& she) { she.servers.game.change([&](outside::World& all) { change(all, she.code, she.now()); }); });
}
