/*
 * Plays sounds by id and mixes them itself, in a function hooked into the library's music slot. A
 * Voice is the game's view of a sound and is timed by the engine's clock; a Track is the device's
 * view and is shared with its thread under the mixer's mutex. play registers a voice and loads its
 * file, a task decodes it unless it is cached, and begin then gives the voice a track. From there
 * changes go to the voice and through changeTrack to the track, while step clears away what has
 * ended on either side.
 */
#include "engine/platform/Audio.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/TaskPool.h"
#include "engine/data/Files.h"
#include "engine/platform/SoundFile.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>
#include <span>

// The library decodes files and runs the device. Mixing is done here, because a volume that changes by steps, a pause
// or a stop in the middle of a wave would click.
namespace engine::Audio {
namespace {

constexpr int Rate = 44100;
constexpr float RampStep = 1 / (0.01f * Rate); // from silence to full volume in 10 ms
constexpr double LongPiece = 20;               // seconds

struct Sound {
    std::unique_ptr<Mix_Chunk, void (*)(Mix_Chunk*)> chunk;

    std::span<const int16_t> samples() const // left and right in turn
    {
        // openDevice allows the device no other format, so decoded chunks are 16-bit stereo at
        // Rate.
        return {reinterpret_cast<const int16_t*>(chunk->abuf), chunk->alen / sizeof(int16_t)};
    }
    // 176400 bytes are 88200 samples, or 44100 pairs, which is one second.
    double seconds() const { return samples().size() / 2 / double(Rate); }
};
using SoundPtr = std::shared_ptr<const Sound>;

// --- what the device plays ---

struct Track {
    // The track's own reference keeps the samples alive after the voice and the cache have let go.
    SoundPtr sound;
    bool loop = false;
    float volume = 1; // where the ramp leads
    bool paused = false, stopped = false;
    float heard = 1; // where it is
    std::size_t next = 0;
    bool over = false;

    void mixInto(std::span<float> out);
};
using TrackPtr = std::shared_ptr<Track>;

// Adds to what other tracks have put into the buffer. The volume moves by at most one RampStep per
// left and right pair. A paused track fades out and then keeps its place in the samples, while one
// at volume 0 that isn't paused moves on in silence.
void Track::mixInto(std::span<float> out)
{
    const std::span<const int16_t> samples = sound->samples();
    const float wanted = paused || stopped ? 0 : volume;
    for (std::size_t i = 0; i + 1 < out.size(); i += 2) {
        heard += std::clamp(wanted - heard, -RampStep, RampStep);
        // The last step of a ramp is exactly the rest, so the volume does reach 0 and the
        // comparison holds.
        if (heard == 0 && (paused || stopped)) break;
        if (next + 1 >= samples.size()) {
            // A loop goes back to the start within the same buffer, without a gap. A sound shorter
            // than one pair has nothing to go back to.
            if (!loop || samples.size() < 2) break;
            next = 0;
        }
        out[i] += samples[next] * heard;
        out[i + 1] += samples[next + 1] * heard;
        next += 2;
    }
    // Once set, fill skips the track and step removes it. A stopped track gets here after its
    // fade, not at once.
    over = (stopped && heard == 0) || (!loop && next + 1 >= samples.size());
}

struct Mixer {
    std::mutex mutex; // guards the tracks; the device's thread takes it for each of its buffers
    std::vector<TrackPtr> tracks;
    std::vector<float> sum;

    void fill(std::span<int16_t> out)
    {
        // Floats leave room for loud sums: two samples of 20000 make 40000, which the clamp below
        // turns into 32767 instead of letting the conversion overflow.
        sum.assign(out.size(), 0);
        {
            const std::lock_guard lock(mutex);
            for (const TrackPtr& track : tracks)
                if (!track->over) track->mixInto(sum);
        }
        std::ranges::transform(sum, out.begin(),
                               [](float value) { return static_cast<int16_t>(std::clamp(value, -32768.f, 32767.f)); });
    }
};

// --- what the game knows ---

struct Voice {
    std::string path;
    bool loop = false, paused = false;
    // The first is what the game asked for, the second what remains after the master volume.
    float volume = 1, heard = 1;
    SoundPtr sound;    // null while it is starting
    TrackPtr track;    // null when nobody listens
    double played = 0; // seconds up to...
    int64_t since = 0; // ...this moment

