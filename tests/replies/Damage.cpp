/*
 * Makes damaged copies of a JSON reply, each with a description of what was done to it. Workshop
 * parses the reply, lists the members under "data" by path, and its methods choose which paths
 * suffer which harm. The choices go through add, which applies them to a fresh copy and keeps the
 * result if it is new. Members have to be spared before the harms are chosen, as sparing has no
 * effect on damages already made. The two functions at the end set the program for ordinary
 * replies and for saves.
 */
#include "tests/replies/Damage.h"

#include "outside/Json.h"
#include "tests/support/Wish.h"

#include <limits>
#include <map>
#include <random>
#include <regex>

namespace {

using Value = rapidjson::Value;
using Allocator = rapidjson::Document::AllocatorType;

// The order matters. It indexes harmNames, and Renamed has to stay last before HarmCount, because
// a draw below Renamed leaves it out for members that are no containers.
enum Harm { Missing, Null, OtherKind, OtherShape, Highest, Lowest, Zero, Huge, Renamed, HarmCount };
constexpr const char* harmNames[] = {"missing", "null", "of another kind", "of another shape", "highest", "lowest",
                                     "zero",    "huge", "renamed"};
constexpr int Most = std::numeric_limits<int>::max(), Least = std::numeric_limits<int>::min();

// Members are known by their paths, in which "*" stands for all elements of a list and all numbered members of an
// object: "/items/*/num".
using Harms = std::map<std::string, Harm>;
// Both are false for plain text, booleans and null. A string of digits counts as a number.
struct Member {
    bool isContainer = false, isNumber = false;
};
using Members = std::map<std::string, Member>;

// Digits only: "15" is a numeral, while "-5", "1.5" and an empty text are not.
bool isNumeral(std::string_view text) { return !text.empty() && text.find_first_not_of("0123456789") == text.npos; }
bool isNumeral(const Value& value) { return value.IsString() && isNumeral(value.GetString()); }

std::string pathOf(const std::string& owner, const Value& name)
{
    return owner + '/' + (isNumeral(name) ? "*" : name.GetString());
}

void collect(const Value& value, const std::string& path, Members& members)
{
    // The root has an empty path and isn't listed, so "data" itself is never harmed. Where several
    // elements share a path, the last one decides its kind.
    if (!path.empty()) members[path] = {value.IsArray() || value.IsObject(), value.IsNumber() || isNumeral(value)};
    if (value.IsArray())
        for (const Value& element : value.GetArray()) collect(element, path + "/*", members);
    if (value.IsObject())
        for (const auto& [name, member] : value.GetObject()) collect(member, pathOf(path, name), members);
}

// Text stays text: "15" becomes "2147483647" with its quotes. The allocator is needed because the
// document keeps its own copy of the characters.
void setNumber(Value& value, int64_t number, Allocator& memory)
{
    if (value.IsString())
        value.SetString(std::to_string(number), memory);
    else
        value.SetInt64(number);
}

void enlarge(Value& value, int64_t number, Allocator& memory)
{
    constexpr int Letters = 600, MoreElements = 12;
    // Objects, empty lists, booleans and null pass through unchanged.
    if (value.IsNumber() || isNumeral(value))
        setNumber(value, number, memory);
    else if (value.IsString())
        value.SetString(std::string(Letters, 'W') + "%s%n<\xFF", memory);
    else if (value.IsArray() && !value.Empty())
        for (int i = 0; i < MoreElements; ++i) value.PushBack(Value(value[0], memory), memory);
}

void shrink(Value& value, int number, Allocator& memory)
{
    if (value.IsNumber() || isNumeral(value))
        setNumber(value, number, memory);
    else
        value = Value(value.GetType());
}

// False when it is to be taken out.
bool damage(Value& value, const std::string& path, const Harms& harms, Allocator& memory)
{
    // Erase returns the place where the next element now stands, so the iterator advances only
    // when nothing was taken out.
    if (value.IsArray())
        for (auto element = value.Begin(); element != value.End();)
            element = damage(*element, path + "/*", harms, memory) ? element + 1 : value.Erase(element);
    if (value.IsObject())
        for (auto member = value.MemberBegin(); member != value.MemberEnd();)
            member = damage(member->value, pathOf(path, member->name), harms, memory) ? member + 1
                                                                                      : value.EraseMember(member);
    // The value's own harm comes after those of its children, whose paths depend on names and
    // contents it may replace. An enlarged list therefore repeats a first element that is already
    // damaged.
    const auto found = harms.find(path);
    if (found == harms.end()) return true;
    switch (found->second) {
    case Missing:
        return false;
    case Null:
        value.SetNull();
        break;
    // Numbers turn into a word and everything else, numerals in quotes included, into 7.5.
    case OtherKind:
        if (value.IsNumber())
            value.SetString("seven");
        else
            value.SetDouble(7.5);
        break;
    // A list becomes an object with a null under "1"; anything else becomes the list of 1 and
    // null.
    case OtherShape:
        if (value.IsArray())
            value.SetObject().AddMember("1", Value(), memory);
        else
            value.SetArray().PushBack(1, memory).PushBack(Value(), memory);
        break;
    case Highest:
    case Huge:
        enlarge(value, found->second == Huge ? std::numeric_limits<int64_t>::max() : Most, memory);
        break;
    case Lowest:
    case Zero:
        shrink(value, found->second == Zero ? 0 : Least, memory);
        break;
    // Renamed: numbered members are called by the lowest and the highest int in turn, beginning
    // with the lowest. From the third on, names occur twice.
    default:
        if (!value.IsObject()) break;
        for (int64_t key = Most; auto& member : value.GetObject())
            if (isNumeral(member.name)) setNumber(member.name, key = key == Most ? Least : Most, memory);
    }
    return true;
}

class Workshop {
public:
    // The reply must be an object with a member "data", since RapidJSON's operator[] asserts that
    // the name is there.
    explicit Workshop(const std::string& reply)
    {
        real_.Parse(reply);
        collect(real_["data"], "", members_);
        // The code is left out of the general harms, or it would hide the others. withoutCode and
        // extras still reach it, because add takes any path.
        members_.erase("/rt");
        // Many replies carry it, and one function reads it for all.
        if (!members_.contains("/score")) members_.erase("/final_stamina");
    }

