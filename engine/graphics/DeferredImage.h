#pragma once

#include "engine/graphics/Image.h"

#include <functional>
#include <mutex>

namespace engine {

// A picture for a texture that is decoded on a worker while the main thread goes on building its screen. Only its size
// is known at once; the texture waits for the pixels when it is first drawn. Until finish() it is an empty Image.
class DeferredImage : public Image {
public:
    // Changes the pixels, on whichever thread has decoded them.
    using Treatment = std::function<void(Image&)>;

    // False when the file is missing or broken. Only a whole PNG file that the main thread asks for is deferred; all
    // others are decoded at once.
    bool init(const std::string& file, bool premultiplied = true, Treatment treatment = {});
    // The queue of the task pool that decodes the next picture. Main thread only.
    static std::string nextDecoder();
    // Off where little is drawn: then each waits, as it stands in its file, until it is seen.
    static void setDecodingAhead(bool on);

    int comingWidth() const { return comingWidth_; }
    int comingHeight() const { return comingHeight_; }
    bool comesPremultiplied() const { return comesPremultiplied_; }
    // Returns when the pixels are there, and decodes them itself if no worker has begun. They are transparent when the
    // file turns out to be broken.
    void finish();

private:
    bool readSize();
    void decode();

    std::string file_;
    Bytes encoded_;
    Treatment treatment_;
    int comingWidth_ = 0, comingHeight_ = 0;
    bool comesPremultiplied_ = true;
    std::once_flag finished_;
};

} // namespace engine
