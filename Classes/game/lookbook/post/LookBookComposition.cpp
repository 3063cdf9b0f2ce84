/*
 * Turns a post's "view" text into a composition and back. fromEscaped() undoes the quoting and
 * hands over to fromJson(), which reads the plain values and lets readModels(), readNodes() and
 * readCards() fill the maps up to fixed limits. toJson() and toEscaped() go the opposite way.
 * Positions and scales are hundredths in the text and plain floats in memory, so nodeOf() and
 * nodeJson() have to change together.
 */
#include "Classes/game/lookbook/post/LookBookComposition.h"

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/data/Json.h"

#include <algorithm>
#include <cmath>

using engine::Json;

namespace {

constexpr std::size_t MostModels = LookBookComposition::MostModels, MostItems = 24, MostCardParts = 32;
constexpr std::size_t LongestCaption = 600, LongestOutfit = 1024, LongestPostId = 64;
constexpr float LargestScale = 10, FarthestPlace = 4000, LargestTurn = 36000, HighestOrder = 10000;

// --- reading ---

float numberOf(const Json& json, std::string_view key, float fallback, float bound)
{
    // NaN is sorted out first, because std::clamp() would let it through.
    const float number = json.getFloat(key, fallback);
    return std::isnan(number) ? fallback : std::clamp(number, -bound, bound);
}

float wholeOf(const Json& json, std::string_view key, float fallback, float bound)
{
    return std::trunc(numberOf(json, key, fallback, bound));
}

LookBookLogNodeInfo nodeOf(const Json& json)
{
    // Bounds apply to the raw hundredths, hence the factor 100: "s":53 gives 0.53, and "s":5000 is
    // held at 1000, which gives 10.
    return {.id = leadingInt(json.name()),
            .scale = numberOf(json, "s", 1, LargestScale * 100) / 100,
            .rotation = wholeOf(json, "r", 0, LargestTurn),
            .flipX = json.getInt("f") == 1,
            .position = {numberOf(json, "px", 0, FarthestPlace * 100) / 100,
                         numberOf(json, "py", 0, FarthestPlace * 100) / 100},
            .zOrder = static_cast<int>(wholeOf(json, "z", 0, HighestOrder))};
}

void readNodes(const Json& info, LookBookComposition& into)
{
    std::size_t items = 0, models = 0;
    for (const Json& member : info) {
        const LookBookLogNodeInfo node = nodeOf(member);
        // Items and models have separate counts. An id that is already there replaces its node
        // without taking up room; a 25th new item or a 13th new model is left out.
        const bool hasRoom =
            into.nodes.contains(node.id) || (isDressItem(node.id) ? ++items <= MostItems : ++models <= MostModels);
        if (hasRoom) into.nodes[node.id] = node;
    }
}

void readModels(const Json& view, LookBookComposition& into)
{
    const auto add = [&into](int key, std::string_view outfit) {
        if (into.modelOutfits.size() < MostModels || into.modelOutfits.contains(key))
            into.modelOutfits[key] = ClothesSet(std::string(outfit.substr(0, LongestOutfit)));
    };
    // Older posts have a member for each of two models.
    if (const std::string first = view.getText("m1c"); !first.empty()) {
        // With "m1c" present, "mc" isn't read at all. The second model counts only in a group
        // photo, where it becomes 102.
        add(LookBookComposition::FirstModel, first);
        if (into.type == LookBookComposition::GroupPhoto)
            add(LookBookComposition::FirstPartnerModel, view.getText("m2c"));
        return;
    }
    for (const Json& model : view.get("mc")) add(leadingInt(model.name()), model.asText());
}

void readCards(const Json& parts, LookBookComposition& into)
{
    for (const Json& member : parts) {
        const int part = leadingInt(member.name());
        if (into.cards.size() < MostCardParts || into.cards.contains(part))
            into.cards[part] = {member.getInt("id"), part, static_cast<int>(wholeOf(member, "z", 0, HighestOrder))};
    }
}

// --- writing ---

// Cut towards zero; but a float that only just misses a whole number, as 0.53 x 100 does, means that number.
std::string whole(double number)
{
    // 53.7 is 0.3 away from 54 and so is cut to 53, and -53.7 becomes -53; 52.999997 becomes 53.
    const double nearest = std::round(number);
    return std::to_string(static_cast<int>(std::abs(number - nearest) < 0.04 ? nearest : number));
}

template <class Map, class Write>
std::string objectOf(const Map& map, Write write)
{
    std::string members;
    // The map is sorted, so members come out by ascending key; an empty map gives "{}".
    for (const auto& [key, value] : map)
        members += (members.empty() ? "\"" : ",\"") + std::to_string(key) + "\":" + write(value);
    return '{' + members + '}';
}

std::string nodeJson(const LookBookLogNodeInfo& node)
{
    return R"({"px":)" + whole(node.position.x * 100.0) + R"(,"py":)" + whole(node.position.y * 100.0) + R"(,"r":)" +
           whole(node.rotation) + R"(,"s":)" + whole(node.scale * 100.0) + R"(,"z":)" + std::to_string(node.zOrder) +
           R"(,"f":)" + (node.flipX ? "1}" : "0}");
}

std::string cardJson(const LookBookLogGreetingCard& card)
{
    return R"({"id":)" + std::to_string(card.templateId) + R"(,"z":)" + std::to_string(card.zOrder) + '}';
}

} // namespace

