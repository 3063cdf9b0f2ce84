/*
 * Draws a picture as a grid of three by three cells, so that corners keep their size while edges
 * and middle stretch to the node's content size. Each init ends in show(), which stores the
 * picture's area, its turn and the cap insets and takes the natural size as content size. Setters
 * only store values; draw() works out the cuts afresh from them each time.
 */
#include "engine/core/Log.h"
#include "engine/graphics/Shader.h"
#include "engine/nodes/Sprite.h"

namespace engine {
namespace {

ShaderState* grayState()
{
    static const Ref<ShaderState> state = create<ShaderState>(ShaderProgram::gray());
    return state;
}

// Four cutting lines along one axis. Rows are measured from the top in both arrays.
struct Cuts {
    std::array<float, 4> picture, node;
};

// Where the two caps and the middle meet, in the picture and in the node. Caps shrink when there is no room for them.
Cuts cut(float natural, float capStart, float middle, float length)
{
    const float capEnd = natural - capStart - middle;
    const float caps = capStart + capEnd;
    // With natural 30, capStart 10 and middle 10, a length of 100 gives node cuts 0, 10, 90, 100.
    // A length of 10 halves the caps: 0, 5, 5, 10, and the middle vanishes.
    const float shrink = caps > length && caps > 0 ? length / caps : 1;
    return {{0, capStart, capStart + middle, natural}, {0, capStart * shrink, length - capEnd * shrink, length}};
}

} // namespace

NineSlice::NineSlice() { setAnchor(0.5f, 0.5f); }

bool NineSlice::show(Texture* texture, const Rect& rect, const Rect& capInsets, bool rotated)
{
    follow(texture);
    rect_ = rect;
    rotated_ = rotated;
    capInsets_ = capInsets;
    setContentSize(naturalSize());
    // True even for a null texture; draw() then returns at once.
    return true;
}

bool NineSlice::init(const std::string& file, const Rect& capInsets)
{
    const Ref<Texture> texture = TextureCache::get().load(file);
    return show(texture, texture ? Rect({}, texture->size()) : Rect(), capInsets);
}

bool NineSlice::init(const std::string& file, const Rect& rect, const Rect& capInsets)
{
    const Ref<Texture> texture = TextureCache::get().load(file);
    return show(texture, texture ? rect : Rect(), capInsets);
}

bool NineSlice::init(Sprite* sprite, const Rect& rect, const Rect& capInsets)
{
    return sprite ? show(sprite->texture(), rect, capInsets) : show(nullptr, {}, capInsets);
}

bool NineSlice::initWithFrameName(const std::string& name, const Rect& capInsets)
{
    const SpriteFrame* frame = SpriteFrameCache::get().find(name);
    if (frame) return show(frame->texture(), frame->rect(), capInsets, frame->isRotated());
    Log::print(Log::Warning, "NineSlice", "no sprite frame: %s", name.c_str());
    return show(nullptr, {}, capInsets);
}

void NineSlice::onTextureRemade(Size formerSize)
{
    // A node that shows just a part of the texture keeps its area.
    if (rect_ != Rect({}, formerSize)) return;
    rect_ = Rect({}, texture()->size());
    // A size that was set to something else stays as it is.
    if (contentSize() == formerSize) setContentSize(naturalSize());
}

void NineSlice::setCapInsets(const Rect& insets) { capInsets_ = insets; }
void NineSlice::setSliced(bool on) { sliced_ = on; }
void NineSlice::setGray(bool on) { gray_ = on; }
void NineSlice::setFlippedX(bool on) { flippedX_ = on; }
void NineSlice::setFlippedY(bool on) { flippedY_ = on; }

void NineSlice::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    if (!texture()) return;
    Rect middle = capInsets_;
    // Insets without an area mean thirds: a 90 x 60 picture gets the middle 30, 20, 30, 20.
    if (middle.width <= 0 || middle.height <= 0)
        middle = {rect_.width / 3, rect_.height / 3, rect_.width / 3, rect_.height / 3};
    // The middle takes the whole picture, so the outer cells shrink to nothing and one cell
    // stretches.
    if (!sliced_) middle = Rect({}, rect_.size());
    const Cuts x = cut(rect_.width, middle.x, middle.width, contentSize().width);
    const Cuts y = cut(rect_.height, middle.y, middle.height, contentSize().height);

    const Size sheet = texture()->size();
    const Color4 color(displayedColor(), displayedOpacity());
    std::array<Vertex, 16> grid;
    for (int i = 0; i < 16; ++i) {
        const int column = i % 4, row = i / 4;
        // Rows count from the top, as in the picture.
        Vec2 place{x.node[column], contentSize().height - y.node[row]};
        if (flippedX_) place.x = contentSize().width - place.x;
        if (flippedY_) place.y = contentSize().height - place.y;
        Vec2 point{x.picture[column], y.picture[row]};
        // The area is kept upright while the sheet holds it turned. For 40 x 20, the upper left
        // corner (0, 0) is read at (20, 0) and the lower right (40, 20) at (0, 40).
        if (rotated_) point = {rect_.height - point.y, point.x};
        grid[i].position = toWorld.apply(place);
        grid[i].texture = {(rect_.x + point.x) / sheet.width, (rect_.y + point.y) / sheet.height};
        grid[i].color = texture()->isPremultiplied() ? premultiplied(color) : color;
    }

    static constexpr auto Indices = [] {
        std::array<uint16_t, 54> indices{};
        std::size_t next = 0;
        // Each cell is named by its upper left vertex, so 3, 7 and 11 in the last column start
        // none. Cell 5 gives 5, 6, 9 and 9, 6, 10.
        for (uint16_t cell : {0, 1, 2, 4, 5, 6, 8, 9, 10})
            for (uint16_t corner : {0, 1, 4, 4, 1, 5}) indices[next++] = cell + corner;
        return indices;
    }();
    renderer.triangles(grid.data(), grid.size(), Indices.data(), Indices.size(), texture(), blend_,
                       gray_ ? grayState() : shader());
}

} // namespace engine
