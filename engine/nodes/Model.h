#pragma once

#include "engine/animation/Action.h"
#include "engine/graphics/Texture.h"
#include "engine/nodes/Node.h"

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

// Solid figures on the flat stage. They are drawn triangle by triangle, the furthest first.
namespace engine {

// z points at the player; the stage lies at 0.
struct Vec3 {
    float x = 0, y = 0, z = 0;
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vec3 operator*(Vec3 a, float factor) { return {a.x * factor, a.y * factor, a.z * factor}; }
    friend bool operator==(Vec3, Vec3) = default;
};

struct Box3 {
    Vec3 low, high;
    Box3 united(const Box3& other) const;
    // Near face from the upper left corner counterclockwise, then the far face from the upper right one clockwise.
    std::array<Vec3, 8> corners() const;
    friend bool operator==(const Box3&, const Box3&) = default;
};

// Looks straight at the stage. What lies on the stage has its usual size, whatever the eye.
class Camera3 : public Object {
public:
    // False for an eye behind the stage.
    bool init(Vec3 eye);
    Vec3 eye() const { return eye_; }
    // Before the middle of the window.
    static Vec3 usualEye();

private:
    Vec3 eye_;
};

// A node that turns in space around its own origin.
class SpaceNode : public Node {
public:
    // Degrees around each axis; x first, then y, then z.
    Vec3 turn() const { return turn_; }
    void setTurn(Vec3 degrees) { turn_ = degrees; }
    // Null looks from the usual place.
    Camera3* camera() const { return camera_; }
    void setCamera(Camera3* camera) { camera_ = camera; }

protected:
    struct Seen {
        Vec2 place; // on the stage
        float depth;
    };
    Seen see(Vec3 inNode, const Transform& toWorld) const;

private:
    Vec3 turn_;
    Ref<Camera3> camera_;
};

// Parts with triangles, and animations that move the parts.
//
// {"parts": [{"name": "lid", "picture": "chest.png", "points": [x, y, z, u, v, ...], "triangles": [0, 1, 2, ...]}],
//  "animations": [{"name": "open", "duration": 1,
//                  "parts": [{"name": "lid", "keys": [{"time": 0}, {"time": 1, "turnX": -90, "y": 10}]}]}]}
class Model : public Object {
public:
    struct Point {
        Vec3 place;
        Vec2 texture; // 0 to 1, from the top
    };
    struct Part {
        std::string name;
        Ref<Texture> picture;
        std::vector<Point> points;
        std::vector<uint16_t> triangles;
        Box3 box() const;
    };
    struct Pose {
        Vec3 move, turn;
    };
    struct Key {
        float time;
        Pose pose;
    };
    struct Animation {
        std::string name;
        float duration = 0;
        std::map<std::string, std::vector<Key>> parts;
        Pose poseOf(const std::string& part, float time) const;
    };

    // False when the file is missing or has no parts.
    bool init(const std::string& file);
    const std::vector<Part>& parts() const { return parts_; }
    // Null for an unknown name; "" gives the first one.
    const Animation* animation(const std::string& name) const;

private:
    std::vector<Part> parts_;
    std::vector<Animation> animations_;
};

class SolidNode : public SpaceNode {
public:
    bool init(const std::string& file);
    Model* model() const { return model_; }
    // One picture for all parts.
    void setPicture(Texture* picture) { picture_ = picture; }
    void setPose(const std::string& part, const Model::Pose& pose) { poses_[part] = pose; }
    // Around the visible parts, in the node's space before it is turned.
    Box3 box() const;
    Rect boundingBox() const override;

    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

    // Nothing in the game calls this.
    void setPartVisible(const std::string& part, bool visible);

private:
    Vec3 posed(const Model::Part& part, Vec3 point) const;

    Ref<Model> model_;
    Ref<Texture> picture_;
    std::map<std::string, Model::Pose> poses_;
    std::set<std::string> hidden_;
};

// Plays a part of an animation on a model node. The animation may come from another model's file.
class ModelAction : public IntervalAction {
public:
    // False for an unknown animation.
    bool init(Model* source, const std::string& animation, float fromTime, float duration);
    void update(float progress) override;
    Action* copy() const override;

private:
    Ref<Model> source_;
    const Model::Animation* animation_ = nullptr;
    float fromTime_ = 0;
};

} // namespace engine