std::string LookBookLogGreetingCard::spriteName(int part)
{
    if (part == CardBackground) return "activity_card_bg";
    if (part == ContentBackground) return "activity_card_content_bg";
    // Part 3, for instance, is "activity_card_text03_item".
    return "activity_card_text0" + std::to_string(part) + "_item";
}

std::optional<LookBookComposition> LookBookComposition::fromJson(std::string_view text)
{
    const auto view = Json::parse(text);
    if (!view || view->kind() != Json::Kind::Object) return std::nullopt;

    LookBookComposition read;
    read.text = TextHelper::getSubStringOfUTF8String(view->getText("text"), 0, LongestCaption);
    read.backgroundId = view->getInt("bg", 500001);
    read.type = view->getInt("type", OwnPost);
    read.rectType = view->getInt("rtype", Wide);
    // Any number that is no known crop becomes Wide, so the rest of the code meets only the three
    // forms.
    if (read.rectType != Square && read.rectType != Upright) read.rectType = Wide;
    read.rectX = wholeOf(*view, "rx", read.rectX, FarthestPlace);
    read.rectY = wholeOf(*view, "ry", read.rectY, FarthestPlace);
    if (read.type == GroupPhoto)
        read.originKey = {TextHelper::getSubStringOfUTF8String(view->getText("ologid"), 0, LongestPostId),
                          view->getInt("ologtm")};
    // The type must have been read by now: readModels() looks at it to decide about the partner's
    // model.
    readModels(*view, read);
    readNodes(view->get("info"), read);
    readCards(view->get("greetingcard"), read);
    return read;
}

std::string LookBookComposition::toJson() const
{
    std::string json = R"({"info":)" + objectOf(nodes, nodeJson);
    if (!cards.empty()) json += R"(,"greetingcard":)" + objectOf(cards, cardJson);
    json += R"(,"bg":)" + std::to_string(backgroundId);
    // Outfits are written as "mc" even if they were read from "m1c" and "m2c", so an older post
    // comes out in the newer form.
    json += R"(,"mc":)" + objectOf(modelOutfits, [](const ClothesSet& outfit) { return '"' + outfit.print() + '"'; });
    // Whatever isn't a group photo is written as an own post, also a type that fromJson() took
    // over unchecked.
    json += R"(,"type":)" + std::to_string(type == GroupPhoto ? GroupPhoto : OwnPost);
    json += ',' + engine::jsonMember("text", text);
    json += R"(,"rx":)" + whole(rectX) + R"(,"ry":)" + whole(rectY) + R"(,"rtype":)" + std::to_string(rectType);
    if (type == GroupPhoto)
        json +=
            ',' + engine::jsonMember("ologid", originKey.logId) + R"(,"ologtm":)" + std::to_string(originKey.logTime);
    return json + '}';
}

std::optional<LookBookComposition> LookBookComposition::fromEscaped(std::string_view view)
{
    // As the only string of an array, the text has its escapes undone by the parser. A bare quote
    // could end the string early and add elements, as a","b would; the size check turns that away.
    const auto quoted = Json::parse("[\"" + std::string(view) + "\"]");
    return quoted && quoted->size() == 1 ? fromJson(quoted->firstChild()->asText()) : std::nullopt;
}

std::string LookBookComposition::toEscaped() const { return engine::escapeJson(toJson()); }

LookBookComposition LookBookComposition::withoutPartner() const
{
    LookBookComposition alone = *this;
    // Models 102 to 105 go, while 101, those below it and the items stay. Cards, caption,
    // background and crop are kept from the copy.
    std::erase_if(alone.nodes,
                  [](const auto& node) { return node.first >= FirstPartnerModel && node.first <= LastPartnerModel; });
    std::erase_if(alone.modelOutfits, [](const auto& model) { return model.first > FirstModel; });
    alone.type = OwnPost;
    alone.originKey = {};
    return alone;
}
