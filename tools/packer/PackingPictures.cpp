/*
 * Sees to it that each picture the game asks for gets into the package, drawn or as a placeholder.
 * Painting is put off: the methods only decide what is needed and append jobs to jobs_, and each
 * job paints through cache_ and adds the result to package_. Real drawings come from the wardrobe
 * or from drawings_; what neither of them makes and the package lacks gets a placeholder and a
 * note in open_. Whatever a job refers to must live until it has run.
 */
#include "tools/packer/Packing.h"

#include "tools/packer/Placeholder.h"

#include "engine/animation/SkeletonFormat.h"

#include <algorithm>

using engine::Size;

namespace packer {

namespace {

// How large pictures usually are in each folder. The first that fits counts.
struct Usual {
    std::string_view folder;
    Size size;
};
// Narrow folders stand before the wider ones that contain them: dropicon before icon. The last
// entry has an empty folder, which fits every path, so a search here always finds something.
constexpr Usual usualSizes[] = {
    {"game/scene/background/dressup/model/", {1024, 1800}},
    {"game/scene/level/", {1500, 2000}},
    {"initres/", {1024, 1800}},
    {"game/ui/common/item/model/", {360, 360}},
    {"game/ui/common/item/icon/", {135, 135}},
    {"game/ui/common/icon/dropicon/", {135, 135}},
    {"game/ui/common/icon/", {48, 48}},
    {"game/character/", {135, 135}},
    {"game/scene/background/dressup/icon/", {135, 135}},
    {"", {100, 100}},
};

// An error is reported at the drawing's place, but the picture is still returned with whatever was
// painted.
engine::Bytes paint(const Drawing& drawing, Complaints& complaints)
{
    Pixels pixels(static_cast<int>(drawing.size.width), static_cast<int>(drawing.size.height));
    if (const std::string error = pixels.draw(drawing.svg); !error.empty()) complaints.add(drawing.place, error);
    return pixels.png();
}

} // namespace

void Packing::addDrawings()
{
    std::ranges::move(wardrobe_.make(cache_, package_), std::back_inserter(jobs_));
    for (const std::string& path : wardrobe_.undrawn()) open_.push_back("not drawn: " + path);
    for (const auto& [path, drawing] : drawings_.all()) {
        // The wardrobe has its own jobs for these paths, added above; a second job would add the
        // same path again.
        if (wardrobe_.makes(path)) continue;
        // The path and the drawing are captured by reference, so the entries of drawings_ must
        // stay where they are until the jobs are done.
        jobs_.push_back([this, &path, &drawing] {
            package_.add(path, cache_.get("picture" + drawing.svg, [&] { return paint(drawing, complaints_); }));
        });
    }
}

void Packing::addPlaceholders()
{
    std::map<std::string, Size> wanted;
    for (const Sheet::Row& row : sources_.sheet("wanted/pictures.tsv", complaints_).rows) {
        const auto size = row.cells.size() == 4 ? asSize(row.cells[1]) : std::nullopt;
        if (!size) {
            complaints_.add(row.place, "the columns are: folder, size, names, also");
            continue;
        }
        for (const std::string& name : split(row.cells[2], ' ')) {
            wanted[row.cells[0] + name + ".png"] = *size;
            // The fourth column is an ending for a second picture of each name. The folder "ui/",
            // the name "ok" and the ending "_on" give ui/ok.png and ui/ok_on.png.
            if (!row.cells[3].empty()) wanted[row.cells[0] + name + row.cells[3] + ".png"] = *size;
        }
    }
    for (const Mention& mention : mentions_) {
        if (mention.kind != Mention::Picture) continue;
        if (!mention.name.ends_with(".png")) complaints_.add(mention.place, "pictures end in .png: " + mention.name);
        Size& size = wanted[mention.name];
        // Each side keeps its largest wish: mentions with 100 x 50 and 60 x 80 lead to 100 x 80. A
        // mention without a size changes nothing.
        size = {std::max(size.width, mention.size.width), std::max(size.height, mention.size.height)};
    }

    for (auto& [path, size] : wanted) {
        // Asking the package alone isn't enough, since the jobs that add drawings may not have run
        // yet.
        if (drawings_.find(path) || wardrobe_.makes(path) || package_.has(path)) continue;
        const auto usual = [&path](const Usual& usual) { return path.starts_with(usual.folder); };
        if (size.width < 1 || size.height < 1) size = std::ranges::find_if(usualSizes, usual)->size;
        open_.push_back("not drawn: " + path);
        // Path and size are copied, because the map ends with this method and the job runs later.
        jobs_.push_back([this, path, size] {
            const Drawing drawing{placeholderDrawing(stemOf(path), size.width, size.height), {path}, size};
            package_.add(path, cache_.get("picture" + drawing.svg, [&] { return paint(drawing, complaints_); }));
        });
    }
}

// Puts the pictures in rows onto one page.
void Packing::addSkeletonPage(const std::string& path,
                              const std::vector<std::pair<std::string, const Drawing*>>& pictures)
{
    constexpr float gap = 2;
    // A page is laid out 512 wide, or wider if a single picture with its gaps needs it, so the
    // first picture of a row always fits.
    float widest = 512;
    for (const auto& [name, drawing] : pictures) widest = std::max(widest, drawing->size.width + 2 * gap);

    engine::skeleton::Page page{stemOf(path + ".png") + ".png", {}};
    float x = gap, y = gap, rowHeight = 0, width = 0;
    std::string content = "page";
    for (const auto& [name, drawing] : pictures) {
        const Size size = drawing->size;
        // With three pictures of 300 x 200 the first lies at x = 2 and leaves x = 304. The second
        // would end at 606, beyond 512, and starts a new row at x = 2, y = 204.
        if (x + size.width + gap > widest) {
            x = gap;
            y += rowHeight + gap;
            rowHeight = 0;
        }
        // The regions keep the order of the pictures; the job below relies on it when it uses one
        // index for both.
        page.regions.push_back({name, {x, y, size.width, size.height}, size});
        x += size.width + gap;
        width = std::max(width, x);
        rowHeight = std::max(rowHeight, size.height);
        content += drawing->svg;
    }
    package_.add(path + ".atlas", engine::skeleton::writeAtlas({page}));

    // The page gets only the size it uses, not the full 512. The vector is copied into the job,
    // but the drawings it points to are not.
    jobs_.push_back([this, path, page, pictures, content, width, height = y + rowHeight + gap] {
        package_.add(path + ".png", cache_.get(content, [&] {
            Pixels pixels(static_cast<int>(width), static_cast<int>(height));
            for (std::size_t i = 0; i < pictures.size(); ++i) {
                const Drawing& drawing = *pictures[i].second;
                const std::string error = pixels.draw(drawing.svg, 1, page.regions[i].rect.x, page.regions[i].rect.y);
                if (!error.empty()) complaints_.add(drawing.place, error);
            }
            return pixels.png();
        }));
    });
}

} // namespace packer