    void withoutCode() { add("the code is missing", {{"/rt", Missing}}); }
    void bare()
    {
        toAll("all but the code is missing", Missing, [](const auto&, Member) { return true; });
    }

    // A record that doesn't say what it is about is often dropped unread, so those members are spared.
    void amounts(Harm harm)
    {
        static const std::regex naming(".*(id|Id|ID|code|type|item|position|view)");
        toAll(std::string("all amounts are ") + harmNames[harm], harm, [](const std::string& path, Member member) {
            return member.isNumber && !std::regex_match(path, naming);
        });
    }

    void spare(std::initializer_list<const char*> paths)
    {
        // Spares exactly these paths. Members below them stay listed, and a harmed container above
        // still takes them along.
        for (const char* path : paths) members_.erase(path);
    }

    void mixture(unsigned seed)
    {
        // The same seed and reply give the same damage, so a failure can be repeated. The engine's
        // sequence is fixed by the C++ standard.
        std::mt19937 random(seed + static_cast<unsigned>(members_.size()));
        // In a small reply something must be hit, and of a large one enough must be left to be read.
        const std::size_t rarity = std::clamp<std::size_t>(members_.size() / 3, 1, 5);
        Harms harms;
        for (const auto& [path, member] : members_) {
            // With 15 or more members, one in five is hit and one container in twenty. With fewer
            // than six, all but the containers are hit.
            if (random() % (member.isContainer ? 4 * rarity : rarity) != 0) continue;
            harms[path] = static_cast<Harm>(random() % (member.isContainer ? HarmCount : Renamed));
        }
        add(describe(harms), harms);
    }

