#include "tools/packer/Wardrobe.h"

#include "tools/packer/Placeholder.h"

#include <algorithm>
#include <cmath>

namespace packer {

namespace {

const std::string clothing = "game/character/clothing/";

// Where the game puts the middle of each body part, from the lower left corner of the figure.
struct BodyPart {
    const char* path;
    engine::Vec2 middle;
};
constexpr BodyPart bodyParts[] = {
    {"model/head/head001", {164.27f, 789.16f}},
    {"model/top/top001", {168.66f, 581.2f}},
    {"model/bottom/bottom001", {119.6f, 255.66f}},
};

// Folder of each slot from 31 on, and where such clothes sit on the figure, for those that nobody has drawn.
struct Slot {
    const char* folder;
    Box usual;
};
// The first entry is slot 31 and the order is the slot number, so 330123 uses the third entry,
// "top". Adding an entry also widens the range of ids that `findClothes` accepts.
constexpr Slot slots[] = {
    {"hair", {95, 10, 140, 150}},     {"dress", {90, 170, 150, 330}},    {"top", {95, 170, 140, 150}},
    {"bottom", {95, 310, 140, 200}},  {"coat", {80, 165, 170, 350}},     {"socks", {95, 640, 110, 150}},
    {"socks", {95, 640, 110, 60}},    {"shoes", {85, 780, 130, 70}},     {"head", {110, 0, 110, 50}},
    {"ear", {110, 80, 110, 30}},      {"neck", {130, 150, 70, 50}},      {"neck", {100, 160, 130, 60}},
    {"waist", {110, 300, 110, 30}},   {"wrist", {60, 330, 50, 40}},      {"wrist", {60, 330, 50, 30}},
    {"bag", {200, 330, 90, 110}},     {"hand", {40, 340, 60, 80}},       {"special", {120, 55, 90, 35}},
    {"special", {60, 100, 210, 600}}, {"special", {130, 180, 70, 60}},   {"makeup", {125, 45, 80, 70}},
    {"special", {120, 55, 90, 50}},   {"special", {90, 0, 150, 90}},     {"special", {80, 150, 170, 90}},
    {"special", {60, 760, 210, 90}},  {"special", {20, 150, 290, 250}},  {"special", {180, 350, 130, 250}},
    {"special", {0, 400, 110, 400}},  {"special", {220, 400, 110, 400}},
};
constexpr int firstSlot = 31, makeupSlot = 51;

constexpr int defaultHair = 310001, defaultDress = 320000, defaultMakeup = 510001;

// Endings of the pictures of one piece; "#" is a digit. Default clothes come in several looks, faces in every skin.
std::string looksOf(int id, int slot)
{
    if (id == defaultHair || id == defaultDress) return "_##";
    // Tested before the slot, because this id is in slot 51 too and would otherwise get "_###".
    if (id == defaultMakeup) return "_###_##";
    return slot == makeupSlot ? "_###" : "";
}

// "_###_##" -> "_001_01"
std::string firstOf(std::string looks)
{
    // Runs from left to right, so the next character is still unchanged: of each run of "#" the
    // last becomes 1 and the others 0.
    for (std::size_t i = 0; i < looks.size(); ++i)
        if (looks[i] == '#') looks[i] = i + 1 < looks.size() && looks[i + 1] == '#' ? '0' : '1';
    return looks;
}

bool hasForm(std::string_view text, std::string_view form)
{
    return std::ranges::equal(text, form, [](char c, char f) { return f == '#' ? c >= '0' && c <= '9' : c == f; });
}

// "(hue,saturation,lightness)"; none for an empty text
std::optional<engine::ColorShift> asShift(const std::string& text)
{
    // An empty text is valid and gives the default shift; an empty optional marks a text that
    // can't be read.
    if (text.empty()) return engine::ColorShift();
    if (text.size() < 2) return {};
    const std::vector<std::string> parts = split(std::string_view(text).substr(1, text.size() - 2), ',');
    if (parts.size() != 3) return {};
    const auto hue = asNumber(parts[0]), saturation = asNumber(parts[1]), lightness = asNumber(parts[2]);
    if (!hue || !saturation || !lightness) return {};
    return engine::ColorShift{*hue, *saturation, *lightness};
}

std::string numbers(const Box& box)
{
    return std::to_string(box.x) + "," + std::to_string(box.y) + "," + std::to_string(box.width) + "," +
           std::to_string(box.height);
}

} // namespace

// One box for all looks, so that they are cut alike and one point in the tables fits each of them.
// It means something only after `measure`.
Box Wardrobe::Piece::box() const
{
    Box all;
    for (const Picture& picture : pictures) all = all.united(picture.visible);
    return all;
}

Wardrobe::Wardrobe(const Drawings& drawings, const Tables& tables, Complaints& complaints)
    : drawings_(drawings), complaints_(complaints)
{
    findBody();
    findClothes(tables);
    findBodyClothes(tables);
    for (const auto& [name, piece] : pieces_)
        for (const Picture& picture : piece.pictures) made_.insert(picture.path);
    for (const Icon& icon : icons_) made_.insert(icon.path);
}

void Wardrobe::findBody()
{
    for (const BodyPart& part : bodyParts) {
        const std::string path = clothing + part.path;
        Piece& piece = pieces_[path];
        // A middle other than zero tells `make` to grow the cut around this point, since the body
        // gets no point in a table.
        piece.middle = part.middle;
        for (const auto& [drawn, drawing] : drawings_.all())
            if (drawn.starts_with(path)) piece.pictures.push_back({drawn, &drawing, {}});
        if (piece.pictures.empty()) undrawn_.push_back(path + ".png");
    }
}

void Wardrobe::findClothes(const Tables& tables)
{
    const Table &clothes = tables.get("DressTemplate"), &items = tables.get("ItemTemplate");
    for (const Table::Row& row : clothes.rows()) {
        const std::string& key = clothes.cell(row, "Key");
        const Table::Row* item = items.find(key);
        // Up to eight digits fit an int; other keys become 0, whose slot 0 fails the check below.
        // 330123 gives slot 33.
        const int id = isWholeNumber(key) && key.size() < 9 ? std::stoi(key) : 0, slot = id / 10000;
        if (slot < firstSlot || slot >= firstSlot + static_cast<int>(std::size(slots))) {
            complaints_.add(row.place, key + " is no item of clothing: those are 310000 to 599999");
            continue;
        }
        const Slot& worn = slots[slot - firstSlot];
        const std::string folder = clothing + worn.folder + "/model/", looks = looksOf(id, slot);
        const std::string &front = clothes.cell(row, "modelpath1"), &back = clothes.cell(row, "modelpath2");
        // A piece of faces holds pictures of several stems, so the path beside it tells which of
        // them this row means.
        std::vector<Worn> pieces;
        // The back comes first because icons draw the pieces in this order, the front over the
        // back.
        if (!back.empty()) {
            pieces.push_back({findPiece(folder, back, looks, worn.usual), folder + back});
            points_.push_back({"DressPosTemplate", key, "posX2", "posY2", row.place, pieces.back().piece});
        }
        if (!front.empty() && !front.ends_with("none")) {
            pieces.push_back({findPiece(folder, front, looks, worn.usual), folder + front});
            points_.push_back({"DressPosTemplate", key, "posX", "posY", row.place, pieces.back().piece});
        }
        if (item) addIcons(row, items.cell(*item, "icon"), clothes.cell(row, "HSL"), id, pieces);
    }
}

// Clothes under which the body itself looks different.
void Wardrobe::findBodyClothes(const Tables& tables)
{
    const Table& bodies = tables.get("ModelTemplate");
    for (const Table::Row& row : bodies.rows()) {
        for (const std::string part : {"top", "bottom"}) {
            const std::string& stem = bodies.cell(row, part + "Path");
            if (stem.empty()) continue;
            const Box& usual = slots[part == "top" ? 2 : 3].usual;
            points_.push_back({"ModelTemplate", bodies.cell(row, "Key"), part + "X", part + "Y", row.place,
                               findPiece(clothing + "model/", stem, "_###", usual)});
        }
    }
}

const Wardrobe::Piece* Wardrobe::findPiece(const std::string& folder, const std::string& stem, const std::string& looks,
                                           const Box& usual)
{
    // All faces sit on one point: those of the stories take the place of the everyday one.
    const bool isFace = looks == looksOf(defaultMakeup, makeupSlot);
    const std::string start = folder + (isFace ? "" : stem);
    const auto [found, isNew] = pieces_.try_emplace(start + looks);
    Piece& piece = found->second;
    if (!isNew) return &piece;

    // Paths are sorted, so those with the same beginning stand together and the first other one
    // ends the search.
    for (auto drawn = drawings_.all().lower_bound(start); drawn != drawings_.all().end(); ++drawn) {
        const auto& [path, drawing] = *drawn;
        if (!path.starts_with(start)) break;
        // What follows the stem, without ".png". For the stem "top1" the file "top12.png" leaves
        // "2", which fails the form "".
        const std::string_view name = std::string_view(path).substr(start.size(), path.size() - start.size() - 4);
        // For faces the stem is still part of the name, so just the last characters are compared,
        // as many as the form has.
        if (!hasForm(isFace ? name.substr(name.size() - std::min(name.size(), looks.size())) : name, looks)) continue;
        if (drawing.size != engine::Size{figureWidth, figureHeight})
            complaints_.add(drawing.place, "clothes and faces are drawn on the whole figure, 330 x 857");
        piece.pictures.push_back({path, &drawing, {}});
    }
    if (piece.pictures.empty()) {
        const std::string path = folder + stem + firstOf(looks) + ".png";
        const std::string svg = "<svg xmlns='http://www.w3.org/2000/svg' width='330' height='857'>" +
                                placeholder(stem, usual.x, usual.y, usual.width, usual.height) + "</svg>";
        standIns_[path] = {svg, {}, {figureWidth, figureHeight}};
        piece.pictures.push_back({path, &standIns_[path], {}});
        undrawn_.push_back(path);
    }
    return &piece;
}

void Wardrobe::addIcons(const Table::Row& row, const std::string& icon, const std::string& shiftText, int id,
                        const std::vector<Worn>& pieces)
{
    const auto shift = asShift(shiftText);
    if (!shift) return complaints_.add(row.place, "HSL is written (hue,saturation,lightness), not " + shiftText);
    const std::string stem = clothing + slots[id / 10000 - firstSlot].folder + "/icon/" + icon,
                      looks = looksOf(id, id / 10000);
    const Drawing* drawn = drawings_.find(stem + ".png");

    // False when the pieces don't come in this look.
    const auto add = [&](const std::string& path, const std::string& look) {
        // The drawn icon is the base only when there is a shift to apply; otherwise, or if nobody
        // drew one, the pictures are put together.
        Icon made{path, shiftText.empty() ? nullptr : drawn, {}, *shift};
        for (const Worn& worn : pieces) {
            const auto picture = std::ranges::find(worn.piece->pictures, worn.path + look + ".png", &Picture::path);
            if (picture == worn.piece->pictures.end()) return false;
            made.pictures.push_back(&*picture);
        }
        // A drawing at this path wins, and of several rows with the same icon the first one makes
        // it.
        if (!drawings_.find(path) && made_.insert(path).second) icons_.push_back(std::move(made));
        return true;
    };
    // The id keeps recoloured icons apart when several clothes share one icon name.
    add(stem + (shiftText.empty() ? "" : "_" + std::to_string(id)) + ".png", firstOf(looks));

    // Default clothes also have an icon for each of their looks; faces are shown in the first skin.
    if (pieces.empty() || !looks.ends_with("_##")) return;
    // For "_###_##" this is "_001", for "_##" it is empty. The looks "_01", "_02" and so on are
    // then added to it, up to "_09" or the first gap.
    const std::string skin = firstOf(looks).substr(0, looks.size() - 3);
    for (int look = 1; look <= 9; ++look) {
        const std::string ending = "_0" + std::to_string(look);
        if (!add(stem + ending + ".png", skin + ending)) break;
    }
}

Wardrobe::Jobs Wardrobe::measure(Cache& cache)
{
    Jobs jobs;
    for (auto& [name, piece] : pieces_) {
        for (Picture& picture : piece.pictures) {
            jobs.push_back([this, &cache, &picture] {
                const engine::Bytes box = cache.get("visible" + picture.drawing->svg, [&] {
                    Pixels figure(figureWidth, figureHeight);
                    const std::string error = figure.draw(picture.drawing->svg);
                    if (!error.empty()) complaints_.add(picture.drawing->place, error);
                    const std::string text = numbers(figure.visible());
                    return engine::Bytes(text.begin(), text.end());
                });
                const std::vector<std::string> parts = split(std::string(box.begin(), box.end()), ',');
                picture.visible = {std::stoi(parts[0]), std::stoi(parts[1]), std::stoi(parts[2]), std::stoi(parts[3])};
                // Outside the cached part, so an empty drawing is reported even when its box came
                // from the cache.
                if (picture.visible.empty()) complaints_.add(picture.drawing->place, "the drawing is empty");
            });
        }
    }
    return jobs;
}

void Wardrobe::place(Tables& tables) const
{
    for (const Point& point : points_) {
        const Box box = point.piece->box();
        Table& table = tables.edit(point.table);
        // The tables take the middle of the box, with y counted from the bottom while drawings
        // count from the top. In a figure 857 high a box at 95,170 of 140 x 150 gives x 165 and y
        // 857 - 170 - 75 = 612.
        table.set(point.key, point.xColumn, std::to_string(box.x + box.width / 2.f), point.place);
        table.set(point.key, point.yColumn, std::to_string(figureHeight - box.y - box.height / 2.f), point.place);
    }
}

Wardrobe::Jobs Wardrobe::make(Cache& cache, Package& package) const
{
    Jobs jobs;
    for (const auto& [name, piece] : pieces_) {
        const Box box = piece.box();
        float left = box.x, top = box.y;
        int width = box.width, height = box.height;
        if (piece.middle != engine::Vec2()) {
            // Grown to both sides until the middle is where the game puts it.
            const float x = piece.middle.x, y = figureHeight - piece.middle.y;
            // Twice the longer side keeps the whole box inside with the middle in the centre. For
            // x 168.66 and a box from 100 to 220 the sides are 68.66 and 51.34, so the width is
            // 138 and `left` 99.66.
            width = static_cast<int>(std::ceil(2 * std::max(x - box.x, box.x + box.width - x)));
            height = static_cast<int>(std::ceil(2 * std::max(y - box.y, box.y + box.height - y)));
            left = x - width / 2.f;
            top = y - height / 2.f;
        }
        for (const Picture& picture : piece.pictures) {
            jobs.push_back([=, &cache, &package, &picture] {
                // The cut is part of the key, because another look can change the box while this
                // drawing stays the same.
                const std::string place = std::to_string(left) + "," + std::to_string(top) + "," +
                                          std::to_string(width) + "," + std::to_string(height);
                package.add(picture.path, cache.get("cut" + place + picture.drawing->svg, [&] {
                    Pixels pixels(width, height);
                    pixels.draw(picture.drawing->svg, 1, -left, -top);
                    return pixels.png();
                }));
            });
        }
    }
    for (const Icon& icon : icons_) {
        jobs.push_back([&cache, &package, &icon] {
            std::string content = "icon" + (icon.drawing ? icon.drawing->svg : "");
            for (const Picture* picture : icon.pictures) content += picture->drawing->svg;
            for (const float value : {icon.shift.hue, icon.shift.saturation, icon.shift.lightness})
                content += std::to_string(value);
            package.add(icon.path, cache.get(content, [&] { return draw(icon); }));
        });
    }
    return jobs;
}

engine::Bytes Wardrobe::draw(const Icon& icon)
{
    // `inner` leaves a border of 6 on each side, and `largest` keeps tiny things from being blown
    // up.
    constexpr float side = 135, inner = 123, largest = 2.5f;
    Pixels pixels(icon.drawing ? icon.drawing->size.width : side, icon.drawing ? icon.drawing->size.height : side);
    if (icon.drawing) {
        pixels.draw(icon.drawing->svg);
    } else {
        Box box;
        for (const Picture* picture : icon.pictures) box = box.united(picture->visible);
        // The tighter side decides: 140 x 150 gives 123 / 150 = 0.82, while 20 x 30 would give 4.1
        // and is held at 2.5. The 1 avoids a division by zero for an empty box.
        const float scale = std::min({inner / std::max(box.width, 1), inner / std::max(box.height, 1), largest});
        for (const Picture* picture : icon.pictures)
            pixels.draw(picture->drawing->svg, scale, side / 2 - scale * (box.x + box.width / 2.f),
                        side / 2 - scale * (box.y + box.height / 2.f));
    }
    pixels.shift(icon.shift);
    return pixels.png();
}

} // namespace packer
