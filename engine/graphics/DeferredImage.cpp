/*
 * Reads a picture file at once and decodes it at once, on a worker or when finish is called. All
 * ways lead through finish, whose once_flag lets one thread decode while others wait for it.
 */
#include "engine/graphics/DeferredImage.h"

#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "engine/core/TaskPool.h"
#include "engine/graphics/PictureHeader.h"

namespace engine {
namespace {

constexpr unsigned Decoders = 4;

bool decodesAhead = true;

} // namespace

void DeferredImage::setDecodingAhead(bool on) { decodesAhead = on; }

bool DeferredImage::init(const std::string& file, bool premultiplied, Treatment treatment)
{
    file_ = file;
    encoded_ = Files::get().read(file);
    treatment_ = std::move(treatment);
    comesPremultiplied_ = premultiplied;
    // Queues nothing; the encoded bytes stay in memory until finish.
    if (!decodesAhead && readSize()) return true;
    if (Background::isMainThread() && readSize()) {
        TaskPool::enqueue(nextDecoder(), [image = Ref<DeferredImage>(this)]() mutable {
            // The job holds a reference itself, so a count of 1 means that nobody else wants the
            // picture and decoding is skipped.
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
    // Goes round "pictures 0" to "pictures 3"; the counter has no lock.
    return "pictures " + std::to_string(asked++ % Decoders);
}

bool DeferredImage::readSize()
{
    const std::optional<PictureHeader> header = PictureHeader::read(encoded_);
    if (!header || header->kind != PictureHeader::Kind::Png) return false;
    comingWidth_ = header->width;
    comingHeight_ = header->height;
    return true;
}

void DeferredImage::decode()
{
    // Moves the encoded bytes out, so that they are freed when decoding ends.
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
