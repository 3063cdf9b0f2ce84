/*
 * Reads models made of named parts from JSON, poses them and draws them in perspective among flat
 * nodes. For each corner of a triangle, SolidNode::draw() applies the part's pose, then
 * SpaceNode::see() turns the point and projects it onto the window. There is no depth buffer in
 * this path: triangles are sorted by depth and painted in that order. ModelAction moves the parts
 * by storing poses from Model::Animation::poseOf() in the node at each update.
 */
#include "engine/nodes/Model.h"

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/View.h"
#include "engine/platform/Mix.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

void rotate(float& a, float& b, float degrees)
{
    const float angle = degrees * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
    // Kept because `a` is overwritten before `b` is worked out. A turn of 90 degrees takes (1, 0)
    // to (0, 1).
    const float formerA = a;
    a = formerA * c - b * s;
    b = formerA * s + b * c;
}

Vec3 turned(Vec3 point, Vec3 degrees)
{
    // About x, then y, then z; another order gives another result. The pair for y is (z, x), not
    // (x, z), which keeps the sense of rotation the same for all three axes.
    rotate(point.y, point.z, degrees.x);
    rotate(point.z, point.x, degrees.y);
    rotate(point.x, point.y, degrees.z);
    return point;
}

} // namespace

Box3 Box3::united(const Box3& o) const
{
    return {{std::min(low.x, o.low.x), std::min(low.y, o.low.y), std::min(low.z, o.low.z)},
            {std::max(high.x, o.high.x), std::max(high.y, o.high.y), std::max(high.z, o.high.z)}};
}

std::array<Vec3, 8> Box3::corners() const
{
    return {{{low.x, high.y, high.z},
             {low.x, low.y, high.z},
             {high.x, low.y, high.z},
             {high.x, high.y, high.z},
             {high.x, high.y, low.z},
             {high.x, low.y, low.z},
             {low.x, low.y, low.z},
             {low.x, high.y, low.z}}};
}

// --- camera ---

bool Camera3::init(Vec3 eye)
{
    eye_ = eye;
    // see() divides by a distance derived from this height, which must therefore be above zero.
    return eye.z > 0;
}

Vec3 Camera3::usualEye()
{
    const Size window = View::get().windowSize();
    // Over the middle of the window, as far away as the window is high.
    return {window.width / 2, window.height / 2, window.height};
}

SpaceNode::Seen SpaceNode::see(Vec3 inNode, const Transform& toWorld) const
{
    const Vec3 eye = camera_ ? camera_->eye() : Camera3::usualEye(), point = turned(inNode, turn_);
    const Vec2 middle{eye.x, eye.y}, flat = toWorld.apply({point.x, point.y});
    // The flat transform knows no z, so the length of its x axis serves as the scale for depth.
    const float depth = point.z * std::hypot(toWorld.a, toWorld.b);
    // What comes too near would turn inside out.
    const float distance = std::max(eye.z - depth, eye.z / 100);
    return {middle + (flat - middle) * (eye.z / distance), depth};
}

// --- model ---

Box3 Model::Part::box() const
{
    if (points.empty()) return {};
    // Starts from a real point; starting from zero would always include the origin.
    Box3 box{points.front().place, points.front().place};
    for (const Point& point : points) box = box.united({point.place, point.place});
    return box;
}

// The keys must be in ascending order of time, as the search relies on it. A part without keys
// gets the default pose.
Model::Pose Model::Animation::poseOf(const std::string& part, float time) const
{
    const auto found = parts.find(part);
    if (found == parts.end() || found->second.empty()) return {};
    const std::vector<Key>& keys = found->second;
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    // Before the first key its pose holds, and after the last key that one's does.
    if (next == keys.begin()) return next->pose;
    const Key& from = *std::prev(next);
    if (next == keys.end()) return from.pose;
    // `next` is later than `time` and `from` is not, so the divisor can't be zero. Between keys at
    // 0 and 2, the time 0.5 gives 0.25.
    const float way = (time - from.time) / (next->time - from.time);
    const auto between = [way](Vec3 a, Vec3 b) { return a * (1 - way) + b * way; };
    // Angles are mixed as plain numbers: from 350 to 10 the turn runs back through 180.
    return {between(from.pose.move, next->pose.move), between(from.pose.turn, next->pose.turn)};
}

