/*
 * Builds a tree of nodes from a parsed JSON layout and, separately, lists the files such a layout
 * will need. initFromJson checks the root, then readNode and readChildren call each other down the
 * tree: readOptions picks the reader for a node's kind, readGeneral adds what all kinds share, and
 * only then are the children read. A reader may hand back another node than the one it was given,
 * or null, which drops the whole subtree. The timeline comes last. The preload scan walks the same
 * JSON without making nodes, so a key renamed in a reader must be renamed there too.
 */
#include "framework/layouts/QzLayerJson2x.h"

#include "engine/core/Log.h"
#include "engine/nodes/Particles.h"
#include "engine/nodes/TileMap.h"
#include "framework/layouts/LayoutReading.h"
#include "framework/layouts/QzActionTimeline.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSkeletonAnimation.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

using layout::fileOf;

namespace {

// The first tag marks the timeline made in initFromJson, the second marks backgrounds put under a
// layer's protected node.
constexpr int LayoutAnimationTag = 32019, BackgroundTag = 32020;

// Looks the ctype up in a fixed table. Several ctypes may share one kind, and one that isn't
// listed gives Unknown, which readChildren skips and initFromJson accepts for the root.
JsonNodeType typeOf(const Json& json)
{
    struct Name {
        std::string_view ctype;
        JsonNodeType type;
    };
    static constexpr Name names[] = {
        {"PanelObjectData", JsonNodeType::Layer},
        {"SpriteObjectData", JsonNodeType::Sprite},
        {"ZvSpriteObjectData", JsonNodeType::Sprite},
        {"ImageViewObjectData", JsonNodeType::ImageView},
        {"LayerObjectData", JsonNodeType::Layer},
        {"SingleNodeObjectData", JsonNodeType::Layer},
        {"ZvSpineObjectData", JsonNodeType::Skeleton},
        {"ButtonObjectData", JsonNodeType::Button},
        {"TextObjectData", JsonNodeType::Label},
        {"TextBMFontObjectData", JsonNodeType::BitmapFontLabel},
        {"ScrollViewObjectData", JsonNodeType::ScrollView},
        {"ListViewObjectData", JsonNodeType::ListView},
        {"PageViewObjectData", JsonNodeType::PageView},
        {"ParticleObjectData", JsonNodeType::Particles},
        {"ProjectNodeObjectData", JsonNodeType::NestedLayout},
        {"GameMapObjectData", JsonNodeType::TiledMap},
    };
    const std::string ctype = json.getText("ctype");
    const auto* found = std::ranges::find(names, ctype, &Name::ctype);
    return found == std::end(names) ? JsonNodeType::Unknown : found->type;
}

// Coordinates are cut to two decimals, towards zero. 0.58 is stored as slightly less, and keeps both of its own.
float truncated(double value) { return static_cast<float>(std::trunc(value * 100 + std::copysign(1e-6, value)) / 100); }

// A member that is absent or no number gives the fallback as it is; only a value from the file is
// cut. So 12.349 becomes 12.34 and -0.019 becomes -0.01.
float number(const Json& json, std::string_view key, float fallback = 0)
{
    const Json& member = json.get(key);
    return member.kind() == Json::Kind::Number ? truncated(member.asDouble()) : fallback;
}

Vec2 point(const Json& json) { return {number(json, "X"), number(json, "Y")}; }

// No Size at all is kept apart from a size of zero, so that callers can leave a node's own size
// alone.
std::optional<Size> sizeOf(const Json& json)
{
    const Json* size = json.find("Size");
    if (!size) return std::nullopt;
    return Size{number(*size, "X"), number(*size, "Y")};
}

// Anchors and gradient directions are stored under these two keys as well, hence the fallback: 0
// for an anchor, 1 for a scale or a direction. It applies to each axis by itself.
Vec2 scaleOf(const Json& json, float fallback)
{
    return {number(json, "ScaleX", fallback), number(json, "ScaleY", fallback)};
}

Color3 colorOf(const Json& json, std::string_view key) { return layout::colorOf(json.get(key)); }

// Each factor falls back by itself to the premultiplied one, so a file may name just Src or just
// Dst.
BlendFunc blend(const Json& json)
{
    const Json& value = json.get("BlendFunc");
    return {static_cast<unsigned>(value.getInt("Src", PremultipliedBlend.source)),
            static_cast<unsigned>(value.getInt("Dst", PremultipliedBlend.destination))};
}

// Read directly rather than through number(), so these values are not cut to two decimals.
Rect capInsets(const Json& json)
{
    return {json.getFloat("Scale9OriginX"), json.getFloat("Scale9OriginY"), json.getFloat("Scale9Width"),
            json.getFloat("Scale9Height")};
}

// Gives 0 without the key, 1 for the centre text and 2 for any other text. readLabel casts the
// result to HAlign or VAlign, so the values of those enums must keep this order.
int alignment(const Json& json, std::string_view key, std::string_view center)
{
    const char* value = json.findText(key);
    return !value ? 0 : value == center ? 1 : 2;
}

// Centres the background in the given size but doesn't resize it; a caller that wants it to fill
// the layer sets its size first. It goes under the protected node, apart from the children that
// readChildren adds.
void addBackground(QzLayer* layer, Node* background, Size size)
{
    background->useAnchor(0.5f, 0.5f);
    background->setPosition(size.width / 2, size.height / 2);
    layer->getProtectedNode()->addChild(background, 0, BackgroundTag);
}

} // namespace

