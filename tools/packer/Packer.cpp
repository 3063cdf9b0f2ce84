/*
 * Runs the whole packing: it reads each kind of source, puts the resulting files into the package,
 * checks them together and writes them to disk. The add methods fill the package at once or queue
 * jobs, and record in mentions_ what must exist elsewhere. Checks come after the jobs, scrambling
 * after the checks, and the manifest last. Mistakes are gathered in complaints_ instead of
 * stopping the run, and a single one keeps the package from being written.
 */
#include "tools/packer/Packer.h"

#include "config/Settings.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "engine/data/PropertyList.h"
#include "framework/crypto/AssetScramble.h"
#include "tools/packer/ContestCalendar.h"
#include "tools/packer/JsonText.h"
#include "tools/packer/LargeWardrobe.h"
#include "tools/packer/Layout.h"
#include "tools/packer/Packing.h"
#include "tools/packer/Score.h"
#include "tools/packer/Skeletons.h"

#include <algorithm>
#include <fontconfig/fontconfig.h>

namespace packer {

namespace {

constexpr char serverStart[] = "server/start.json";

// "layouts/game/a.layout" -> "game/a"
std::string pathWithin(const std::string& folder, const std::string& file)
{
    // `file` must begin with `folder` and have an ending. In the example the folder takes 8
    // characters and the dot is at 14, so 6 characters remain.
    return file.substr(folder.size(), file.rfind('.') - folder.size());
}

// File of an installed font, by family and style as fontconfig writes them: "Quicksand:bold".
std::string findFont(const std::string& name)
{
    std::string path;
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(name.c_str()));
    // fontconfig expects both substitutions on a pattern before it is matched.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    if (FcPattern* font = FcFontMatch(nullptr, wanted, &result)) {
        FcChar8 *file = nullptr, *family = nullptr;
        FcPatternGetString(font, FC_FILE, 0, &file);
        FcPatternGetString(font, FC_FAMILY, 0, &family);
        // Without the font some other one answers.
        if (file && family && name.starts_with(reinterpret_cast<char*>(family))) path = reinterpret_cast<char*>(file);
        // `file` and `family` point into this pattern, which is why the path was copied before.
        FcPatternDestroy(font);
    }
    FcPatternDestroy(wanted);
    return path;
}

} // namespace

// Members are set up in the order of their declaration in the class, not of this list.
// completeTables() runs while wardrobe_ is being made and uses the sources, complaints, tables and
// package, so these must stay declared before wardrobe_. The order is kept by reference and has to
// outlive this object.
Packing::Packing(const Order& order)
    : order_(order), sources_(order.sources, stemOf(order.sources)), drawings_(sources_, complaints_),
      tables_(sources_, complaints_), cache_(order.cache), wardrobe_(drawings_, completeTables(), complaints_)
{
}

const Tables& Packing::completeTables()
{
    constexpr int manyContests = 400;
    repeatContests(sources_.sheet("contests.tsv", complaints_), order_.large ? manyContests : 0, tables_, complaints_);
    if (!order_.large) return tables_;
    // A text that is no JSON leaves `start` null and the opening at 0; addServerStart() complains
    // about it later.
    const auto start = engine::Json::parse(sources_.has(serverStart) ? sources_.read(serverStart) : "");
    addLargeWardrobe(tables_, start ? start->getInt("opening") : 0, package_, complaints_);
    return tables_;
}

Outcome Packing::run()
{
    // Measuring and placing the wardrobe come before addTables(), because what changes in the
    // tables after they are packed wouldn't reach the package.
    runAll(wardrobe_.measure(cache_));
    wardrobe_.place(tables_);
    addTables();
    addLayouts();
    addSkeletons();
    addParticles();
    addSounds();
    addFiles();
    addFonts();
    addGameConfig();
    addServerStart();
    addDrawings();
    addPlaceholders();
    // Jobs such as the sounds add their files only here, so anything that looks at the complete
    // package has to come later.
    runAll(jobs_);
    checkMentions();
    checkNodes();
    checkRows();
    checkColorGroups();
    checkUpgradeChains();
    checkOrders();
    checkTimes();
    checkEvents();
    checkDrops();
    checkWaysToPackages();
    listUnnamedRows();
    chooseDownloads();
    // Changes the bytes in place, so the manifest is made when the package already holds them in
    // their final form.
    scramble();
    addManifest();

    // unique() only drops neighbours that are equal, hence the sorting.
    std::ranges::sort(open_);
    open_.erase(std::ranges::unique(open_).begin(), open_.end());
    Outcome outcome{complaints_.lines(), std::move(open_)};
    // With mistakes in the sources, the package folder and the cache stay as they were, and both
    // counts stay 0.
    if (!outcome.complaints.empty()) return outcome;
    outcome.files = static_cast<int>(package_.files().size());
    outcome.written = package_.write(order_.package);
    if (outcome.written < 0) outcome.complaints.push_back(order_.package + ": the package can't be written");
    if (!downloads_.empty() && network_.write(order_.package + "-network") < 0)
        outcome.complaints.push_back(order_.package + "-network: the downloads can't be written");
    cache_.tidy();
    return outcome;
}

