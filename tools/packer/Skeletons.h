#pragma once

#include "tools/packer/Drawings.h"

#include "engine/animation/SkeletonFormat.h"
#include "engine/data/Files.h"
#include "engine/nodes/ParticleFormat.h"

#include <functional>
#include <string>
#include <vector>

namespace packer {

// A skeleton as its text form tells it, with the drawings that go onto its page.
struct SkeletonSource {
    struct Picture {
        std::string name, drawing; // path below pictures/ or, without a slash, beside the skeleton
        Place place;
    };
    engine::skeleton::Skeleton skeleton;
    std::vector<Picture> pictures;
};

// `sizeOf` tells the size of a drawing.
SkeletonSource readSkeleton(const std::vector<Block>& blocks,
                            const std::function<engine::Size(const std::string&)>& sizeOf, Complaints& complaints);

engine::ParticleFormat readParticles(const std::vector<Block>& blocks, Complaints& complaints);

} // namespace packer
