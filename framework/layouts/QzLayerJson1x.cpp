/*
 * Builds a layout from the older format, a tree of widgets whose values stand in an "options"
 * member, and plays its animations as ordinary actions. initFromJson loads the sprite sheets,
 * reads the tree from the top down and then the animations, which need the finished nodes.
 * readChild makes and sets up one node; readChildren adds it to its parent and shifts it by the
 * parent's anchor point. An animation is kept as nodes with one tagged action each, and playing
 * and stopping go by these tags. parseJsonPreloadRoot walks the same tree without making nodes and
 * gathers its files.
 */
#include "framework/layouts/QzLayerJson1x.h"

#include "engine/animation/Action.h"
#include "engine/core/Lookup.h"
#include "framework/layouts/LayoutReading.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSkeletonAnimation.h"

#include <algorithm>

using layout::colorOf, layout::fileOf;

namespace {

JsonNodeType typeOf(const Json& widget)
{
    struct Name {
        std::string_view className;
        JsonNodeType type;
    };
    static constexpr Name names[] = {
        {"Panel", JsonNodeType::Layer},           {"ImageView", JsonNodeType::Sprite},
        {"Button", JsonNodeType::Button},         {"Label", JsonNodeType::Label},
        {"ZvSpineView", JsonNodeType::Skeleton},  {"LabelBMFont", JsonNodeType::BitmapFontLabel},
        {"ScrollView", JsonNodeType::ScrollView}, {"ListView", JsonNodeType::ListView},
        {"PageView", JsonNodeType::PageView},
    };
    const std::string className = widget.getText("classname");
    const auto* found = std::ranges::find(names, className, &Name::className);
    // Unknown makes readChild drop the widget together with its children.
    return found == std::end(names) ? JsonNodeType::Unknown : found->type;
}

Size sizeOf(const Json& options) { return {options.getFloat("width"), options.getFloat("height")}; }
bool hasOwnSize(const Json& options) { return !options.getBool("ignoreSize", true); }

// A sheet counts only when the file names as many pictures as lists of frames.
int sheetCount(const Json& root)
{
    const int lists = root.get("textures").size();
    return lists == root.get("texturesPng").size() ? lists : 0;
}

// The files of a skeleton stand in a text that is JSON itself.
struct SkeletonProperty {
    // A text that isn't JSON leaves both names empty, so isComplete is false, and json is set
    // whenever it is true.
    explicit SkeletonProperty(const Json& options) : json(Json::parse(options.getText("customProperty")))
    {
        if (!json) return;
        file = json->getText("JsonFile");
        atlas = json->getText("AtlasFile");
    }
    bool isComplete() const { return !file.empty() && !atlas.empty(); }