    // Stands still while paused or starting. With 2 seconds played before and a start 1500 ms ago
    // it is 3.5. It follows the clock and not the track, so it works without a track, too.
    double position() const { return played + (paused || !sound ? 0 : (Clock::milliseconds() - since) / 1000.0); }
    bool ended() const { return sound && !loop && position() >= sound->seconds(); }
};

struct World {
    bool open = false;
    float master = 1;
    int lastId = 0;
    std::map<int, Voice> voices;
    std::map<std::string, SoundPtr> cache; // by full path
    // Who waits for a file that is being decoded, by full path.
    std::map<std::string, std::vector<std::function<void(SoundPtr)>>> loading;
    std::mutex decoding; // the device must not close meanwhile
    Mixer mixer;
};

World& world()
{
    // Not destroyed at exit, so the device's thread and running tasks can still use it then.
    static auto* w = new World;
    return *w;
}

Voice* find(int id)
{
    const auto found = world().voices.find(id);
    // A voice that has ended counts as gone even before step has removed it.
    return found == world().voices.end() || found->second.ended() ? nullptr : &found->second;
}

template <class Change>
void changeTrack(const Voice& voice, Change change)
{
    // Without a track there is nothing to tell: begin copies the voice's settings when it makes
    // one. Callers therefore change the voice as well.
    if (!voice.track) return;
    const std::lock_guard lock(world().mixer.mutex);
    change(*voice.track);
}

SoundPtr decode(const std::string& path)
{
    World& w = world();
    const Bytes bytes = Files::get().read(path);
    // closeDevice takes the same lock, so the device stays open from the check below to the end of
    // the decoding.
    const std::lock_guard lock(w.decoding);
    Mix_Chunk* chunk = nullptr;
    SDL_RWops* source =
        w.open && isSoundFile(bytes) ? SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())) : nullptr;
    if (source) {
        // The 0 leaves the source to be closed here. The chunk has its own memory, so the bytes
        // may go afterwards.
        chunk = Mix_LoadWAV_RW(source, 0);
        SDL_RWclose(source);
    }
    if (chunk) return std::make_shared<Sound>(Sound{{chunk, &Mix_FreeChunk}});
    Log::print(Log::Warning, "audio", "%s can't be played: %s", path.c_str(), Mix_GetError());
    return nullptr;
}

// At once for a cached file.
void load(const std::string& path, std::function<void(SoundPtr)> done)
{
    World& w = world();
    if (const auto cached = w.cache.find(path); cached != w.cache.end()) return done(cached->second);
    auto& waiting = w.loading[path];
    waiting.push_back(std::move(done));
    // The first to ask starts the decoding; later ones for the same path just join the list.
    if (waiting.size() > 1) return;
    // Carries the result from the decoding to the function that runs after it.
    const auto sound = std::make_shared<SoundPtr>();
    TaskPool::enqueue(
        "sound", [sound, path] { *sound = decode(path); },
        [sound, path, &w] {
            if (*sound) w.cache[path] = *sound;
            // Taken out of the map before anyone is told, because a callback may load the same
            // path again and would otherwise change the list during the walk. A failure isn't
            // cached, so such a call decodes anew.
            const auto waiting = w.loading.extract(path);
            for (const auto& told : waiting.mapped()) told(*sound);
        });
}

void begin(int id, const SoundPtr& sound)
{
    World& w = world();
    const auto found = w.voices.find(id);
    // Stopped while it was starting.
    if (found == w.voices.end()) return;
    if (!sound) {
        w.voices.erase(found);
        return;
    }
    Voice& voice = found->second;
    voice.sound = sound;
    voice.since = Clock::milliseconds();
    // The voice still runs and ends by the clock, but nothing is heard.
    if (Clock::isManual()) return;
    voice.track = std::make_shared<Track>(
        Track{.sound = sound, .loop = voice.loop, .volume = voice.heard, .paused = voice.paused, .heard = voice.heard});
    const std::lock_guard lock(w.mixer.mutex);
    w.mixer.tracks.push_back(voice.track);
}

// For all sounds but a few.
template <class Do>
void forOthers(std::span<const int> exceptions, Do doIt)
{
    // The ids are collected first because stop erases from the map that is walked here.
    std::vector<int> ids;
    for (const auto& [id, voice] : world().voices)
        if (std::ranges::find(exceptions, id) == exceptions.end()) ids.push_back(id);
    std::ranges::for_each(ids, doIt);
}

void hear(Voice& voice, float volume)
{
    voice.heard = volume;
    changeTrack(voice, [volume](Track& track) { track.volume = volume; });
}

} // namespace

int play(const std::string& file, bool loop, float volume, bool absolute)
{
    World& w = world();
    const std::string path = w.open ? Files::get().fullPath(file) : "";
    if (path.empty()) return -1;
    const int id = ++w.lastId;
    // The voice and its volume must be in place before load: for a cached file begin runs inside
    // that call, looks for the id and copies the volume.
    w.voices[id] = {.path = path, .loop = loop};
    setVolume(id, volume, absolute);
    load(path, [id](const SoundPtr& sound) { begin(id, sound); });
    return id;
}

