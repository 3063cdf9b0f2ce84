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
    void addGameConfig();
    void addServerStart();

    // PackingPictures.cpp
    void addDrawings();
    void addPlaceholders();
    void addSkeletonPage(const std::string& path, const std::vector<std::pair<std::string, const Drawing*>>& pictures);

    // PackingChecks.cpp
    void checkMentions();
    void checkNodes();
    void checkRows();
    void checkColorGroups();
    void checkUpgradeChains();
    void checkOrders();
    void checkTimes();
    void complainAboutTime(const Place& place, const std::string& text);
    void checkEvents();
    void checkDrops();
    void checkWaysToPackages();
    void listUnnamedRows();
    bool rowExists(const Mention& row) const;

    // PackingRelease.cpp
    void chooseDownloads();
    void addManifest();
    engine::Bytes moveToNetwork(const std::set<std::string>& paths, const std::string& zipFile);

    void scramble();

    const Order& order_;
    Complaints complaints_;
    Sources sources_;
    Drawings drawings_;
    Tables tables_;
    Cache cache_;
    Package package_, network_; // the application's files, and those that only the content delivery network has
    std::map<std::string, std::set<std::string>> downloads_; // the files of each package
    Wardrobe wardrobe_;
    Mentions mentions_;
    std::map<std::string, std::vector<std::pair<std::string, std::string>>> layoutNodes_; // by path: names and kinds
    std::set<std::pair<std::string, std::string>> named_; // rows that something asks for: table and key
    std::vector<std::function<void()>> jobs_;
    std::vector<std::string> open_;
};

} // namespace packer