QzLayerJson2x::QzLayerJson2x() = default;
QzLayerJson2x::~QzLayerJson2x() = default;

// The root must not be null. Both checks come before any node is read, so a refused file leaves no
// half-built tree. A layout without animations is still a success.
bool QzLayerJson2x::initFromJson(const Json* root, const std::string& file)
{
    QzLayerJson::initFromJson(root, file);
    const Json& content = root->get("Content").get("Content");
    const Json* data = content.find("ObjectData");
    if (!data) {
        Log::write(Log::Error, "layout", "no content: " + file);
        return false;
    }
    // The layout itself is its root, so that can be no other kind of node.
    const JsonNodeType type = typeOf(*data);
    if (type != JsonNodeType::Layer && type != JsonNodeType::Unknown) {
        Log::write(Log::Error, "layout", "its root is no layer: " + file);
        return false;
    }
    // The layout passes itself as the node to fill. With an Unknown type readOptions returns at
    // once, so the root keeps its own name, size and position and only its children are read.
    readNode(*data, this, type);
    timeline_ = QzActionTimeline::createActionTimeline(content);
    if (timeline_) {
        timeline_->setTag(LayoutAnimationTag);
        // Needs the finished tree, as the frame is applied to this layout and the nodes below it.
        timeline_->gotoFrame(this, 0);
    }
    return true;
}

Node* QzLayerJson2x::createJsonNodeByType(const std::string& name, JsonNodeType type, const std::string& file,
                                          const std::string& atlasFile, bool horizontal)
{
    Node* node = nullptr;
    switch (type) {
    case JsonNodeType::ImageView:
        node = engine::create<QzSpriteImageView>();
        break;
    case JsonNodeType::Particles:
        node = engine::create<engine::Particles>(file);
        break;
    case JsonNodeType::NestedLayout:
        // Made empty; readNestedLayout loads its file.
        node = engine::create<QzLayerJson2x>();
        break;
    case JsonNodeType::TiledMap:
        node = engine::create<engine::TileMap>(file);
        break;
    default:
        node = QzLayerJson::createJsonNodeByType(name, type, file, atlasFile, horizontal);
    }
    if (node) {
        node->setCascadesColor(true);
        node->setCascadesOpacity(true);
    }
    return node;
}

// --- the tree ---

Node* QzLayerJson2x::readNode(const Json& json, Node* node, JsonNodeType type)
{
    // Go on with the returned node, not the one passed in: a LayoutOnly sprite, for example, comes
    // back as a plain node, and the children belong under that.
    node = readOptions(json, node, type);
    if (node) readChildren(json, node, type);
    return node;
}

