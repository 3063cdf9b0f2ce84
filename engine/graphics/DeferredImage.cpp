#include "engine/graphics/DeferredImage.h"

#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "engine/core/TaskPool.h"

#include <SDL_endian.h>

#include <cstring>

namespace engine {
namespace {

using namespace std::literals;

constexpr unsigned Decoders = 4;
constexpr uint32_t LongestSide = 4096;
// Width and height follow the beginning.
constexpr std::string_view PngBeginning = "\x89PNG\r\n\x1a\n\0\0\0\rIHDR"sv, PngEnd = "\0\0\0\0IEND\xae\x42\x60\x82"sv;

bool decodesAhead = true;

} // namespace

void DeferredImage::setDecodingAhead(bool on) { decodesAhead = on; }

bool DeferredImage::init(const std::string& file, bool premultiplied, Treatment treatment)
{
    file_ = file;
    encoded_ = Files::get().read(file);
    treatment_ = std::move(treatment);
    comesPremultiplied_ = premultiplied;
    if (!decodesAhead && readSize()) return true;
    if (Background::isMainThread() && readSize()) {
        TaskPool::enqueue(nextDecoder(), [image = Ref<DeferredImage>(this)]() mutable {
            const bool isStillWanted = image->referenceCount() > 1;
            if (isStillWanted) image->finish();
            image = nullptr; // the job itself lives until the next frame
        });
        return true;
    }
    finish();
    comingWidth_ = width();
    comingHeight_ = height();
    return pixels();
}

std::string DeferredImage::nextDecoder()
{
    static unsigned asked = 0;
    return "pictures " + std::to_string(asked++ % Decoders);
}

bool DeferredImage::readSize()
{
    const std::string_view bytes(reinterpret_cast<const char*>(encoded_.data()), encoded_.size());
    uint32_t sides[2];
    if (!bytes.starts_with(PngBeginning) || !bytes.ends_with(PngEnd)) return false;
    std::memcpy(sides, bytes.data() + PngBeginning.size(), sizeof sides);
    const uint32_t width = SDL_SwapBE32(sides[0]), height = SDL_SwapBE32(sides[1]);
    if (std::min(width, height) == 0 || std::max(width, height) > LongestSide) return false;
    comingWidth_ = static_cast<int>(width);
    comingHeight_ = static_cast<int>(height);
    return true;
}

void DeferredImage::decode()
{
    const Bytes encoded = std::exchange(encoded_, {});
    if (!Image::init(encoded, comesPremultiplied_)) {
        Log::print(Log::Warning, "Image", "%s picture: %s", encoded.empty() ? "no" : "broken", file_.c_str());
        Image::init(comingWidth_, comingHeight_);
    } else if (treatment_) {
        treatment_(*this);
    }
}

void DeferredImage::finish() { std::call_once(finished_, &DeferredImage::decode, this); }

} // namespace engine
