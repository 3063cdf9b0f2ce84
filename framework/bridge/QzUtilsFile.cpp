/*
 * Builds numbered file names, takes paths apart, lists and copies files, converts lengths between
 * design units and screen pixels, and changes scenes behind a black curtain. Folder listings take
 * one of two routes, chosen by how the path begins, and both append to the caller's vector. The
 * conversions read scale and viewport from View at the time of the call, so a stored result goes
 * stale when these change.
 */
#include "framework/bridge/QzUtils.h"

#include "engine/animation/Action.h"
#include "engine/core/Director.h"
#include "engine/data/Files.h"
#include "engine/graphics/View.h"
#include "engine/nodes/Layer.h"

#include <cstdlib>
#include <filesystem>

namespace {

constexpr std::string_view PrivateFolder = "/data/data/";

// Files of a folder that the client may read itself, without those whose names begin with ".".
std::vector<std::string> readFolder(const std::string& folder, std::string_view suffix)
{
    std::vector<std::string> files;
    std::error_code error;
    // A folder that cannot be opened leaves the iterator at its end, so the result is then simply
    // empty.
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        const std::string name = entry.path().filename();
        if (!name.starts_with('.') && !entry.is_directory(error) && name.ends_with(suffix))
            files.push_back(folder + "/" + name);
    }
    return files;
}

// Far counts the origin twice, once for the margin on either side of the content. With 100 pixels
// and an origin of 20, Near gives 100, Far 140 and the default 120; the casts cut off fractions.
int runtimePosition(float pixels, float origin, QzAlignment alignment)
{
    switch (alignment) {
    case QzAlignment::Near:
        return static_cast<int>(pixels);
    case QzAlignment::Far:
        return static_cast<int>(pixels + 2 * origin);
    default:
        return static_cast<int>(pixels + origin);
    }
}

} // namespace

std::string QzUtils::createFileName(const std::string& prefix, int number, int digits, const std::string& extension)
{
    return stringAddInt(prefix, number, digits) + extension;
}

std::string QzUtils::createFileNameSuffix(const std::string& prefix, int first, int second, int digits)
{
    return createFileName(stringAddInt(prefix, first, digits) + "-", second, digits);
}

std::vector<std::string> QzUtils::createFileList(const std::string& prefix, int count, int start, int digits)
{
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i) names.push_back(createFileName(prefix, start + i, digits));
    return names;
}

// Without a slash rfind gives npos, and adding 1 wraps it to 0: the folder is then empty and the
// name is the whole path.
std::string QzUtils::getFilePath(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }
std::string QzUtils::getFileName(const std::string& path) { return path.substr(path.rfind('/') + 1); }

int QzUtils::getFileNameNo(const std::string& path)
{
    // A path without a slash or without a dot gives -1. Otherwise atoi reads the leading digits of
    // the name: "a/12b.png" gives 12, and a name that begins with a letter gives 0.
    if (path.find('/') == std::string::npos || path.find('.') == std::string::npos) return -1;
    return std::atoi(getFileName(path).c_str());
}

bool QzUtils::fileExists(const std::string& path) { return Files::get().exists(path); }
int QzUtils::deleteFile(const std::string& path) { return std::remove(path.c_str()); }

bool QzUtils::copyFile(const std::string& source, const std::string& target)
{
    // With an error code passed in, a failed copy is reported as false instead of by an exception.
    std::error_code error;
    return std::filesystem::copy_file(source, target, std::filesystem::copy_options::overwrite_existing, error);
}

std::string QzUtils::getWritableFolderPath(const std::string& sub)
{
    std::string folder = Files::get().writablePath() + sub;
    if (!folder.ends_with('/')) folder += '/';
    Files::get().createFolder(folder);
    return folder;
}

std::string QzUtils::getTemporaryFolderPath() { return callaction_retstr(40); }

void QzUtils::getFolderFiles(const std::string& folder, std::vector<std::string>& files, const std::string& suffix,
                             Order order)
{
    if (folder.starts_with(PrivateFolder)) {
        if (!Files::get().folderExists(folder)) return;
        std::ranges::move(readFolder(folder, suffix), std::back_inserter(files));
    } else {
        const std::string names = callaction_retstr(28, folder + "|" + suffix); // each followed by "|"
        for (std::size_t start = 0, end; (end = names.find('|', start)) != std::string::npos; start = end + 1)
            files.push_back(folder + "/" + names.substr(start, end - start));
    }
    // Both orders act on the whole vector, including what the caller already had in it. Reversed
    // only turns the found order round and does not sort.
    if (order == Order::Ascending) std::ranges::sort(files);
    if (order == Order::Reversed) std::ranges::reverse(files);
}

int QzUtils::design2RuntimeX(float x, QzAlignment alignment)
{
    return runtimePosition(x * View::get().pixelsPerUnitX(), View::get().viewport().x, alignment);
}

int QzUtils::design2RuntimeY(float y, QzAlignment alignment)
{
    return runtimePosition(y * View::get().pixelsPerUnitY(), View::get().viewport().y, alignment);
}

int QzUtils::design2RuntimeW(float width) { return static_cast<int>(width * View::get().pixelsPerUnitX()); }
int QzUtils::design2RuntimeH(float height) { return static_cast<int>(height * View::get().pixelsPerUnitY()); }
float QzUtils::runtime2DesignW(float width) { return width / View::get().pixelsPerUnitX(); }
float QzUtils::runtime2DesignH(float height) { return height / View::get().pixelsPerUnitY(); }

void QzUtils::showScene(Scene* scene, float duration)
{
    if (duration <= 0) return Director::get().replaceScene(scene);
    auto* curtain = create<ColorLayer>(Color4{0, 0, 0, 0});
    Director::get().setOverlay(curtain);
    // Half the duration darkens the screen and half clears it, so a duration of 1 spends 0.5 on
    // each. The Ref keeps the new scene alive until the call in the middle replaces the old one.
    curtain->runAction(
        act::sequence({act::fadeTo(duration / 2, 255),
                       act::call([scene = Ref<Scene>(scene)] { Director::get().replaceScene(scene); }),
                       act::fadeTo(duration / 2, 0), act::call([] { Director::get().setOverlay(nullptr); })}));
}