// Kinds that need their file or direction when they are made (skeletons, scroll layers, particles,
// tile maps) are created by their readers or right here, and ignore the node passed in. The other
// kinds must arrive with a node already made.
Node* QzLayerJson2x::readOptions(const Json& json, Node* node, JsonNodeType type)
{
    switch (type) {
    case JsonNodeType::Unknown:
        // Only the root gets here with this type, since readChildren skips such children.
        return node;
    case JsonNodeType::Layer:
        node = readLayer(json, node);
        break;
    case JsonNodeType::Sprite:
        node = readSprite(json, node);
        break;
    case JsonNodeType::ImageView:
        node = readImageView(json, node);
        break;
    case JsonNodeType::Button:
        node = readButton(json, node);
        break;
    case JsonNodeType::Label:
        node = readLabel(json, node);
        break;
    case JsonNodeType::BitmapFontLabel:
        node = readBitmapFontLabel(json, node);
        break;
    case JsonNodeType::Skeleton:
        node = readSkeleton(json);
        break;
    case JsonNodeType::ScrollView:
    case JsonNodeType::ListView:
    case JsonNodeType::PageView:
        node = readScrollLayer(json, type);
        break;
    case JsonNodeType::Particles:
        node = readParticles(json);
        break;
    case JsonNodeType::NestedLayout:
        node = readNestedLayout(json, node);
        break;
    case JsonNodeType::TiledMap:
        node = createJsonNodeByType({}, type, fileOf(json, "FileData"), {}, false);
        break;
    }
    if (!node) return nullptr;
    node->setName(json.getText("Name"));
    // Comes after the reader, because the touch area is taken from the content size the reader has
    // set.
    readGeneral(json, node, type);
    // Registered under the name just set. The layout doesn't list itself among its own nodes.
    if (node != this) addSubNode(node->name(), node);
    return node;
}

void QzLayerJson2x::readChildren(const Json& json, Node* node, JsonNodeType type)
{
    int z = 0;
    for (const Json& child : json.get("Children")) {
        const JsonNodeType childType = typeOf(child);
        // Leaves out the child together with everything below it.
        if (childType == JsonNodeType::Unknown) continue;
        Node* made = nullptr;
        switch (childType) {
        case JsonNodeType::Layer:
        case JsonNodeType::Sprite:
        case JsonNodeType::Button:
        case JsonNodeType::Label:
        case JsonNodeType::BitmapFontLabel:
        case JsonNodeType::ImageView:
        case JsonNodeType::NestedLayout:
            made = createJsonNodeByType({}, childType, {}, {}, false);
            break;
        default:
            // The remaining kinds stay null here and are made further down, in readOptions.
            break;
        }
        made = readNode(child, made, childType);
        if (!made) continue;
        // By now the node has its properties and its own children, but no parent yet.
        readJsonNodeCompleted(made->name(), made);
        // The order rises in tens and only for children that were made: if the second of three is
        // skipped, the other two get 10 and 20.
        node->addChild(made, z += 10);
        if (QzBase* base = convertToQzBase(made)) base->saveCurrentProperties();
        // A scroll layer's entries were added while readNode ran, so they can be taken over only
        // now. Its clipping is passed back unchanged.
        if (auto* scroll = dynamic_cast<QzScrollLayer*>(made)) scroll->initWithSubNodes(scroll->isClipAreaEnabled());
    }
    // Waits for the end of the loop, when all entries are in the list.
    if (type == JsonNodeType::ListView) layout::alignFirstEntry(node);
}

void QzLayerJson2x::readGeneral(const Json& json, Node* node, JsonNodeType type)
{
    node->setTag(json.getInt("Tag", -1));
    const Vec2 anchor = scaleOf(json.get("AnchorPoint"), 0);
    node->setAnchor(anchor);
    // A layer goes on ignoring its anchor unless the file gives one other than zero.
    if (type == JsonNodeType::Layer && anchor != Vec2()) node->setIgnoresAnchor(false);
    node->setPosition(point(json.get("Position")));
    const Vec2 scale = scaleOf(json.get("Scale"), 1);
    node->setScale(scale.x, scale.y);
    // Both skews always follow and rule over a rotation, which would set the same two.
    const float skewX = number(json, "RotationSkewX"), skewY = number(json, "RotationSkewY");
    // Skews less than 0.25 apart count as a plain rotation and both take the X value: 30 and 30.2
    // become 30 and 30, while 30 and 45 stay as they are.
    node->setRotationSkew(skewX, std::abs(skewX - skewY) < 0.25f ? skewX : skewY);
    // For a label CColor is the text colour, which readLabel sets.
    if (type != JsonNodeType::Label) node->setColor(colorOf(json, "CColor"));
    node->setVisible(json.getBool("VisibleForFrame", true));
    // The cast keeps only the low eight bits, so Alpha has to lie within 0 to 255; 256 would turn
    // into 0.
    node->setOpacity(static_cast<uint8_t>(json.getInt("Alpha", 255)));

    const int actionTag = json.getInt("ActionTag");
    QzBase* base = convertToQzBase(node);
    // A node that is no QzBase keeps the action tag as its user data, and can't be made clickable
    // below.
    if (!base) return node->setUserData(actionTag);
    base->setUserString(json.getText("UserData"));
    base->setAnimationActionTag(actionTag);
    // Naming a callback is what makes a node clickable. The name itself isn't used here.
    if (!json.findText("CallBackName")) return;
    base->setTouchSwallowsTouches(true);
    base->setClickAble(true);
    base->noClickMoveEffect();
    base->setCustomizeTouchRect({{}, node->contentSize()}, true);
}

