#pragma once

#include "engine/Skeleton.h"
#include "framework/QzBase.h"

#include <string>

// A skeleton that can be touched, faded and cloned like every other framework node.
class QzSkeletonAnimation : public SkeletonNode, public QzBase {
public:
    QzSkeletonAnimation();
    // Null when a file is missing.
    static QzSkeletonAnimation* createWithFile(const std::string& jsonFile, const std::string& atlasFile);

    // Replaces whatever the track plays or has queued. False for an unknown name.
    bool playAnimation(const std::string& name, bool loop, int track);
};