void Packing::addTables()
{
    if (sources_.has("tables/DressPosTemplate.tsv"))
        complaints_.add(sources_.place("tables/DressPosTemplate.tsv"), "this table is made from the drawings");
    tables_.pack(package_, complaints_);
    std::ranges::move(tables_.mentions(), std::back_inserter(mentions_));
}

void Packing::addLayouts()
{
    // All parts are read before the first layout is compiled, so the order of the files doesn't
    // matter. The compiler looks them up through a reference, so they have to live as long as it
    // does.
    std::map<std::string, std::vector<Block>> parts;
    for (const std::string& file : sources_.list("layouts/", ".part"))
        parts[pathWithin("layouts/", file)] = sources_.outline(file, complaints_);

    const LayoutCompiler compiler([&](const std::string& path) { return engine::lookUp(parts, path); },
                                  [this](const std::string& path) {
                                      const Drawing* drawing = drawings_.find(path);
                                      return drawing ? drawing->size : engine::Size();
                                  },
                                  complaints_);
    for (const std::string& file : sources_.list("layouts/", ".layout")) {
        LayoutCompiler::Result layout =
            compiler.compile(sources_.place(file).file, sources_.outline(file, complaints_));
        const std::string path = pathWithin("layouts/", file) + ".json";
        package_.add(path, layout.json);
        // The keys are paths in the package, such as "game/a.json". scramble() also uses them to
        // recognize layouts.
        layoutNodes_[path] = std::move(layout.nodes);
        std::ranges::move(layout.mentions, std::back_inserter(mentions_));
    }
}

void Packing::addSkeletons()
{
    for (const std::string& file : sources_.list("skeletons/", ".skeleton")) {
        const std::string path = pathWithin("skeletons/", file);
        const std::vector<Block> blocks = sources_.outline(file, complaints_);
        // A name without a slash means a drawing in the skeleton's own folder; one with a slash is
        // looked up among the drawings of pictures/.
        const auto drawingOf = [&](const std::string& name) {
            if (name.find('/') == name.npos)
                return drawings_.load(folderOf(file) + name + ".svg", sources_.place(file));
            const Drawing* drawing = drawings_.find(name + ".png");
            if (!drawing) complaints_.add(sources_.place(file), "there is no drawing pictures/" + name + ".svg");
            return drawing;
        };
        const SkeletonSource source = readSkeleton(
            blocks,
            [&](const std::string& name) {
                const Drawing* drawing = drawingOf(name);
                return drawing ? drawing->size : engine::Size();
            },
            complaints_);
        package_.add(path + ".json", engine::skeleton::write(source.skeleton));

        std::vector<std::pair<std::string, const Drawing*>> pictures;
        // A picture whose drawing can't be had is left out of the page.
        for (const SkeletonSource::Picture& picture : source.pictures)
            if (const Drawing* drawing = drawingOf(picture.drawing)) pictures.emplace_back(picture.name, drawing);
        addSkeletonPage(path, pictures);
    }
}

void Packing::addParticles()
{
    for (const std::string& file : sources_.list("particles/", ".particle")) {
        const engine::ParticleFormat particles = readParticles(sources_.outline(file, complaints_), complaints_);
        package_.add("particles/" + pathWithin("particles/", file) + ".plist",
                     engine::PropertyList::toText(particles.write()));
        // The picture is only mentioned here, so that it is looked for once all the pictures have
        // been added.
        mentions_.push_back({Mention::Picture, particles.picture, {}, sources_.place(file), {32, 32}});
    }
}