// --- by kind ---

Node* QzLayerJson2x::readLayer(const Json& json, Node* node)
{
    // The cast is unchecked: the node must be a QzLayer. That can be the layout itself, a child,
    // or a scroll layer from readScrollLayer.
    auto* layer = static_cast<QzLayer*>(node);
    const std::optional<Size> given = sizeOf(json);
    // Without a Size the layer keeps its own, but clipping and backgrounds work with 0 by 0.
    const Size size = given.value_or(Size());
    if (given) layer->setContentSize(size);
    if (json.getBool("ClipAble")) layer->setClipArea({{}, size});

    const auto alpha = static_cast<uint8_t>(json.getInt("BackColorAlpha", 255));
    // 1 is a single colour, 2 a gradient, and anything else means no coloured background.
    const int background = json.getInt("ComboBoxIndex");
    if (background == 1) {
        addBackground(layer, engine::create<ColorLayer>(Color4(colorOf(json, "SingleColor"), alpha), size), size);
    } else if (background == 2) {
        auto* gradient = engine::create<GradientLayer>(Color4(colorOf(json, "FirstColor"), alpha),
                                                       Color4(colorOf(json, "EndColor"), alpha),
                                                       scaleOf(json.get("ColorVector"), 1));
        gradient->setContentSize(size);
        addBackground(layer, gradient, size);
    }

    const std::string picture = fileOf(json, "FileData");
    // A picture is added as well as a coloured background, not in its place.
    if (picture.empty()) return layer;
    // Only the sliced picture is stretched to the layer's size. A plain one keeps its own size and
    // is centred, and is left out if it can't be made.
    if (json.getBool("Scale9Enable")) {
        auto* slices = engine::create<NineSlice>(picture, capInsets(json));
        slices->setContentSize(size);
        addBackground(layer, slices, size);
    } else if (auto* sprite = engine::create<engine::Sprite>(picture)) {
        addBackground(layer, sprite, size);
    }
    return layer;
}

// Has three outcomes: null for EditorOnly, a new plain node for LayoutOnly, or the given sprite
// filled in. The plain node still gets its name, position and children, so it can hold a place in
// the tree. Image views and buttons start here too, and so must expect all three.
Node* QzLayerJson2x::readSprite(const Json& json, Node* node)
{
    if (json.getBool("EditorOnly")) return nullptr;
    if (json.getBool("LayoutOnly")) return engine::create<Node>();
    auto* sprite = static_cast<QzSprite*>(node);
    if (const std::string file = fileOf(json, "FileData"); !file.empty()) sprite->initWithFile(file);
    sprite->setFlippedX(json.getBool("FlipX"));
    sprite->setFlippedY(json.getBool("FlipY"));
    sprite->setBlendFunc(blend(json));
    return sprite;
}

Node* QzLayerJson2x::readImageView(const Json& json, Node* node)
{
    node = readSprite(json, node);
    auto* view = dynamic_cast<QzSpriteImageView*>(node);
    if (!view) return node;
    if (const std::optional<Size> size = sizeOf(json)) view->setContentSize(*size);
    if (json.getBool("Scale9Enable")) {
        view->setCapInsets(capInsets(json));
        view->setScale9Enabled(true);
    }
    return view;
}

