/*
 * Draws a node into a picture and keeps the latest screenshot for showing, saving or the system
 * album. It is held either as an image in memory or as the name of a file, never both, because
 * each capture releases the one before.
 */
#include "framework/bridge/QzUtils.h"

#include "engine/data/Files.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/View.h"
#include "engine/nodes/RenderTarget.h"

namespace {

constexpr char CacheKey[] = "_K_Qz_SC";

// Where the last screenshot is: in memory or in a file.
Ref<Image> lastImage;
std::string lastFile;

Texture* keep(Image* image)
{
    // Has to come first: it clears the shared cache key, under which the new texture is then
    // added. A null image thus leaves no screenshot at all.
    QzUtils::releaseLastScreenShot();
    lastImage = image;
    return image ? TextureCache::get().add(image, CacheKey) : nullptr;
}

const char* ending(bool jpg) { return jpg ? ".jpg" : ".png"; }

} // namespace

Texture* QzUtils::captureScreen(Node* node, const Rect& rect, bool inFrameSize)
{
    const View& view = View::get();
    // A width of 0 stands for the whole visible area.
    const Rect part = rect.width == 0 ? Rect(view.visibleOrigin(), view.visibleSize()) : rect;
    // With two pixels per unit, a part of 100 by 50 becomes a picture of 200 by 100.
    const Vec2 pixels = inFrameSize ? Vec2{view.pixelsPerUnitX(), view.pixelsPerUnitY()} : Vec2{1, 1};
    auto* picture =
        create<RenderTarget>(static_cast<int>(part.width * pixels.x), static_cast<int>(part.height * pixels.y));
    // Checked before the node is touched, so nothing needs restoring.
    if (!picture) return nullptr;

    const Vec2 position = node->position(), anchor = node->anchor(), scale{node->scaleX(), node->scaleY()};
    node->setAnchor({});
    // Brings the corner of the part to the origin of the picture: x = 10 at two pixels per unit
    // moves the node to -20.
    node->setPosition({-part.x * pixels.x, -part.y * pixels.y});
    node->setScale(scale.x * pixels.x, scale.y * pixels.y);
    picture->begin();
    picture->drawNode(node);
    picture->end();
    // The node belongs to the running scene, so everything changed for drawing is put back.
    node->setScale(scale.x, scale.y);
    node->setPosition(position);
    node->setAnchor(anchor);
    return captureScreenFromRender(picture);
}

Texture* QzUtils::captureScreenFromRender(RenderTarget* picture) { return keep(picture->readBack()); }

Texture* QzUtils::captureScreenFromFile(const std::string& file)
{
    releaseLastScreenShot();
    // Set after the release, which would empty it.
    lastFile = file;
    return getLastScreenShotTexture();
}

Texture* QzUtils::getLastScreenShotTexture()
{
    if (lastImage) return TextureCache::get().find(CacheKey);
    return lastFile.empty() ? nullptr : TextureCache::get().load(lastFile).get();
}

Image* QzUtils::getLastScreenShotImage() { return lastImage; }

void QzUtils::releaseLastScreenShot()
{
    lastImage = nullptr;
    TextureCache::get().remove(CacheKey);
    if (!lastFile.empty()) TextureCache::get().remove(std::exchange(lastFile, {}));
}

bool QzUtils::saveLastScreenShot(const std::string& path, bool dropAlpha)
{
    if (lastImage) return lastImage->save(path, dropAlpha);
    if (lastFile.empty()) return false;
    // Removing transparency needs decoding and saving anew; otherwise the file is copied byte for
    // byte.
    if (dropAlpha && lastFile.ends_with(".png")) {
        const Image* image = create<Image>(lastFile);
        return image && image->save(path, true);
    }
    const Bytes bytes = Files::get().read(lastFile);
    return !bytes.empty() && Files::get().writeBytes(bytes.data(), bytes.size(), path);
}

std::string QzUtils::saveLastScreenShot(bool jpg)
{
    const std::string path = getTemporaryFolderPath() + "screenshot" + ending(jpg);
    return saveLastScreenShot(path, jpg) ? path : std::string();
}

bool QzUtils::saveLastScreenShotToSystemAlbum(const std::string& albumName, bool jpg)
{
    std::string path = callaction_retstr(5, albumName);
    if (path.empty()) return false;
    if (!path.ends_with('/')) path += '/';
    // Slashes are left out so that the name adds no folders: "a/b" becomes "ab" before the time.
    for (const char sign : albumName)
        if (sign != '/') path += sign;
    path += getSystemYMDHMS() + ending(jpg);
    if (!saveLastScreenShot(path, jpg)) return false;
    // Announced only once the file has been written.
    callaction_void(17, path);
    callaction_void(34);
    return true;
}