    std::unique_ptr<Json> json;
    std::string file, atlas;
};

void readCommon(const Json& options, Node* node)
{
    node->setZOrder(options.getInt("ZOrder"));
    // Still as the file has it, measured from the parent's anchor point; readChildren shifts it
    // later.
    node->setPosition(options.getFloat("x"), options.getFloat("y"));
    node->setScale(options.getFloat("scaleX", 1), options.getFloat("scaleY", 1));
    node->setAnchor(options.getFloat("anchorPointX", 0.5f), options.getFloat("anchorPointY", 0.5f));
    node->setRotation(options.getFloat("rotation"));
    node->setTag(options.getInt("tag"));
    node->setVisible(options.getBool("visible", true));
}

void readLabel(const Json& options, engine::Label* label)
{
    const Size area{options.getFloat("areaWidth"), options.getFloat("areaHeight")};
    // Needs both sides: an area of 120.7 by 0 sets nothing, one of 120.7 by 40 becomes 120 by 40.
    if (area.width != 0 && area.height != 0) label->setDimensions({std::trunc(area.width), std::trunc(area.height)});
    label->setTextColor(Color4(colorOf(options, "color")));
    label->setOpacity(static_cast<uint8_t>(options.getInt("opacity", 255)));
    label->setHAlign(static_cast<HAlign>(std::clamp(options.getInt("hAlignment", 1), 0, 2)));
    label->setVAlign(static_cast<VAlign>(std::clamp(options.getInt("vAlignment", 1), 0, 2)));
    const int size = static_cast<int>(options.getFloat("fontSize", 20));
    // The system font steps in when no font is named or the named one can't be set.
    if (const std::string font = options.getText("fontName"); font.empty() || !label->setTrueType({font, size}))
        label->setSystemFontSize(static_cast<float>(size));
    label->setText(options.getText("text"));
}

void readBitmapFontLabel(const Json& options, engine::Label* label)
{
    label->initWithBitmapFont(options.getText("text"), fileOf(options, "fileNameData"));
    label->setColor(colorOf(options, "color"));
    label->setOpacity(static_cast<uint8_t>(options.getInt("opacity", 255)));
    if (hasOwnSize(options)) label->setContentSize(sizeOf(options));
}

void readLayer(const Json& options, QzLayer* layer)
{
    layer->setContentSize(sizeOf(options));
    if (options.getBool("clipAble")) layer->setClipArea({{}, sizeOf(options)});
}

// The list ends with elastic in, back out and in-out, and the three kinds of bounce.
Easing::Type easingOf(int tweenType)
{
    // Up to elastic in the number is the enum's own; the later ones lie three further on, so 27
    // becomes 30. Numbers outside 1 to 27 run evenly.
    if (tweenType < 1 || tweenType > 27) return Easing::Linear;
    return static_cast<Easing::Type>(tweenType <= Easing::ElasticIn ? tweenType : tweenType + 3);
}

} // namespace

bool QzLayerJson1x::initFromJson(const Json* root, const std::string& file)
{
    // The order matters: the base empties the layout, the sheets decide how showPicture reads a
    // name, and the animations look up nodes and their parents. A tree without options gives false
    // and leaves the layout empty.
    QzLayerJson::initFromJson(root, file);
    const Json& tree = root->get("widgetTree");
    const Json* options = tree.find("options");
    if (!options) return false;
    loadSpriteSheets(*root, file);
    readLayer(*options, this);
    readCommon(*options, this);
    saveCurrentProperties();
    readChildren(tree, this, JsonNodeType::Layer);
    readAnimations(*root);
    return true;
}

void QzLayerJson1x::loadSpriteSheets(const Json& root, const std::string& file)
{
    const int count = sheetCount(root);
    usesFrames_ = count > 0;
    for (int i = 0; i < count; ++i) {
        // find can't give null here, because a count above 0 means that both lists are there and
        // equally long. The paths in them are relative to the layout file.
        const auto path = [&](const char* key) { return Files::relativeTo(file, root.find(key)->at(i)->asText()); };
        SpriteFrameCache::get().addFile(path("textures"), path("texturesPng"));
    }
}

Node* QzLayerJson1x::createJsonNodeByType(const std::string& name, JsonNodeType type, const std::string& file,
                                          const std::string& atlasFile, bool horizontal)
{
    Node* node = QzLayerJson::createJsonNodeByType(name, type, file, atlasFile, horizontal);
    if (!node) return nullptr;
    // Colour and opacity of a node also reach its children, so fading a panel fades what is in it.
    node->setCascadesColor(true);
    node->setCascadesOpacity(true);
    return node;
}

// --- the tree ---

Node* QzLayerJson1x::readChild(const Json& widget)
{
    const JsonNodeType type = typeOf(widget);
    const Json* options = widget.find("options");
    if (type == JsonNodeType::Unknown || !options) return nullptr;
    const std::string name = options->getText("name");

    Node* node = nullptr;
    switch (type) {
    case JsonNodeType::Skeleton:
        node = readSkeleton(*options);
        break;
    case JsonNodeType::ScrollView:
    case JsonNodeType::ListView:
    case JsonNodeType::PageView:
        node = readScrollLayer(*options, type);
        break;
    default:
        // An override of createJsonNodeByType has to give a node of the kind asked for, because
        // readOptions casts by type without a check.
        node = readOptions(*options, createJsonNodeByType(name, type, {}, {}, false), type);
    }
    // A skeleton without usable files gives no node, and its children are then dropped with it.
    if (node) {
        readCommon(*options, node);
        if (auto* skeleton = dynamic_cast<QzSkeletonAnimation*>(node); skeleton && hasOwnSize(*options))
            skeleton->setTouchAbleSize(sizeOf(*options));
        if (QzBase* base = convertToQzBase(node)) base->saveCurrentProperties();
        node->setName(name);
        addSubNode(name, node);
        readChildren(widget, node, type);
    }
    // Also reached with a null node, when a skeleton couldn't be made, so an override has to allow
    // for that.
    readJsonNodeCompleted(name, node);
    return node;
}

