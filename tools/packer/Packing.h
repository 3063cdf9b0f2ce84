#pragma once

#include "tools/packer/Drawings.h"
#include "tools/packer/Package.h"
#include "tools/packer/Packer.h"
#include "tools/packer/Tables.h"
#include "tools/packer/Wardrobe.h"

namespace packer {

// One run of the packer. Each kind of source adds its files at once or as jobs, and mentions what it relies on; in the
// end everything mentioned must be there, or gets a placeholder.
class Packing {
public:
    explicit Packing(const Order& order);

    Outcome run();

private:
    const Tables& completeTables();
    void addTables();
    void addLayouts();
    void addSkeletons();
    void addParticles();
    void addSounds();
    void addFiles();
    void addFonts();
    void addManifest();
    void addServerStart();

    // PackingPictures.cpp
    void addDrawings();
    void addPlaceholders();
    void addSkeletonPage(const std::string& path, const std::vector<std::pair<std::string, const Drawing*>>& pictures);

    // PackingChecks.cpp
    void checkMentions();
    void checkNodes();
    void checkRows();
    void listUnnamedRows();
    bool rowExists(const Mention& row) const;

    void scramble();

    const Order& order_;
    Complaints complaints_;
    Sources sources_;
    Drawings drawings_;
    Tables tables_;
    Cache cache_;
    Package package_;
    Wardrobe wardrobe_;
    Mentions mentions_;
    std::map<std::string, std::vector<std::pair<std::string, std::string>>> layoutNodes_; // by path: names and kinds
    std::set<std::pair<std::string, std::string>> named_; // rows that something asks for: table and key
    std::vector<std::function<void()>> jobs_;
    std::vector<std::string> open_;
};

} // namespace packer