bool Model::init(const std::string& file)
{
    const auto root = Json::parse(Files::get().readText(file));
    if (!root) return false;
    for (const Json& json : root->get("parts")) {
        Part part{.name = json.getText("name")};
        if (const std::string picture = json.getText("picture"); !picture.empty())
            part.picture = TextureCache::get().load(Files::relativeTo(file, picture));
        std::vector<float> numbers;
        for (const Json& number : json.get("points")) numbers.push_back(static_cast<float>(number.asDouble()));
        // Five numbers make a point: its place and its two texture coordinates. An incomplete rest
        // is dropped, so 12 numbers give two points.
        for (std::size_t i = 0; i + 5 <= numbers.size(); i += 5)
            part.points.push_back({{numbers[i], numbers[i + 1], numbers[i + 2]}, {numbers[i + 3], numbers[i + 4]}});
        // Clamped before narrowing, since 65537 would otherwise wrap round to 1 and pass the check
        // below.
        for (const Json& index : json.get("triangles"))
            part.triangles.push_back(static_cast<uint16_t>(std::clamp(index.asInt(), 0, 0xffff)));
        // Drops an incomplete last triangle: 8 indices become 6. draw() steps by three and counts
        // on it.
        part.triangles.resize(part.triangles.size() / 3 * 3);
        // draw() uses the indices unchecked, so a part with one that points past its points is
        // left out whole.
        const bool isSound =
            std::ranges::all_of(part.triangles, [&](uint16_t index) { return index < part.points.size(); });
        if (isSound) parts_.push_back(std::move(part));
    }
    for (const Json& json : root->get("animations")) {
        Animation animation{json.getText("name"), json.getFloat("duration"), {}};
        for (const Json& part : json.get("parts")) {
            std::vector<Key>& keys = animation.parts[part.getText("name")];
            for (const Json& key : part.get("keys")) {
                // Keys stay in the order of the file, which has to be that of their times.
                keys.push_back({key.getFloat("time"),
                                {{key.getFloat("x"), key.getFloat("y"), key.getFloat("z")},
                                 {key.getFloat("turnX"), key.getFloat("turnY"), key.getFloat("turnZ")}}});
            }
        }
        animations_.push_back(std::move(animation));
    }
    return !parts_.empty();
}

const Model::Animation* Model::animation(const std::string& name) const
{
    // An empty name means the first animation. The pointer leads into this model, so whoever keeps
    // it must keep the model as well.
    if (name.empty()) return animations_.empty() ? nullptr : &animations_.front();
    const auto found = std::ranges::find(animations_, name, &Animation::name);
    return found == animations_.end() ? nullptr : &*found;
}

// --- node ---

bool SolidNode::init(const std::string& file)
{
    model_ = create<Model>(file);
    return model_;
}

void SolidNode::setPartVisible(const std::string& part, bool visible)
{
    if (visible)
        hidden_.erase(part);
    else
        hidden_.insert(part);
}

Vec3 SolidNode::posed(const Model::Part& part, Vec3 point) const
{
    const auto pose = poses_.find(part.name);
    // The turn goes round the model's origin, not the part's middle, and comes before the move.
    return pose == poses_.end() ? point : turned(point, pose->second.turn) + pose->second.move;
}

Box3 SolidNode::box() const
{
    std::optional<Box3> box;
    for (const Model::Part& part : model_->parts()) {
        if (hidden_.contains(part.name)) continue;
        // Poses the eight corners of the part's box rather than all its points, so for a turned
        // part the result can be larger than the part itself.
        for (const Vec3 corner : part.box().corners()) {
            const Vec3 place = posed(part, corner);
            box = box ? box->united({place, place}) : Box3{place, place};
        }
    }
    return box.value_or(Box3());
}

Rect SolidNode::boundingBox() const
{
    // Flat x and y only: the node's own turn in space and the perspective of see() are not
    // included.
    const Box3 solid = box();
    return toParentTransform().apply(
        Rect(solid.low.x, solid.low.y, solid.high.x - solid.low.x, solid.high.y - solid.low.y));
}

void SolidNode::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    struct Triangle {
        float depth;
        Texture* picture;
        std::array<Vertex, 3> vertices;
    };
    std::vector<Triangle> triangles;
    const Color4 color = premultiplied(Color4(displayedColor(), displayedOpacity()));
    for (const Model::Part& part : model_->parts()) {
        if (hidden_.contains(part.name)) continue;
        for (std::size_t i = 0; i < part.triangles.size(); i += 3) {
            // A picture set on the node takes the place of every part's own.
            Triangle triangle{0, picture_ ? picture_.get() : part.picture.get(), {}};
            for (std::size_t corner = 0; corner < 3; ++corner) {
                const Model::Point& point = part.points[part.triangles[i + corner]];
                const Seen seen = see(posed(part, point.place), toWorld);
                // The sum serves as well as the average, since every triangle has three corners.
                triangle.depth += seen.depth;
                triangle.vertices[corner] = {seen.place, color, point.texture};
            }
            triangles.push_back(triangle);
        }
    }
    // Greater depth is nearer to the eye, so ascending order paints the farthest first. Being
    // stable, the sort leaves triangles of equal depth in the model's order instead of letting
    // them flicker.
    std::ranges::stable_sort(triangles, {}, &Triangle::depth);
    constexpr uint16_t order[] = {0, 1, 2};
    for (const Triangle& triangle : triangles)
        renderer.triangles(triangle.vertices.data(), 3, order, 3, triangle.picture, PremultipliedBlend, shader());
}

// --- animation ---

bool ModelAction::init(Model* source, const std::string& animation, float fromTime, float duration)
{
    // Holding the model keeps animation_ valid, which points into it.
    source_ = source;
    animation_ = source ? source->animation(animation) : nullptr;
    fromTime_ = fromTime;
    // Fails without an animation, so update() needn't check for one.
    return animation_ && IntervalAction::init(duration);
}

void ModelAction::update(float progress)
{
    auto* node = dynamic_cast<SolidNode*>(target());
    if (!node) return;
    // Starting at 2 with a duration of 3, a progress of 0.5 asks for the pose at 3.5. Parts that
    // the animation doesn't name keep the pose they have.
    for (const auto& [part, keys] : animation_->parts)
        node->setPose(part, animation_->poseOf(part, fromTime_ + duration() * progress));
}

Action* ModelAction::copy() const
{
    return create<ModelAction>(source_.get(), animation_->name, fromTime_, duration());
}

} // namespace engine