void QzLayerJson1x::readChildren(const Json& widget, Node* node, JsonNodeType type)
{
    // The file places children from the parent's anchor point, the engine from its lower left
    // corner. For a parent of 200 by 100 with anchor 0.5 the origin is (100, 50), and a child at
    // (10, -20) goes to (110, 30).
    const Vec2 origin{node->contentSize().width * node->anchor().x, node->contentSize().height * node->anchor().y};
    for (const Json& json : widget.get("children")) {
        Node* child = readChild(json);
        if (!child) continue;
        node->addChild(child);
        child->setPosition(child->position() + origin);
        // readChild saved the position before the shift, so it is saved again.
        if (QzBase* base = convertToQzBase(child)) base->saveCurrentPosition();
        // By now the scroll layer's own entries are read and, in a list view, aligned, so it can
        // take them over.
        if (auto* scroll = dynamic_cast<QzScrollLayer*>(child)) scroll->initWithSubNodes(scroll->isClipAreaEnabled());
    }
    if (type == JsonNodeType::ListView) layout::alignFirstEntry(node);
}

Node* QzLayerJson1x::readOptions(const Json& options, Node* node, JsonNodeType type)
{
    switch (type) {
    case JsonNodeType::Layer:
        readLayer(options, static_cast<QzLayer*>(node));
        break;
    case JsonNodeType::Sprite:
        showPicture(static_cast<QzSprite*>(node), fileOf(options, "fileNameData"));
        readSprite(options, static_cast<QzSprite*>(node));
        break;
    case JsonNodeType::Button:
        readButton(options, static_cast<QzButton*>(node));
        // Comes after the pictures, so that a size from the file has the last word.
        readSprite(options, static_cast<QzSprite*>(node));
        break;
    case JsonNodeType::BitmapFontLabel:
        readBitmapFontLabel(options, static_cast<engine::Label*>(node));
        break;
    default:
        readLabel(options, static_cast<engine::Label*>(node));
    }
    return node;
}

void QzLayerJson1x::showPicture(QzSprite* sprite, const std::string& file) const
{
    if (file.empty()) return;
    // With sheets the text is the name of a frame in them, otherwise a file.
    if (usesFrames_)
        sprite->initWithSpriteFrameName(file);
    else
        sprite->initWithFile(file);
}

void QzLayerJson1x::readSprite(const Json& options, QzSprite* sprite) const
{
    sprite->setColor(colorOf(options, "color"));
    sprite->setOpacity(static_cast<uint8_t>(options.getInt("opacity", 255)));
    sprite->setFlippedX(options.getBool("flipX"));
    sprite->setFlippedY(options.getBool("flipY"));
    if (hasOwnSize(options)) sprite->setContentSize(sizeOf(options));
}

void QzLayerJson1x::readButton(const Json& options, QzButton* button) const
{
    if (const std::string normal = fileOf(options, "normalData"); !normal.empty()) {
        button->setNormalFileName(normal);
        showPicture(button, normal);
    }
    if (const std::string pressed = fileOf(options, "pressedData"); !pressed.empty()) {
        button->setSelectedFileName(pressed);
        // A picture of its own for the pressed state takes the place of the move effect.
        button->noClickMoveEffect();
    }
    if (const std::string disabled = fileOf(options, "disabledData"); !disabled.empty())
        button->setDisabledFileName(disabled);
    const char *text = options.findText("text"), *font = options.findText("fontName");
    if (text && font) button->setTitle(text, font, options.getFloat("fontSize", 20), colorOf(options, "textColor"));
}

