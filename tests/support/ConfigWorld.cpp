/*
 * Replaces the engine's files with a map in memory for as long as a ConfigWorld lives. The
 * constructor installs it, setFile and addSampleGame fill it, and the destructor puts ordinary
 * files back. Tables and user defaults are dropped at both changes, so that nothing loaded before
 * shows up after.
 */
#include "tests/support/ConfigWorld.h"

#include "config/Settings.h"
#include "engine/data/Files.h"
#include "engine/data/UserDefaults.h"
#include "framework/crypto/AssetScramble.h"

#include <atomic>
#include <filesystem>
#include <map>
#include <mutex>

#include <unistd.h>

namespace {

class WorldFiles : public engine::Files {
public:
    engine::Bytes read(const std::string& name) override
    {
        const std::lock_guard lock(mutex);
        // Counts every request, even for a name that isn't there and yields empty bytes.
        ++reads;
        const auto file = files.find(name);
        return file == files.end() ? engine::Bytes() : file->second;
    }

    std::mutex mutex;
    std::map<std::string, engine::Bytes> files;
    std::atomic<int> reads = 0;
};

// Throws std::bad_cast if other files have been installed in the meantime.
WorldFiles& files() { return dynamic_cast<WorldFiles&>(engine::Files::get()); }

} // namespace

ConfigWorld::ConfigWorld()
    : packageRoot_(engine::Files::get().packageRoot()), writablePath_(engine::Files::get().writablePath()),
      folder_(std::filesystem::temp_directory_path() / ("config-world-" + std::to_string(getpid())))
{
    // The old paths are already saved by the initializers above; after this line they could no
    // longer be asked for.
    engine::Files::install(std::make_unique<WorldFiles>());
    // Has to precede the reload, which should find this world's folder.
    files().setWritablePath(folder_);
    engine::UserDefaults::reload();
    ConfigTable::releaseAll();
}

ConfigWorld::~ConfigWorld()
{
    auto before = std::make_unique<engine::Files>();
    before->setPackageRoot(packageRoot_);
    if (!writablePath_.empty()) before->setWritablePath(writablePath_);
    engine::Files::install(std::move(before));
    engine::UserDefaults::reload();
    ConfigTable::releaseAll();
    std::filesystem::remove_all(folder_);
}

void ConfigWorld::addSampleGame()
{
    // The package holds its tables scrambled, while the map is given them in plain form.
    const auto scramble = AssetScramble::create(settings().assetScramble);
    const std::string package = std::filesystem::current_path() / "build/package/";
    for (const ConfigTable* table : ConfigTable::all()) {
        auto bytes = files().readRaw(package + table->file());
        scramble->unscramble(bytes);
        setFile(table->file(), std::move(bytes));
    }
    // setFile alone doesn't drop tables that are already loaded.
    ConfigTable::releaseAll();
}

void ConfigWorld::setFile(const std::string& name, std::vector<unsigned char> bytes)
{
    const std::lock_guard lock(files().mutex);
    files().files[name] = std::move(bytes);
}

void ConfigWorld::setFile(const std::string& name, const std::string& text)
{
    setFile(name, std::vector<unsigned char>(text.begin(), text.end()));
}

int ConfigWorld::reads() const { return files().reads; }