    // What the environment asks for beyond the usual.
    void extras(unsigned seed, std::optional<int> mixtures)
    {
        if (!mixtures) return;
        for (const Harm harm : {Highest, Lowest, Zero}) amounts(harm);
        add("the code is lowest", {{"/rt", Lowest}});
        // Steps of 1000 keep these seeds apart from the turns a caller passes, as long as those
        // stay below 1000. A wish of 0 adds no mixture.
        for (int round = 1; round <= *mixtures; ++round) mixture(seed + 1000 * round);
    }

    // Every member in every way: lists and objects one by one, of the others a few at once, each in another way and
    // with most of its neighbours left to be read.
    void inTurns()
    {
        constexpr std::size_t Groups = 4;
        // 4 groups times 9 harms make 36 turns. The second member is hit in turns 1, 5, 9 and so
        // on to 33, with Missing first and Renamed last; the sixth shares those turns but starts
        // with Null.
        for (std::size_t turn = 0; turn < Groups * HarmCount; ++turn) {
            Harms harms;
            for (std::size_t i = 0; const auto& [path, member] : members_)
                if (!member.isContainer && i++ % Groups == turn % Groups)
                    harms[path] = static_cast<Harm>((i / Groups + turn / Groups) % HarmCount);
            add(describe(harms), harms);
        }
        for (const auto& [path, member] : members_)
            for (int harm = 0; member.isContainer && harm < HarmCount; ++harm) {
                const Harms one{{path, static_cast<Harm>(harm)}};
                add(describe(one), one);
            }
    }

    std::vector<Damage> damages;

private:
    static std::string describe(const Harms& harms)
    {
        std::string words;
        for (const auto& [path, harm] : harms) words += (words.empty() ? "" : ", ") + path + " is " + harmNames[harm];
        return words;
    }

    void toAll(const std::string& what, Harm harm, const auto& isMeant)
    {
        Harms harms;
        for (const auto& [path, member] : members_)
            if (isMeant(path, member)) harms[path] = harm;
        add(what, harms);
    }

    // Unless it changes nothing, or is there already.
    void add(const std::string& what, const Harms& harms)
    {
        rapidjson::Document copy;
        copy.CopyFrom(real_, copy.GetAllocator());
        // The result can be ignored, as no harm is ever listed for the empty path of the root.
        damage(copy["data"], "", harms, copy.GetAllocator());
        std::string reply = outside::toJson(copy);
        if (copy != real_ && std::ranges::find(damages, reply, &Damage::reply) == damages.end())
            damages.push_back({what, std::move(reply)});
    }

    rapidjson::Document real_;
    Members members_;
};

// The word "each" stands for this number, so it asks for no further mixtures but makes damagesOf
// run inTurns.
constexpr int EachMember = 0;
std::optional<int> wish() { return wishedNumber("DAMAGE", {{"each", EachMember}}); }

} // namespace

std::vector<Damage> damagesOf(const std::string& reply)
{
    Workshop workshop(reply);
    workshop.withoutCode();
    workshop.bare();
    workshop.amounts(Highest);
    workshop.amounts(Lowest);
    workshop.mixture(0);
    workshop.extras(0, wish());
    // An absent wish is an empty optional, which doesn't equal 0, so this long run happens only on
    // request.
    if (wish() == EachMember) workshop.inTurns();
    return workshop.damages;
}

// The turn is the seed, and each eighth one, starting with 0, also harms the members that decide
// on open doors. The list can be empty if the mixture hits nothing.
std::vector<Damage> damagesOfSave(const std::string& reply, unsigned turn)
{
    Workshop workshop(reply);
    // Without one of these it is refused as a whole, which is the title's business.
    workshop.spare({"/save", "/save/summary", "/save/scr", "/save/account", "/save/items"});
    // These decide which doors are open, so most tours need them.
    if (turn % 8 != 0) workshop.spare({"/save/scr/*", "/save/scr/*/level", "/save/summary/stage_id"});
    workshop.mixture(turn);
    workshop.extras(turn, wish());
    return workshop.damages;
}
