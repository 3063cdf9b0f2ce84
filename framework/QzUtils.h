#pragma once

#include "engine/Geometry.h"

#include <cstdint>
#include <initializer_list>
#include <string>

namespace engine {
class Node;
}
using namespace engine;

// Small services that the whole game uses, one source file for each topic.
class QzUtils {
public:
    // --- nodes (QzUtilsNode.cpp) ---
    // The node and all its ancestors are visible; true for null.
    static bool isVisibleInParent(const Node* node);
    // At every level the direct children are tried before any grandchild.
    static Node* findChildByTag(const Node* node, int tag);
    static Node* findChildByNameStartWith(const Node* node, const std::string& prefix);
    static Vec2 getNodeToWorldScale(const Node* node);
    static float getNodeToWorldRotation(const Node* node) { return getNodeToWorldRotationXY(node).x; }
    static Vec2 getNodeToWorldRotationXY(const Node* node);
    static Rect calculateAABBInWorld(const Node* node);
    static Rect combineAABBInWorld(const Rect& rect, const Node* node);
    static Rect combineAABBInWorld(std::initializer_list<const Node*> nodes);
    // Moves the anchor and keeps the node where it is; the second one also when it is rotated or skewed.
    static void setNodeAnchorPoint(Node* node, Vec2 anchor);
    static void setNodeAnchorPoint2(Node* node, Vec2 anchor);

    // --- the Android side (QzUtilsBridge.cpp) ---
    static void callaction_void(int code, const std::string& text);
    static std::string callaction_retstr(int code, const std::string& text);

    // --- sound (QzUtilsSound.cpp) ---
    static int playEffect(const std::string& name, bool loop, float volume);
    static void stopEffect(int id);
    static bool getIsBGMusicMute();
    static void setIsBGMusicMute(bool mute);
    static bool getIsEffectMute();
    static void setIsEffectMute(bool mute);

    // --- numbers ---
    // From 0 up to n - 1; 0 for n = 0.
    static int randomInt(int n);

    // --- clock, file names, geometry ---
    static int64_t millisecond();
    // "ui/btn_s1.png" without "_s" is "ui/btn.png"; a suffix in a folder's name stays.
    static std::string removeFileSuffix(const std::string& name, const std::string& suffix);
    // Replaces an earlier suffix of the same text.
    static std::string addFileSuffix(const std::string& name, const std::string& suffix, const std::string& extra);
    static std::string addFileSuffix(const std::string& name, const std::string& suffix, int number)
    {
        return addFileSuffix(name, suffix, std::to_string(number));
    }
    static float radianToDegree(float radian) { return radian * 57.29578f; }
    static float degreeToRadian(float degree) { return degree * 0.017453292f; }
    static float twoPointRadian(Vec2 a, Vec2 b);
    // The direction from b to a, counter-clockwise from the positive x axis, from 0 up to 2 pi.
    static float twoPointRadianNormal(Vec2 a, Vec2 b);
    static float twoPointDegreeNormal(Vec2 a, Vec2 b) { return radianToDegree(twoPointRadianNormal(a, b)); }
    static float subDegree(float a, float b);
    // About its centre.
    static void zoomRect(Rect& rect, float scale);
};