void Packing::addSounds()
{
    for (const std::string& file : sources_.list("sounds/", ".score")) {
        const std::string text = sources_.read(file);
        // The score is read now and only playing and encoding are left to the job, so its mistakes
        // are reported in the order of the files.
        const Score score = readScore(readOutline(sources_.place(file).file, text, complaints_), complaints_);
        // The job runs after this loop has ended, so it holds copies of the path, the text and the
        // score.
        jobs_.push_back([this, path = pathWithin("sounds/", file) + ".ogg", text, score] {
            // The text decides the whole result, so an unchanged score is neither played nor
            // encoded again. The word in front keeps the key apart from other kinds of results in
            // the same cache.
            package_.add(path, cache_.get("sound" + text, [&] { return encode(play(score)); }));
        });
    }
}

void Packing::addFiles()
{
    // Cuts off "files/", which has 6 characters: "files/a/b.txt" becomes "a/b.txt" in the package.
    for (const std::string& file : sources_.list("files/")) package_.add(file.substr(6), sources_.read(file));
}

void Packing::addFonts()
{
    for (const Sheet::Row& row : sources_.sheet("fonts.tsv", complaints_).rows) {
        // A row without exactly two cells gets an empty path too, so it ends in the same complaint
        // and the cells used below are sure to exist.
        const std::string path = row.cells.size() == 2 ? findFont(row.cells[1]) : "";
        if (path.empty()) {
            complaints_.add(row.place, "the font isn't installed; the columns are: file, font");
            continue;
        }
        package_.add("fonts/" + row.cells[0] + ".ttf", readWhole(path));
    }
}

// Where the game asks for its server.
void Packing::addGameConfig()
{
    // Gives an object with CurServer and a ServerInfos list of one object that holds the address.
    // Each open needs its close, innermost first.
    JsonText server;
    server.open();
    server.number("CurServer", 1);
    server.openList("ServerInfos");
    server.open();
    server.text("ServerUrl", settings().addresses.gameServer);
    server.close();
    server.closeList();
    server.close();
    package_.add("version/game_config.json", server.take());
}

// What the server gives to a new player must exist. The server reads the file itself.
void Packing::addServerStart()
{
    const std::string file = serverStart;
    // The file is optional; without it there is nothing to check.
    if (!sources_.has(file)) return;
    const std::unique_ptr<engine::Json> gifts = engine::Json::parse(sources_.read(file));
    if (!gifts) return complaints_.add(sources_.place(file), "this is no JSON text");
    // A lambda can't call itself by name, so it is handed to itself as `self` to get down to
    // members at any depth.
    const auto visit = [&](const auto& self, const engine::Json& json) -> void {
        // A number whose name begins with a digit is taken for a gift: "1001": 2 asks for the row
        // 1001 of ItemTemplate, while "opening": 5 asks for nothing.
        if (json.kind() == engine::Json::Kind::Number && json.name().find_first_of("0123456789") == 0)
            mentions_.push_back({Mention::Row, std::string(json.name()), "ItemTemplate", sources_.place(file), {}});
        for (const engine::Json& member : json) self(self, member);
    };
    visit(visit, *gifts);
}

void Packing::scramble()
{
    const auto scrambler = AssetScramble::create(settings().assetScramble);
    // The key only matters when the order asks for scrambling. Past this point the scrambler
    // exists whenever it is used below.
    if (order_.scramble && !scrambler)
        return complaints_.add({"settings.json"}, "the asset scramble has no usable key");
    for (auto& [path, bytes] : package_.files()) {
        // Only tables, pictures in PNG form and layouts are scrambled. Other files go out as they
        // are, so one that ends like a scrambled file would be mistaken for one and is complained
        // about; without scrambling that goes for every file.
        const bool isRead = path.starts_with("configXml/") || path.ends_with(".png") || layoutNodes_.contains(path);
        if (order_.scramble && isRead)
            scrambler->scramble(bytes);
        else if (AssetScramble::hasTrailer(bytes))
            complaints_.add({path}, "the file happens to end like a scrambled one: change something in it");
    }
}

// The Packing lives only during this call, so its reference to the order stays valid.
Outcome pack(const Order& order) { return Packing(order).run(); }

} // namespace packer