// The voice goes at once, so the id is ended for the game, while the track lives on in the mixer
// until it has faded out.
void stop(int id)
{
    const Voice* voice = find(id);
    if (!voice) return;
    changeTrack(*voice, [](Track& track) { track.stopped = true; });
    if (voice->sound && voice->sound->seconds() > LongPiece) world().cache.erase(voice->path);
    world().voices.erase(id);
}

void pause(int id)
{
    Voice* voice = find(id);
    if (!voice || voice->paused) return;
    // Must come before the flag is set, since position no longer counts the running time of a
    // paused voice.
    voice->played = voice->position();
    voice->paused = true;
    changeTrack(*voice, [](Track& track) { track.paused = true; });
}

void resume(int id)
{
    Voice* voice = find(id);
    if (!voice || !voice->paused) return;
    // Counting starts anew here, so the time spent paused isn't part of the position.
    voice->since = Clock::milliseconds();
    voice->paused = false;
    changeTrack(*voice, [](Track& track) { track.paused = false; });
}

State state(int id)
{
    const Voice* voice = find(id);
    if (!voice) return Ended;
    // Checked first, so a sound paused while starting is Paused, not Starting.
    if (voice->paused) return Paused;
    return voice->sound ? Playing : Starting;
}

void setVolume(int id, float volume, bool absolute)
{
    Voice* voice = find(id);
    if (!voice) return;
    voice->volume = std::clamp(volume, 0.f, 1.f);
    // With a master volume of 0.5, a volume of 0.8 is heard at 0.4, or at 0.8 if absolute. That
    // choice isn't kept in the voice.
    hear(*voice, absolute ? voice->volume : voice->volume * world().master);
}

float volume(int id)
{
    const Voice* voice = find(id);
    return voice ? voice->volume : 0;
}

void pauseAll() { forOthers({}, pause); }
void resumeAll() { forOthers({}, resume); }
void stopAll() { forOthers({}, stop); }
void pauseAllExcept(int id) { forOthers({&id, 1}, pause); }
void resumeAllExcept(int id) { forOthers({&id, 1}, resume); }
void stopAllExcept(int id) { forOthers({&id, 1}, stop); }
void stopAllExcept(const std::vector<int>& ids) { forOthers(ids, stop); }

void setMasterVolume(float volume, int except)
{
    storeMasterVolume(volume);
    for (auto& [id, voice] : world().voices)
        if (id != except) hear(voice, voice.volume * world().master);
}

void storeMasterVolume(float volume) { world().master = std::clamp(volume, 0.f, 1.f); }
float masterVolume() { return world().master; }

void preload(const std::string& file, std::function<void(bool)> done)
{
    const std::string path = world().open ? Files::get().fullPath(file) : "";
    const auto answer = [done = std::move(done)](const SoundPtr& sound) {
        if (done) done(sound != nullptr);
    };
    if (path.empty())
        answer(nullptr);
    else
        load(path, answer);
}

// Sounds that are playing hold their own reference and go on; the next play decodes again.
void uncache(const std::string& file) { world().cache.erase(Files::get().fullPath(file)); }

void openDevice()
{
    World& w = world();
    if (w.open) return;
    w.open =
        SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudioDevice(Rate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
    if (!w.open) return Log::print(Log::Warning, "audio", "no sound: %s", Mix_GetError());
    // Called on the device's thread with a size in bytes: 4096 are 2048 samples, or 1024 pairs.
    Mix_HookMusic(
        [](void* mixer, Uint8* stream, int size) {
            static_cast<Mixer*>(mixer)->fill({reinterpret_cast<int16_t*>(stream), size / sizeof(int16_t)});
        },
        &w.mixer);
}

void closeDevice()
{
    World& w = world();
    if (!w.open) return;
    // Waits for a decoding in progress. One that gets the lock later finds the device closed and
    // gives null.
    const std::lock_guard lock(w.decoding);
    w.open = false;
    // Ends the calls to fill, which is why the tracks can be cleared below without the mixer's
    // mutex.
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    w.voices.clear();
    w.mixer.tracks.clear();
    w.cache.clear();
}

void step()
{
    World& w = world();
    std::erase_if(w.voices, [&w](const auto& entry) {
        const Voice& voice = entry.second;
        if (!voice.ended()) return false;
        // Music isn't worth its memory once it is over.
        if (voice.sound->seconds() > LongPiece) w.cache.erase(voice.path);
        return true;
    });
    // To free a sound, the library waits for the device's thread, and that may be waiting for the mixer.
    std::vector<TrackPtr> over;
    // Declared after the list above and so released before it: the last references to the sounds
    // go when the mutex is free again.
    const std::lock_guard lock(w.mixer.mutex);
    const auto rest = std::ranges::partition(w.mixer.tracks, [](const TrackPtr& track) { return !track->over; });
    over.assign(rest.begin(), rest.end());
    w.mixer.tracks.erase(rest.begin(), rest.end());
}

} // namespace engine::Audio
