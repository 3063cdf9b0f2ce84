/*
 * Builds a node tree from an XML tile map: one child node per layer and one sprite per cell that
 * has a tile. TileMap::init first checks that the map is of a kind it can show, and leaves the
 * node untouched if not. It then gathers the tile sets, whose pictures and first numbers tileAt
 * needs to turn a cell into a sprite. Cells are a flat list, so the map's width alone decides
 * where rows break.
 */
#include "engine/nodes/TileMap.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/nodes/Sprite.h"

#include <algorithm>
#include <map>
#include <pugixml.hpp>
#include <sstream>

namespace engine {

namespace {

// The upper bits of a cell mirror its tile.
constexpr uint32_t MirroredX = 1u << 31, MirroredY = 1u << 30, Transposed = 1u << 29;
constexpr uint32_t NumberBits = Transposed - 1;

struct TileSet {
    Ref<Texture> picture;
    int width, height, margin, spacing;

    Rect rectOf(uint32_t index) const
    {
        // The last column has no spacing after it, so one is added before dividing. A picture 54
        // wide with margin 1, spacing 2 and tiles of 16 has (54 - 2 + 2) / 18 = 3 columns; index 4
        // is then column 1, row 1, and starts at 1 + 18 = 19 both ways.
        const int across = (static_cast<int>(picture->size().width) - 2 * margin + spacing) / (width + spacing);
        // At least 1, or a picture narrower than a tile would make the modulo below divide by
        // zero.
        const auto columns = static_cast<uint32_t>(std::max(across, 1));
        const auto start = [this](uint32_t step, int length) {
            return static_cast<float>(margin) + static_cast<float>(step) * static_cast<float>(length + spacing);
        };
        return {start(index % columns, width), start(index / columns, height), static_cast<float>(width),
                static_cast<float>(height)};
    }
};
using TileSets = std::map<uint32_t, TileSet, std::greater<>>; // by the number of their first tile

TileSets tileSetsOf(const pugi::xml_node& map, const std::string& file)
{
    TileSets sets;
    for (const pugi::xml_node& set : map.children("tileset")) {
        const auto number = [&set](const char* name) { return std::clamp(set.attribute(name).as_int(), 0, 1 << 16); };
        const std::string picture = Files::relativeTo(file, set.child("image").attribute("source").value());
        const TileSet tiles{TextureCache::get().load(picture), number("tilewidth"), number("tileheight"),
                            number("margin"), number("spacing")};
        // rectOf divides by the tile size, so sets without a positive one are left out.
        if (tiles.picture && tiles.width > 0 && tiles.height > 0) sets[set.attribute("firstgid").as_uint(1)] = tiles;
    }
    return sets;
}

// Row by row from the top. 0 is an empty cell.
std::vector<uint32_t> cellsOf(const pugi::xml_node& data)
{
    std::vector<uint32_t> cells;
    for (const pugi::xml_node& tile : data.children("tile")) cells.push_back(tile.attribute("gid").as_uint());
    std::istringstream values(data.text().get());
    // The ignore takes the comma, and reading a number skips line breaks by itself.
    for (uint32_t cell = 0; values >> cell; values.ignore(1)) cells.push_back(cell);
    return cells;
}

// By its lower left corner.
Sprite* tileAt(Vec2 corner, uint32_t cell, const TileSets& sets)
{
    const uint32_t number = cell & NumberBits;
    // The keys descend, so this finds the largest first number not above the cell's. With sets at
    // 1 and 101, number 150 is index 49 of the second and 100 is index 99 of the first.
    const auto set = sets.lower_bound(number);
    if (number == 0 || set == sets.end()) return nullptr;
    const Rect rect = set->second.rectOf(number - set->first);
    auto* tile = create<Sprite>(set->second.picture.get(), rect);
    tile->setPosition(corner + Vec2{rect.width / 2, rect.height / 2});
    const bool x = cell & MirroredX, y = cell & MirroredY, transposed = cell & Transposed;
    // Transposing equals a quarter turn of a picture flipped vertically, hence !x below. If the
    // cell is also mirrored in x, the two flips cancel and the turn alone remains.
    tile->setRotation(transposed ? 90 : 0);
    tile->setFlippedX(transposed ? y : x);
    tile->setFlippedY(transposed ? !x : y);
    return tile;
}

bool isUnderstood(const pugi::xml_node& map)
{
    // No encoding counts as csv, which also lets through layers with tile elements or without
    // data.
    const auto isPlain = [](const pugi::xml_node& layer) {
        return layer.child("data").attribute("encoding").as_string("csv") == std::string_view("csv");
    };
    const auto layers = map.children("layer");
    // A positive width is required because init divides by it.
    return map.attribute("orientation").value() == std::string_view("orthogonal") &&
           map.attribute("width").as_int() > 0 && std::all_of(layers.begin(), layers.end(), isPlain);
}

} // namespace

bool TileMap::init(const std::string& file)
{
    pugi::xml_document document;
    document.load_string(Files::get().readText(file).c_str());
    const pugi::xml_node map = document.child("map");
    if (!isUnderstood(map)) {
        Log::write(Log::Warning, "tiles", "no map that can be shown: " + file);
        return false;
    }
    const std::size_t columns = map.attribute("width").as_uint();
    const Size step{map.attribute("tilewidth").as_float(), map.attribute("tileheight").as_float()};
    setContentSize({static_cast<float>(columns) * step.width, map.attribute("height").as_float() * step.height});

    const TileSets sets = tileSetsOf(map, file);
    for (const pugi::xml_node& source : map.children("layer")) {
        auto* layer = create<Node>();
        layer->setName(source.attribute("name").value());
        layer->setVisible(source.attribute("visible").as_bool(true));
        layer->setCascadesColor(true);
        layer->setCascadesOpacity(true);
        addChild(layer);
        const std::vector<uint32_t> cells = cellsOf(source.child("data"));
        for (std::size_t i = 0; i < cells.size(); ++i) {
            const std::size_t column = i % columns, row = i / columns;
            // Rows count from the top but the corner is the lower one, hence row + 1. With 10
            // columns, steps of 32 and a height of 320, cell 23 is column 3, row 2, at 96, 224.
            const Vec2 corner{static_cast<float>(column) * step.width,
                              contentSize().height - static_cast<float>(row + 1) * step.height};
            if (Sprite* tile = tileAt(corner, cells[i], sets)) layer->addChild(tile);
        }
        // Clamped because a float beyond 255 doesn't fit the byte below; 0.5 becomes 127.
        const float opacity = std::clamp(source.attribute("opacity").as_float(1), 0.f, 1.f);
        layer->setOpacity(static_cast<uint8_t>(255 * opacity));
    }
    return true;
}

} // namespace engine