Node* QzLayerJson1x::readScrollLayer(const Json& options, JsonNodeType type)
{
    constexpr int Vertical = 1;
    // Anything but 1 scrolls sideways, also a file without the member.
    const bool horizontal = options.getInt("direction", 2) != Vertical;
    auto* scroll = static_cast<QzScrollLayer*>(createJsonNodeByType({}, type, {}, {}, horizontal));
    scroll->setContentSize(sizeOf(options));
    // The area follows when the entries are there.
    if (options.getBool("editorClipAble")) scroll->setClipArea({});
    scroll->setPageMode(type == JsonNodeType::PageView);
    return scroll;
}

Node* QzLayerJson1x::readSkeleton(const Json& options)
{
    const SkeletonProperty property(options);
    if (!property.isComplete()) return nullptr;
    Node* node = createJsonNodeByType({}, JsonNodeType::Skeleton, property.file, property.atlas, false);
    auto* skeleton = static_cast<QzSkeletonAnimation*>(node);
    if (!skeleton) return nullptr;
    if (const char* skin = property.json->findText("Skin")) skeleton->setSkin(skin);
    if (const char* animation = property.json->findText("Animation"))
        skeleton->playAnimation(animation, property.json->getBool("AniLoop"), 0);
    return skeleton;
}

// --- animations ---

void QzLayerJson1x::readAnimations(const Json& root)
{
    animations_.clear();
    for (const Json& animation : root.get("animation").get("actionlist")) {
        const char* name = animation.findText("name");
        const Json* nodes = animation.find("actionnodelist");
        if (name && nodes && nodes->size() > 0) animations_[name] = readAnimation(animation);
    }
}

QzLayerJson1x::QzJsonAnimation QzLayerJson1x::readAnimation(const Json& json) const
{
    QzJsonAnimation animation{.loop = json.getBool("loop")};
    const float frameTime = json.getFloat("unittime", 0.1f);
    for (const Json& member : json.get("actionnodelist")) {
        Node* node = getSubNode(member.getText("name"));
        if (!node) continue;
        const Node* parent = node->parent();
        // The same shift as in readChildren, since the actions move the node in its parent's
        // coordinates. The parent is there because the whole tree was built before.
        const Vec2 origin{parent->contentSize().width * parent->anchor().x,
                          parent->contentSize().height * parent->anchor().y};
        std::vector<Action*> steps;
        int former = 0;
        for (const Json& frame : member.get("actionframelist")) {
            const int index = layout::frameOf(frame, "frameid");
            // Frame numbers count from the start of the animation, durations from the frame
            // before: numbers 0, 5 and 12 at 0.1 seconds give 0, 0.5 and 0.7. A first step of 0
            // seconds puts the node into its starting pose.
            const float duration = static_cast<float>(index - std::exchange(former, index)) * frameTime;
            const Easing::Type easing = easingOf(frame.getInt("tweenType"));
            const Vec2 place{frame.getFloat("positionx"), frame.getFloat("positiony")};
            steps.push_back(act::group({
                act::ease(act::moveTo(duration, place + origin), easing),
                act::ease(act::rotateTo(duration, frame.getFloat("rotation")), easing),
                act::ease(act::scaleTo(duration, frame.getFloat("scalex", 1), frame.getFloat("scaley", 1)), easing),
                act::ease(act::fadeTo(duration, static_cast<uint8_t>(frame.getInt("opacity", 255))), easing),
            }));
        }
        if (steps.empty()) continue;
        Action* action = act::sequence(steps);
        if (animation.loop) action = act::repeatForever(action);
        // The tag goes on the outermost action, the one that runs, or stopActionsByTag and
        // actionByTag would miss a looping one.
        animation.parts.push_back({node, action->setTag(member.getInt("ActionTag"))});
        // One pass of the longest part; former is now the node's last frame number, so 12 at 0.1
        // seconds gives 1.2.
        animation.duration = std::max(animation.duration, static_cast<float>(former) * frameTime);
    }
    return animation;
}

