/*
 * Loads a skeleton with its atlas and plays, poses and draws it. The atlas maps region names to
 * textures, the data holds the model that figures share, and a node keeps its own bone and slot
 * states. An update moves the plays on, writes their keys into those states, and only then calls
 * handlers and starts queued plays. Bones are posed relative to their parents and afterwards
 * placed in the node's space, which drawing and the bone queries read. Animations, skins and
 * events are pointed to inside the model, so the node's hold on its data must outlast them.
 */
#include "engine/animation/Skeleton.h"

#include "engine/core/Lookup.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "engine/platform/Mix.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <mutex>
#include <numbers>

namespace engine {

// --- atlas and data ---

namespace {

// Shared by all atlases. As workers may read atlases while pages are registered, the map is used
// only under the mutex.
struct PageRegistry {
    std::mutex mutex;
    ObjectMap<std::string, Texture> pages;

    static PageRegistry& get()
    {
        // Never deleted, so it can still be used by objects that are destroyed while the program
        // ends.
        static auto* registry = new PageRegistry;
        return *registry;
    }
};

} // namespace

void SkeletonAtlas::registerPage(const std::string& name, Texture* texture)
{
    PageRegistry& registry = PageRegistry::get();
    const std::lock_guard lock(registry.mutex);
    registry.pages.emplace(name, texture);
}

void SkeletonAtlas::unregisterPage(const std::string& name)
{
    PageRegistry& registry = PageRegistry::get();
    const std::lock_guard lock(registry.mutex);
    registry.pages.erase(name);
}

Ref<Texture> SkeletonAtlas::registeredPage(const std::string& name)
{
    PageRegistry& registry = PageRegistry::get();
    const std::lock_guard lock(registry.mutex);
    // The result is a Ref made before the lock is released, so the texture stays alive even if
    // another thread unregisters the page right afterwards.
    return valueOr(registry.pages, name);
}

bool SkeletonAtlas::init(const std::string& file)
{
    const std::vector<skeleton::Page> pages = skeleton::readAtlas(Files::get().readText(file));
    for (const skeleton::Page& page : pages) {
        Ref<Texture> texture = registeredPage(page.picture);
        // A registered page takes precedence, and its file isn't loaded then. A texture that is
        // missing still gets its regions; drawing skips them.
        if (!texture) texture = TextureCache::get().load(Files::relativeTo(file, page.picture));
        for (const skeleton::Region& region : page.regions)
            regions_[region.name] = {texture, region.rect, region.original.height < 0};
    }
    return !pages.empty();
}

const SkeletonAtlas::Region* SkeletonAtlas::find(const std::string& name) const { return lookUp(regions_, name); }

bool SkeletonData::init(const std::string& jsonFile, SkeletonAtlas* atlas)
{
    atlas_ = atlas;
    model_ = skeleton::read(Files::get().readText(jsonFile), error_);
    return atlas && !model_.bones.empty();
}

namespace {

// Gives the first of several entries with the same name, or -1. The search is linear, so it suits
// calls by name rather than work done for each bone in a frame.
template <class T>
int indexOf(const std::vector<T>& list, const std::string& name)
{
    const auto found = std::ranges::find(list, name, &T::name);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

} // namespace

const skeleton::Animation* SkeletonData::animation(const std::string& name) const
{
    const int index = indexOf(model_.animations, name);
    return index < 0 ? nullptr : &model_.animations[index];
}

int SkeletonData::bone(const std::string& name) const { return indexOf(model_.bones, name); }
int SkeletonData::slot(const std::string& name) const { return indexOf(model_.slots, name); }

// --- the node ---

namespace {

Vec2 product(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }

// The two keys around a moment and how far it lies on the way between them.
struct Moment {
    const skeleton::Key &from, &to;
    float way;
};

// The keys must be sorted by time and not empty, which callers check. Before the first key and
// after the last, that key holds. A key exactly at the time counts as the one before, so the next
// lies strictly later and the division is never by zero. Between keys at 0 and 1, time 0.25 gives
// a way of 0.25, or about 0.146 when smooth.
Moment momentOf(const std::vector<skeleton::Key>& keys, float time)
{
    const auto next = std::ranges::upper_bound(keys, time, {}, &skeleton::Key::time);
    if (next == keys.begin()) return {*next, *next, 0};
    const skeleton::Key& from = *std::prev(next);
    if (next == keys.end() || from.ease == skeleton::Ease::Hold) return {from, from, 0};
    const float way = (time - from.time) / (next->time - from.time);
    const bool smooth = from.ease == skeleton::Ease::Smooth;
    return {from, *next, smooth ? (1 - std::cos(way * std::numbers::pi_v<float>)) / 2 : way};
}

// Scales first, then turns by degrees, then moves. Another order would stretch along the wrong
// axes or turn the position as well.
Transform placed(Vec2 position, float rotation, Vec2 scale)
{
    const float angle = rotation * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
    return {c * scale.x, s * scale.x, -s * scale.y, c * scale.y, position.x, position.y};
}

} // namespace

SkeletonNode::SkeletonNode() = default;
SkeletonNode::~SkeletonNode() = default;

bool SkeletonNode::init(SkeletonData* data)
{
    if (!data || data->model().bones.empty()) return false;
    data_ = data;
    setToSetupPose();
    return true;
}

void SkeletonNode::setToSetupPose()
{
    // The tracks stay untouched, so a running animation writes its keys over this pose in the next
    // update. Pictures set by setSlotTexture are dropped with the old slot states.
    bones_ = setupBones();
    slots_.clear();
    for (const skeleton::Slot& slot : data_->model().slots)
        slots_.push_back({.attachment = slot.attachment, .alpha = slot.alpha, .color = slot.color});
}

std::vector<SkeletonNode::BoneState> SkeletonNode::setupBones() const
{
    std::vector<BoneState> bones;
    for (const skeleton::Bone& bone : data_->model().bones)
        bones.push_back({bone.position, bone.rotation, bone.scale, {}});
    placeBones(bones);
    return bones;
}

// A parent must come before its children in the model, because its finished transform is used
// here. A negative parent marks a root, which is placed directly in the node's space.
void SkeletonNode::placeBones(std::vector<BoneState>& bones) const
{
    for (std::size_t i = 0; i < bones.size(); ++i) {
        BoneState& bone = bones[i];
        bone.toNode = placed(bone.position, bone.rotation, bone.scale);
        if (const int parent = data_->model().bones[i].parent; parent >= 0)
            bone.toNode = bone.toNode.then(bones[parent].toNode);
    }
}

// --- playing ---

Ref<SkeletonPlay> SkeletonNode::makePlay(const std::string& animation, bool loop) const
{
    const skeleton::Animation* found = data_->animation(animation);
    if (!found) return nullptr;
    auto play = Ref<SkeletonPlay>::adopt(new SkeletonPlay);
    play->animation = found;
    play->loop = loop;
    return play;
}

SkeletonPlay* SkeletonNode::play(const std::string& animation, bool loop, int track)
{
    const Ref<SkeletonPlay> play = makePlay(animation, loop);
    if (!play || track < 0) return nullptr;
    start(track, play);
    return play;
}

// Goes to the end of the waiting chain, so several calls play in the order they were made. With a
// duration of 2, a delay of 0.5 starts the new play at age 0.5, while -0.5 starts it at 1.5. For a
// loop the duration is that of one round. With an unknown name nothing is queued and null comes
// back.
SkeletonPlay* SkeletonNode::queue(const std::string& animation, bool loop, int track, float delay)
{
    SkeletonPlay* last = playing(track);
    if (!last) return play(animation, loop, track);
    while (last->next) last = last->next;
    last->next = makePlay(animation, loop);
    last->nextAt = delay > 0 ? delay : last->animation->duration + delay;
    return last->next;
}

SkeletonPlay* SkeletonNode::playing(int track) const
{
    return track >= 0 && track < static_cast<int>(tracks_.size()) ? tracks_[track].get() : nullptr;
}

// Puts the play on the track before any handler runs, so handlers already see it there. The Ref to
// the former play keeps its animation readable until the mix is looked up.
void SkeletonNode::start(int track, Ref<SkeletonPlay> play)
{
    if (track >= static_cast<int>(tracks_.size())) tracks_.resize(track + 1);
    const Ref<SkeletonPlay> former = std::exchange(tracks_[track], play);
    if (former) {
        const auto mix = mixes_.find({former->animation->name, play->animation->name});
        // Only a positive duration begins a fade, because applyTracks divides by it.
        if (mix != mixes_.end() && mix->second > 0) {
            play->mixDuration = mix->second;
            play->fadingOut = former;
            // The former play gives up its own fade, so at most two plays are blended on a track
            // and no chain of old ones is kept alive. What waited behind it is dropped too.
            former->fadingOut = former->next = nullptr;
        }
        onPlayEnded(track);
    }
    applyTracks(); // so that the next drawing doesn't show the pose from before
    // onPlayEnded may have started something else or stopped the track; then this play is no
    // longer announced.
    if (playing(track) == play) onPlayStarted(track);
}

void SkeletonNode::stopTrack(int track)
{
    if (!playing(track)) return;
    // The track is emptied first, so onPlayEnded finds it free and may start a new play there. The
    // list itself doesn't shrink, which keeps loops by index valid.
    tracks_[track] = nullptr;
    onPlayEnded(track);
}

void SkeletonNode::stopTracks()
{
    for (int track = 0; track < static_cast<int>(tracks_.size()); ++track) stopTrack(track);
}

void SkeletonNode::setMix(const std::string& from, const std::string& to, float seconds)
{
    mixes_[{from, to}] = seconds;
}

void SkeletonNode::onEnter()
{
    Node::onEnter();
    scheduleUpdate();
}

void SkeletonNode::update(float elapsed)
{
    // A handler may remove the node from its parent; this keeps it alive until the update is over.
    const Ref<Node> held(this);
    // Notices are collected while the tracks move and told after the pose is applied, so handlers
    // see the new pose and can change tracks without disturbing that loop.
    std::vector<Notice> notices;
    for (int track = 0; track < static_cast<int>(tracks_.size()); ++track)
        if (tracks_[track]) advance(track, elapsed * timeScale_, notices);
    applyTracks();
    for (const Notice& notice : notices) {
        if (playing(notice.track) != notice.play) continue; // an earlier handler has stopped or replaced it
        if (notice.event)
            onPlayEvent(notice.track, *notice.event);
        else
            onPlayCompleted(notice.track, notice.loops);
    }
    // Comes after the notices, so a handler that stops or replaces a play also cancels what waits
    // behind it. The size is read anew in each round, since handlers may add tracks.
    for (int track = 0; track < static_cast<int>(tracks_.size()); ++track) {
        const SkeletonPlay* play = tracks_[track];
        if (!play || !play->next || play->age < play->nextAt) continue;
        const Ref<SkeletonPlay> next = play->next;
        // Carries the overshoot along, so queued animations don't drift: if the next is due at 2
        // and the age is 2.05, it begins at 0.05. Its told time is still -1, so events from 0 on
        // are reported in the next update.
        next->age = next->time = play->age - play->nextAt;
        start(track, next);
    }
}

// Moves one play on and collects its events and completions. Age and time grow together, but time
// stops at the duration without a loop, while age runs on because the queue and the fade are
// measured by it.
void SkeletonNode::advance(int track, float elapsed, std::vector<Notice>& notices)
{
    const Ref<SkeletonPlay> play = tracks_[track];
    const double duration = play->animation->duration;
    play->age += elapsed * play->timeScale;
    play->time += elapsed * play->timeScale;
    if (!play->loop) play->time = std::min(play->time, duration);
    if (play->fadingOut) {
        // This may pass the duration; apply clamps it, so a play without loop holds its last pose
        // while it fades.
        play->fadingOut->time += elapsed;
        if (play->age >= play->mixDuration) play->fadingOut = nullptr;
    }

    // The start is excluded and the end included, so an event on the border of two steps is told
    // once. Starting from -1 includes events at time 0.
    const auto tell = [&](double after, double upTo) {
        for (const skeleton::Event& event : play->animation->events)
            if (event.time > after && event.time <= upTo) notices.push_back({track, play, &event, 0});
    };
    const double told = std::exchange(play->told, play->time);
    const auto roundOf = [&](double time) { return play->loop && duration > 0 ? std::floor(time / duration) : 0; };
    // Without the lower limit, the initial -1 would count as round -1 and the first step would
    // report a completed round.
    const double formerRound = roundOf(std::max(told, 0.)), round = roundOf(play->time);
    const double inRound = play->time - round * duration;
    // A loop has passed its end. With a duration of 2, a step from 1.5 to 2.5 tells the events
    // after 1.5 up to 2, then completion 1, then the events from 0 to 0.5. A step across several
    // rounds gives one completion, with the latest count.
    if (round > formerRound) {
        tell(told - formerRound * duration, duration);
        notices.push_back({track, play, nullptr, static_cast<int>(round)});
        tell(-1, inRound);
    } else if (play->time > told) {
        tell(told - formerRound * duration, inRound);
    }
    const bool complete = !play->loop && play->isComplete();
    // The flag limits this to one notice while the play rests at its end. If its time is set back,
    // the flag clears and it can complete again.
    if (complete && !play->completed) notices.push_back({track, play, nullptr, 1});
    play->completed = complete;
}

void SkeletonNode::onPlayCompleted(int track, int loops)
{
    // A copy, because the handler may set another handler, which would destroy the function while
    // it runs.
    const auto handler = complete_;
    if (handler) handler(track, loops);
}

// Goes from low to high tracks, so higher ones write over lower ones. A play that fades out is
// applied in full and the new one over it: at age 0.1 of a 0.4 second mix, with weight 0.25. Bones
// are placed once at the end, when all their parts are known.
void SkeletonNode::applyTracks()
{
    for (const Ref<SkeletonPlay>& play : tracks_) {
        if (!play) continue;
        if (play->fadingOut) apply(*play->fadingOut, 1);
        apply(*play, play->fadingOut ? static_cast<float>(play->age) / play->mixDuration : 1);
    }
    placeBones(bones_);
}

// Writes one play's keys into the bone and slot states, mixed with what is there by the weight.
// Parts without keys keep their value, whether from a lower track, an earlier animation or a
// setter.
void SkeletonNode::apply(const SkeletonPlay& play, float weight)
{
    const skeleton::Skeleton& model = data_->model();
    const skeleton::Animation& animation = *play.animation;
    const double duration = animation.duration;
    const bool goesRound = play.loop && duration > 0;
    // Rounding down also serves time that runs backwards: -0.5 in a loop of 2 seconds becomes 1.5.
    const auto time = static_cast<float>(goesRound ? play.time - std::floor(play.time / duration) * duration
                                                   : std::clamp(play.time, 0., duration));

    for (const skeleton::BoneTrack& track : animation.bones) {
        const skeleton::Bone& rest = model.bones[track.bone];
        BoneState& bone = bones_[track.bone];
        const auto value = [time](const std::vector<skeleton::Key>& keys) {
            const Moment moment = momentOf(keys, time);
            return mix(moment.from.value, moment.to.value, moment.way);
        };
        // Keys of bones are relative to the rest pose: moves and turns are added to it, scales
        // multiplied with it. With a rest angle of 30, a key of 10 and weight 1 the bone stands at
        // 40. Slot keys below are absolute.
        if (!track.move.empty()) bone.position = mix(bone.position, rest.position + value(track.move), weight);
        if (!track.rotate.empty()) bone.rotation = mix(bone.rotation, rest.rotation + value(track.rotate).x, weight);
        if (!track.scale.empty()) bone.scale = mix(bone.scale, product(rest.scale, value(track.scale)), weight);
    }
    for (const skeleton::SlotTrack& track : animation.slots) {
        SlotState& slot = slots_[track.slot];
        if (!track.alpha.empty()) {
            const Moment moment = momentOf(track.alpha, time);
            slot.alpha = mix(slot.alpha, mix(moment.from.value.x, moment.to.value.x, moment.way), weight);
        }
        if (!track.color.empty()) {
            const Moment moment = momentOf(track.color, time);
            slot.color = mix(slot.color, mix(moment.from.color, moment.to.color, moment.way), weight);
        }
        if (track.attachment.empty()) continue;
        // Names can't be mixed, so the attachment changes at once, whatever the weight. The
        // reference points into the model's keys and stays valid after the Moment is gone.
        const std::string& name = momentOf(track.attachment, time).from.name;
        // While the name stays the same, a texture from setSlotTexture is kept; a change of name
        // drops it.
        if (name == slot.attachment) continue;
        slot.attachment = name;
        slot.ownTexture = nullptr;
    }
}

// --- bones and slots ---

std::optional<SkeletonNode::BonePlace> SkeletonNode::placeOf(const std::vector<BoneState>& bones,
                                                             const std::string& name) const
{
    const int index = data_->bone(name);
    if (index < 0) return {};
    const Transform& t = bones[index].toNode;
    // Read back from the matrix: the angle is that of the turned x axis, the scales are the
    // lengths of both axes and so never negative. A bone with scale -1, 1 and no turn comes back
    // as 180 degrees and scale 1, 1.
    return BonePlace{{t.tx, t.ty},
                     std::atan2(t.b, t.a) * 180 / std::numbers::pi_v<float>,
                     {std::hypot(t.a, t.b), std::hypot(t.c, t.d)}};
}

std::optional<SkeletonNode::BonePlace> SkeletonNode::bone(const std::string& name) const
{
    return placeOf(bones_, name);
}

std::optional<SkeletonNode::BonePlace> SkeletonNode::setupBone(const std::string& name) const
{
    // Places all bones of the set-up pose anew on each call; the current pose isn't touched.
    return placeOf(setupBones(), name);
}

bool SkeletonNode::setSkin(const std::string& name)
{
    const auto& skins = data_->model().skins;
    const auto found = std::ranges::find(skins, name, &skeleton::Skin::name);
    if (found == skins.end()) return false;
    // Slots keep attachment names, not pointers, so the new skin shows at the next drawing without
    // a change to them.
    skin_ = &*found;
    return true;
}

const skeleton::Attachment* SkeletonNode::findAttachment(int slot, const std::string& name) const
{
    const auto& skins = data_->model().skins;
    // The chosen skin comes first, then the first skin of the model as a fallback. A skin
    // therefore needs to hold only what differs.
    for (const skeleton::Skin* skin : {skin_, skins.empty() ? nullptr : &skins.front()}) {
        if (!skin) continue;
        const auto found = skin->attachments.find({slot, name});
        if (found != skin->attachments.end()) return &found->second;
    }
    return nullptr;
}

float SkeletonNode::slotAlpha(const std::string& slot) const
{
    const int index = data_->slot(slot);
    return index < 0 ? 1 : slots_[index].alpha;
}

void SkeletonNode::setSlotAlpha(const std::string& slot, float alpha)
{
    // The value is stored as given and limited only when drawn. It lasts until an animation with
    // alpha keys for this slot is applied.
    if (const int index = data_->slot(slot); index >= 0) slots_[index].alpha = alpha;
}

const skeleton::Attachment* SkeletonNode::attachment(const std::string& slot, const std::string& name) const
{
    const int index = data_->slot(slot);
    if (index < 0) return nullptr;
    for (const std::string* wanted : {&name, &slots_[index].attachment, &data_->model().slots[index].attachment})
        if (const skeleton::Attachment* found = findAttachment(index, *wanted)) return found;
    return nullptr;
}

bool SkeletonNode::setSlotTexture(const std::string& slot, Texture* texture, bool flipped)
{
    const int index = data_->slot(slot);
    // A slot without any attachment is refused, because the attachment gives the picture its place
    // and size.
    if (index < 0 || !texture || !attachment(slot)) return false;
    SlotState& state = slots_[index];
    // The picture takes the place that the slot has at rest.
    const std::string& atRest = data_->model().slots[index].attachment;
    // Also brings back a slot that clearSlot has emptied. Without an attachment at rest, the
    // present name stays.
    if (findAttachment(index, atRest)) state.attachment = atRest;
    state.ownTexture = texture;
    state.ownFlipped = flipped;
    return true;
}

void SkeletonNode::clearSlot(const std::string& slot)
{
    const int index = data_->slot(slot);
    if (index < 0) return;
    // An animation with attachment keys for this slot writes its name again when it is next
    // applied.
    slots_[index].attachment.clear();
    slots_[index].ownTexture = nullptr;
}

// --- drawing ---

// For each slot that shows something: corners in the node's space (as the renderer wants them), texture and the part of
// it, from the top.
template <class See>
void SkeletonNode::forPictures(See see) const
{
    // Slots are passed on in the model's order, so later ones are drawn over earlier ones. Before
    // init the list is empty, and the data isn't touched.
    for (std::size_t i = 0; i < slots_.size(); ++i) {
        const SlotState& slot = slots_[i];
        const skeleton::Attachment* attachment = findAttachment(static_cast<int>(i), slot.attachment);
        if (!attachment || slot.alpha <= 0) continue;
        SkeletonAtlas::Region region{slot.ownTexture, {}, slot.ownFlipped};
        // An own texture is shown whole, in the size and place of the attachment; otherwise the
        // attachment's region is looked up in the atlas.
        if (region.page) {
            region.rect = Rect({}, region.page->size());
        } else if (const SkeletonAtlas::Region* packed = data_->atlas()->find(attachment->region)) {
            region = *packed;
        }
        if (!region.page) continue;

        // The attachment is placed relative to its bone and follows it; its position is the middle
        // of the picture, hence the half sizes below.
        const Transform toNode = placed(attachment->position, attachment->rotation, attachment->scale)
                                     .then(bones_[data_->model().slots[i].bone].toNode);
        const float x = attachment->size.width / 2, y = attachment->size.height / 2;
        // Lower left, lower right, upper left, upper right; draw lists the parts of the texture in
        // the same order.
        see(i, std::array{toNode.apply({-x, -y}), toNode.apply({x, -y}), toNode.apply({-x, y}), toNode.apply({x, y})},
            region);
    }
}

Rect SkeletonNode::pictureBox() const
{
    // Starts with the first corner instead of an empty box, which would wrongly take in the
    // origin.
    std::optional<Rect> box;
    forPictures([&box](std::size_t, const std::array<Vec2, 4>& corners, const SkeletonAtlas::Region&) {
        for (const Vec2 corner : corners) box = box ? box->united({corner, {}}) : Rect(corner, {});
    });
    return box.value_or(Rect());
}

void SkeletonNode::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    const Color3 tint = displayedColor();
    forPictures([&](std::size_t index, const std::array<Vec2, 4>& corners, const SkeletonAtlas::Region& region) {
        const SlotState& slot = slots_[index];
        // Limited before the cast, since a float outside the range of uint8_t has no defined
        // result.
        const Color4 own(slot.color, static_cast<uint8_t>(std::clamp(slot.alpha, 0.f, 1.f) * 255));
        const Color4 color = premultiplied(tinted(own, tint, displayedOpacity()));
        const Size page = region.page->size();
        // Parts are fractions of the page, counted from its top. A region at y 64 with height 64
        // on a page 256 high runs from 0.25 to 0.5; top() is y plus height, the lower edge in the
        // picture.
        const float left = region.rect.x / page.width, right = region.rect.right() / page.width;
        float upper = region.rect.y / page.height, lower = region.rect.top() / page.height;
        // A flipped picture has its rows the other way up, so exchanging the edges shows it
        // upright.
        if (region.flipped) std::swap(upper, lower);
        const Vec2 parts[] = {{left, lower}, {right, lower}, {left, upper}, {right, upper}};
        Vertex quad[4];
        for (int i = 0; i < 4; ++i) quad[i] = {toWorld.apply(corners[i]), color, parts[i]};
        // An additive slot overrides the blend function that is set for the whole node.
        const bool additive = data_->model().slots[index].additive;
        renderer.quad(quad, region.page, additive ? BlendFunc{1, 1} : blend_, shader());
    });
}

} // namespace engine
