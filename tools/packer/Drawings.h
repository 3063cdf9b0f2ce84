#pragma once

#include "tools/packer/Sources.h"

#include "engine/core/Geometry.h"

#include <map>
#include <optional>
#include <string>

namespace packer {

// A picture that somebody drew: complete SVG text, all variables and inclusions filled in.
struct Drawing {
    std::string svg;
    Place place;
    engine::Size size;
};

// The drawings below pictures/: what each makes, and the variants that colors.tsv and variants.tsv add.
class Drawings {
public:
    Drawings(const Sources& sources, Complaints& complaints);

    // By path in the package, "game/ui/page.png".
    const std::map<std::string, Drawing>& all() const { return all_; }
    const Drawing* find(const std::string& path) const;
    // A drawing that makes no picture of its own, by its source file; null, and a complaint, when there is none.
    const Drawing* load(const std::string& file, const Place& place);

private:
    using Variables = std::map<std::string, std::string>;

    void add(const std::string& path, const std::string& file, const Variables& variables, const Place& place);
    std::optional<Drawing> read(const std::string& file, const Variables& variables, const Place& place);
    std::string fillIn(const std::string& file, const Variables& variables, int depth);
    std::string valueOf(std::string_view variable, const Variables& variables, const Place& place, int depth);

    const Sources& sources_;
    Complaints& complaints_;
    Variables palette_;
    std::map<std::string, std::string> texts_; // sources read so far
    std::map<std::string, Drawing> all_;
    std::map<std::string, std::optional<Drawing>> others_;
};

} // namespace packer
