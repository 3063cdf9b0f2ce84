#pragma once

#include "tools/packer/Mentions.h"
#include "tools/packer/Outline.h"

#include <functional>
#include <string>

namespace packer {

// Turns layouts from their text form (content/README.md) into the JSON that the client builds its screens from.
class LayoutCompiler {
public:
    // Reads "PATH.part" for `use PATH`; null when there is none.
    using Parts = std::function<const std::vector<Block>*(const std::string& path)>;
    // Size of a picture in the package; zero when it isn't drawn.
    using PictureSize = std::function<engine::Size(const std::string& path)>;

    LayoutCompiler(Parts parts, PictureSize pictureSize, Complaints& complaints);

    struct Result {
        std::string json;
        Mentions mentions;
        // Kinds of the named nodes, in file order.
        std::vector<std::pair<std::string, std::string>> nodes;
    };
    Result compile(const std::string& file, const std::vector<Block>& blocks) const;

private:
    Parts parts_;
    PictureSize pictureSize_;
    Complaints& complaints_;
};

// Whether a lookup for a kind of node ("sprite", "layer", "button" ...) finds a node of the other kind.
bool answersLookup(std::string_view asked, std::string_view kind);

} // namespace packer