Node* QzLayerJson2x::readButton(const Json& json, Node* node)
{
    node = readImageView(json, node);
    auto* button = dynamic_cast<QzButton*>(node);
    if (!button) return node;
    const std::string normal = fileOf(json, "NormalFileData"), pressed = fileOf(json, "PressedFileData");
    if (!normal.empty()) {
        button->initWithFile(normal);
        button->setNormalFileName(normal);
    }
    if (const std::string disabled = fileOf(json, "DisabledFileData"); !disabled.empty())
        button->setDisabledFileName(disabled);
    if (!pressed.empty()) {
        button->setSelectedFileName(pressed);
        // With a picture of its own for the pressed state the button needs no movement to show a
        // click. If both names are the same, the effect stays.
        if (!normal.empty() && normal != pressed) button->noClickMoveEffect();
    }

    const std::string text = json.getText("ButtonText"), font = fileOf(json, "FontResource");
    const auto fontSize = static_cast<float>(json.getInt("FontSize", 14));
    if (!font.empty()) {
        button->setTitle(text, font, fontSize, colorOf(json, "TextColor"));
    } else {
        button->setTitle(text); // one that comes later has this size and colour, too
        button->setTitleFontSize(fontSize);
        button->setTitleColor(colorOf(json, "TextColor"));
    }
    button->setEnabled(json.getBool("DisplayState", true), true);
    return button;
}

Node* QzLayerJson2x::readLabel(const Json& json, Node* node)
{
    auto* label = static_cast<engine::Label*>(node);
    // A Size alone isn't enough; without IsCustomSize the label's dimensions are left unset.
    if (const std::optional<Size> size = sizeOf(json); size && json.getBool("IsCustomSize"))
        label->setDimensions(*size);
    label->setHAlign(static_cast<HAlign>(alignment(json, "HorizontalAlignmentType", "HT_Center")));
    label->setVAlign(static_cast<VAlign>(alignment(json, "VerticalAlignmentType", "VT_Center")));

    const int fontSize = json.getInt("FontSize", 14);
    // The outline is read only along with a font file, so a label in the system font ignores
    // OutlineEnabled.
    if (const std::string font = fileOf(json, "FontResource"); !font.empty()) {
        label->setTrueType({font, fontSize});
        if (json.getBool("OutlineEnabled"))
            label->enableOutline(Color4(colorOf(json, "OutlineColor")), json.getInt("OutlineSize", 1));
    } else {
        label->setSystemFontSize(static_cast<float>(fontSize));
    }
    if (json.getBool("ShadowEnabled")) {
        label->enableShadow(Color4(colorOf(json, "ShadowColor")),
                            {static_cast<float>(json.getInt("ShadowOffsetX", 2)),
                             static_cast<float>(json.getInt("ShadowOffsetY", -2))});
    }
    label->setTextColor(Color4(colorOf(json, "CColor")));
    if (const char* text = json.findText("LabelText")) label->setText(text);
    return label;
}

Node* QzLayerJson2x::readBitmapFontLabel(const Json& json, Node* node)
{
    // The colour isn't read here: unlike a text label, this kind gets CColor from readGeneral.
    auto* label = static_cast<engine::Label*>(node);
    label->initWithBitmapFont(json.getText("LabelText"), fileOf(json, "LabelBMFontFile_CNB"));
    return label;
}

Node* QzLayerJson2x::readSkeleton(const Json& json)
{
    if (json.getBool("EditorOnly")) return nullptr;
    if (json.getBool("LayoutOnly")) return engine::create<Node>();
    const std::string file = fileOf(json, "JsonFile");
    // scan() derives the atlas name by the same call; change both together, or the preloaded atlas
    // is not the one used here.
    const std::string atlas = layout::withEnding(file, ".json", ".atlas");
    Node* node = createJsonNodeByType({}, JsonNodeType::Skeleton, file, atlas, false);
    auto* skeleton = dynamic_cast<QzSkeletonAnimation*>(node);
    if (!skeleton) return nullptr;
    if (const std::string skin = json.getText("Skin"); !skin.empty()) skeleton->setSkin(skin);
    const std::string animation = json.getText("Animation");
    // Plays unless the file says otherwise, and loops by default. The skin is chosen before the
    // animation starts.
    if (json.getBool("AutoPlay", true) && !animation.empty())
        skeleton->playAnimation(animation, json.getBool("Loop", true), 0);
    return skeleton;
}