QzActionTimeline* QzLayerJson1x::playAllAnimation(bool stopOthers, bool, Node*, TimelineCallback)
{
    // Looping was settled when the file was read, so the parameter plays no part. These are plain
    // actions without a timeline, which is why null comes back and no callback is called.
    for (const auto& [name, animation] : animations_) playAnimation(name, stopOthers, true, nullptr, {});
    return nullptr;
}

QzActionTimeline* QzLayerJson1x::playAnimation(const std::string& name, bool stopOthers, bool, Node*, TimelineCallback)
{
    const QzJsonAnimation* animation = lookUp(animations_, name);
    if (!animation) return nullptr;
    for (const auto& [node, action] : animation->parts) {
        if (!node) continue;
        // The stored action itself is run again, not a copy, so its former run has to end first;
        // without stopOthers just the actions with its tag stop and others go on.
        if (stopOthers)
            node->stopAllActions();
        else
            node->stopActionsByTag(action->tag());
        node->runAction(action);
    }
    return nullptr;
}

void QzLayerJson1x::stopAnimation(const std::string& name)
{
    const QzJsonAnimation* animation = lookUp(animations_, name);
    if (!animation) return;
    for (const auto& [node, action] : animation->parts)
        if (node) node->stopActionsByTag(action->tag());
}

void QzLayerJson1x::stopAllAnimation()
{
    // Goes by the tags of the file's animations; actions with other tags that run on the same
    // nodes go on.
    for (const auto& [name, animation] : animations_) stopAnimation(name);
}

bool QzLayerJson1x::isAnimationLoop(const std::string& name) const
{
    const QzJsonAnimation* animation = lookUp(animations_, name);
    return animation && animation->loop;
}

bool QzLayerJson1x::isAnimationPlaying(const std::string& name) const
{
    const QzJsonAnimation* animation = lookUp(animations_, name);
    // Parts can differ in length, so one that still runs is enough.
    return animation && std::ranges::any_of(animation->parts, [](const auto& part) {
               return part.node && part.node->actionByTag(part.action->tag());
           });
}

float QzLayerJson1x::getAnimationDuration(const std::string& name)
{
    const QzJsonAnimation* animation = lookUp(animations_, name);
    return animation ? animation->duration : 0;
}

// --- preloading ---

namespace {

void scan(PreloadJsonResourceInfo& resources, const Json& widget, bool usesFrames)
{
    // Has to name the files that readChild would load, so a new widget type with a picture needs a
    // case here too.
    const JsonNodeType type = typeOf(widget);
    if (const Json* options = widget.find("options")) {
        if (type == JsonNodeType::Skeleton) {
            // Checked before the sheets, because a skeleton brings files of its own.
            if (const SkeletonProperty property(*options); property.isComplete())
                resources.addSkeleton(property.file, property.atlas);
        } else if (usesFrames) {
            // The sheets hold all pictures.
        } else if (type == JsonNodeType::Sprite) {
            resources.addTexture(fileOf(*options, "fileNameData"));
        } else if (type == JsonNodeType::BitmapFontLabel) {
            // The picture of a font is expected beside it under the same name: "title.fnt" gives
            // "title.png".
            resources.addTexture(layout::withEnding(fileOf(*options, "fileNameData"), ".fnt", ".png"));
        } else if (type == JsonNodeType::Button) {
            for (const char* look : {"normalData", "pressedData", "disabledData"})
                resources.addTexture(fileOf(*options, look));
        }
    }
    for (const Json& child : widget.get("children")) scan(resources, child, usesFrames);
}

} // namespace

void QzLayerJson1x::parseJsonPreloadRoot(PreloadJsonResourceInfo& resources, const Json& root)
{
    // The same count decides in loadSpriteSheets, so both agree whether names mean frames or
    // files.
    const bool usesFrames = sheetCount(root) > 0;
    if (usesFrames)
        for (const Json& picture : root.get("texturesPng"))
            resources.addTexture(Files::relativeTo(resources.file, picture.asText()));
    scan(resources, root.get("widgetTree"), usesFrames);
}
