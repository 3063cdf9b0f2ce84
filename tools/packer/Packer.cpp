#include "tools/packer/Packer.h"

#include "tools/packer/Drawings.h"
#include "tools/packer/Layout.h"
#include "tools/packer/Package.h"
#include "tools/packer/Pixels.h"
#include "tools/packer/Score.h"
#include "tools/packer/Sources.h"

namespace packer {

namespace {

class Packing {
public:
    explicit Packing(const Order& order)
        : order_(order), sources_(order.sources, stemOf(order.sources)), drawings_(sources_, complaints_),
          cache_(order.cache)
    {
    }

    Outcome run()
    {
        addLayouts();
        addDrawings();
        addSounds();
        addFiles();
        runAll(jobs_);

        Outcome outcome;
        outcome.complaints = complaints_.lines();
        if (!outcome.complaints.empty()) return outcome;
        outcome.files = static_cast<int>(package_.files().size());
        outcome.written = package_.write(order_.package);
        if (outcome.written < 0) outcome.complaints.push_back(order_.package + ": the package can't be written");
        cache_.tidy();
        return outcome;
    }

private:
    void addLayouts()
    {
        std::map<std::string, std::vector<Block>> parts;
        for (const std::string& file : sources_.list("layouts/", ".part"))
            parts[file.substr(8, file.size() - 8 - 5)] = sources_.outline(file, complaints_);

        const LayoutCompiler compiler(
            [&](const std::string& path) {
                const auto part = parts.find(path);
                return part == parts.end() ? nullptr : &part->second;
            },
            [this](const std::string& path) {
                const Drawing* drawing = drawings_.find(path);
                return drawing ? drawing->size : engine::Size();
            },
            complaints_);
        for (const std::string& file : sources_.list("layouts/", ".layout")) {
            LayoutCompiler::Result layout =
                compiler.compile(sources_.place(file).file, sources_.outline(file, complaints_));
            package_.add(file.substr(8, file.size() - 8 - 7) + ".json", layout.json);
            std::ranges::move(layout.mentions, std::back_inserter(mentions_));
        }
    }

    void addDrawings()
    {
        for (const auto& [path, drawing] : drawings_.all()) {
            jobs_.push_back([this, &path, &drawing] {
                package_.add(path, cache_.get("picture" + drawing.svg, [&] {
                    Pixels pixels(static_cast<int>(drawing.size.width), static_cast<int>(drawing.size.height));
                    if (const std::string error = pixels.draw(drawing.svg); !error.empty())
                        complaints_.add(drawing.place, error);
                    return pixels.png();
                }));
            });
        }
    }

    void addSounds()
    {
        for (const std::string& file : sources_.list("sounds/", ".score")) {
            jobs_.push_back([this, file] {
                const std::string text = sources_.read(file);
                package_.add(file.substr(7, file.size() - 7 - 6) + ".ogg", cache_.get("sound" + text, [&] {
                    return encode(
                        play(readScore(readOutline(sources_.place(file).file, text, complaints_), complaints_)));
                }));
            });
        }
    }

    void addFiles()
    {
        for (const std::string& file : sources_.list("files/")) package_.add(file.substr(6), sources_.read(file));
    }

    const Order& order_;
    Complaints complaints_;
    Sources sources_;
    Drawings drawings_;
    Cache cache_;
    Package package_;
    Mentions mentions_;
    std::vector<std::function<void()>> jobs_;
};

} // namespace

Outcome pack(const Order& order) { return Packing(order).run(); }

} // namespace packer