Node* QzLayerJson2x::readScrollLayer(const Json& json, JsonNodeType type)
{
    const char* direction = type == JsonNodeType::ScrollView ? "ScrollDirectionType" : "DirectionType";
    // Anything but "Vertical", a missing key included, makes it horizontal. Scroll views keep
    // their direction under another key than lists and pages.
    const bool horizontal = json.getText(direction) != "Vertical";
    auto* scroll = dynamic_cast<QzScrollLayer*>(createJsonNodeByType({}, type, {}, {}, horizontal));
    readLayer(json, scroll);
    // Must follow readLayer, which may have put a background under the protected node.
    if (scroll->hasProtectedNode()) scroll->lockLayerJsonBackground();
    scroll->setPageMode(type == JsonNodeType::PageView);
    return scroll;
}

Node* QzLayerJson2x::readParticles(const Json& json)
{
    auto* particles = dynamic_cast<engine::Particles*>(
        createJsonNodeByType({}, JsonNodeType::Particles, fileOf(json, "FileData"), {}, false));
    // Without a word about it the particle file's own blending stays.
    if (particles && json.find("BlendFunc")) particles->setBlendFunc(blend(json));
    return particles;
}

Node* QzLayerJson2x::readNestedLayout(const Json& json, Node* node)
{
    // The result is not checked: with no file, or one that fails to load, the node still takes its
    // place in the tree. readGeneral runs afterwards, so the name, position and scale given here
    // win over those of the nested file's root.
    if (const std::string file = fileOf(json, "FileData"); !file.empty())
        static_cast<QzLayerJson2x*>(node)->initFromJsonFile(file);
    return node;
}

// --- preloading ---

namespace {

// Collects files from one node and then from its children. It uses the same keys and the same
// typeOf as the readers, but makes no nodes.
void scan(PreloadJsonResourceInfo& resources, const Json& json)
{
    const JsonNodeType type = typeOf(json);
    const bool isPicture = type == JsonNodeType::Sprite || type == JsonNodeType::Skeleton;
    if (isPicture && (json.getBool("EditorOnly") || json.getBool("LayoutOnly"))) return;
    switch (type) {
    case JsonNodeType::Layer:
    case JsonNodeType::Sprite:
    case JsonNodeType::ImageView:
        resources.addTexture(fileOf(json, "FileData"));
        break;
    case JsonNodeType::Button:
        for (const char* look : {"NormalFileData", "PressedFileData", "DisabledFileData"})
            resources.addTexture(fileOf(json, look));
        break;
    case JsonNodeType::Skeleton:
        if (const std::string file = fileOf(json, "JsonFile"); !file.empty())
            resources.addSkeleton(file, layout::withEnding(file, ".json", ".atlas"));
        break;
    case JsonNodeType::BitmapFontLabel:
        // Takes the font's picture to be a PNG named like the .fnt file.
        resources.addTexture(layout::withEnding(fileOf(json, "LabelBMFontFile_CNB"), ".fnt", ".png"));
        break;
    case JsonNodeType::NestedLayout:
        // Only the name is noted. The nested file isn't opened here, so what it needs in turn has
        // to be found by scanning its own root.
        if (const std::string file = fileOf(json, "FileData"); !file.empty()) resources.nestedLayouts.insert(file);
        break;
    default:
        break;
    }
    // Kinds that add nothing themselves are still searched, even Unknown ones, whose children
    // readChildren would leave out.
    for (const Json& child : json.get("Children")) scan(resources, child);
}

} // namespace

void QzLayerJson2x::parseJsonPreloadRoot(PreloadJsonResourceInfo& resources, const Json& root)
{
    const Json& content = root.get("Content").get("Content");
    scan(resources, content.get("ObjectData"));
    // Key frames can swap in pictures that no node names, so the tree alone would not show them.
    // Only timelines for FileData hold such frames.
    for (const Json& timeline : content.get("Animation").get("Timelines")) {
        if (timeline.getText("Property") != "FileData") continue;
        for (const Json& frame : timeline.get("Frames")) resources.addTexture(fileOf(frame, "TextureFile"));
    }
}
