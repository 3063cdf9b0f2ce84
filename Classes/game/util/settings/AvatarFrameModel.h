#pragma once

#include <vector>

// The frame around the player's portrait; 0 is none. A change raises "EVENT_AVATAR_FRAME_REFRESH".
class AvatarFrameModel {
public:
    // None, then those that she owns, then the others.
    static std::vector<int> framesToChooseFrom();
    static bool canWear(int frameId);
    static void setAvatarFrameReq(int frameId);
};
