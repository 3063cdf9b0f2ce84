/*
 * Plays sounds by the keys of a table whose rows give files, delay, duration and mutual exclusion.
 * Playing a key preloads its files, picks one of them, and starts it at once or by a timer. Each
 * key has one Sound that holds its last id and serves as the target of its timers, so these can be
 * cancelled or paused together. The playing itself is left to QzUtils.
 */
#include "framework/bridge/ZvAudioController.h"

#include "config/tables/Sounds.h"
#include "engine/core/Lookup.h"
#include "engine/core/Scheduler.h"
#include "engine/platform/Audio.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr char Start[] = "start";
constexpr char End[] = "end";

// Unlike QzUtils::split this keeps empty pieces: "a::b" gives three. Even an empty text gives one
// piece, so the result has at least one element, which getSoundFilePath needs for its remainders.
std::vector<std::string> parts(const std::string& text, char separator)
{
    std::vector<std::string> result;
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(separator, start), text.size());
        result.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return result;
}

} // namespace

// What became of a key that was played or preloaded. Its timers belong to it.
struct ZvAudioController::Sound {
    int id = -1;
    int lastFile = -1; // its place in the row, for the orders that go by it

    // The timers hold references to this object, so they must not outlive it.
    ~Sound() { Scheduler::get().unscheduleAll(this); }
};

ZvAudioController::ZvAudioController() = default;
ZvAudioController::~ZvAudioController() = default;

int ZvAudioController::play(const std::string& key) { return play(key, SoundTemplate::get(key).Volume); }

int ZvAudioController::play(const std::string& key, float volume, std::function<void()> started)
{
    const SoundTemplate* row = SoundTemplate::find(key);
    if (!row) return -1;
    const std::vector<std::string> excluded = parts(row->Mutex, ',');
    // The new sound gives way: while an excluded key is sounding it is refused, and the other one
    // plays on.
    if (std::ranges::any_of(excluded, [this](const std::string& other) { return isSounding(other); })) return -1;

    preloadOne(key);
    Sound& sound = soundFor(key);
    Scheduler& scheduler = Scheduler::get();
    // An end timer left from an earlier play of this key would otherwise cut the new sound short.
    scheduler.unscheduleAll(&sound);

    // The file is picked now, even if the start is delayed. The end timer is set only when the
    // sound starts, so a delay of 2 and a duration of 5 end it 7 after the call.
    const auto start = [&sound, file = getSoundFilePath(sound, *row), loop = row->IsLoop, volume,
                        duration = row->Duration, started = std::move(started)](float = 0) {
        sound.id = QzUtils::playEffect(file, loop, volume);
        if (duration > 0)
            Scheduler::get().scheduleOnce(
                &sound, End, [&sound](float) { QzUtils::stopEffect(sound.id); }, duration);
        if (started) started();
    };
    if (row->Delay > 0)
        scheduler.scheduleOnce(&sound, Start, start, row->Delay);
    else
        start();
    // A delayed sound has no id of its own yet; started is called once the id is set.
    return sound.id;
}

void ZvAudioController::stop(const std::string& key)
{
    const auto* sound = lookUp(sounds_, key);
    if (!sound) return;
    Scheduler::get().unscheduleAll(sound->get());
    QzUtils::stopEffect((*sound)->id);
}

void ZvAudioController::pause(const std::string& key)
{
    const auto* sound = lookUp(sounds_, key);
    if (!sound) return;
    // The timers are paused too, so that a delay or a duration does not run out meanwhile.
    Scheduler::get().pause(sound->get());
    QzUtils::pauseEffect((*sound)->id);
}

void ZvAudioController::preloadOne(const std::string& key)
{
    soundFor(key);
    const SoundTemplate* row = SoundTemplate::find(key);
    if (!row) return;
    for (const std::string& file : parts(row->Name, ':')) {
        if (QzUtils::getEffectIndexByKey(file) < 0)
            QzUtils::addEffect(file);
        else
            Audio::preload(file); // long pieces are forgotten when they end
    }
}

void ZvAudioController::reset()
{
    QzUtils::stopAllEffect();
    QzUtils::clearAllEffect();
    sounds_.clear();
}

std::string ZvAudioController::setVolumeFadeTo(const std::string& key, float duration, float volume,
                                               std::function<void()> done)
{
    const auto* sound = lookUp(sounds_, key);
    // The fade is not a timer of the Sound, so stop and pause do not end it; breakEffectVolumeFade
    // does, with the returned key.
    return QzUtils::setEffectVolumeFadeTo(sound ? (*sound)->id : -1, duration, volume, 0, false, std::move(done));
}

ZvAudioController::Sound& ZvAudioController::soundFor(const std::string& key)
{
    // The map holds pointers, so a Sound keeps its address when keys are added; timers and
    // references rely on that.
    std::unique_ptr<Sound>& sound = sounds_[key];
    if (!sound) sound = std::make_unique<Sound>();
    return *sound;
}

bool ZvAudioController::isSounding(const std::string& key) const
{
    const auto* sound = lookUp(sounds_, key);
    // A sound with a duration counts until its end timer has run, even if its file is over sooner.
    // A start that is still waiting does not count by itself.
    return sound && (Scheduler::get().isScheduled(sound->get(), End) || QzUtils::isEffectPlayingOrPaused((*sound)->id));
}

std::string ZvAudioController::getSoundFilePath(Sound& sound, const SoundTemplate& row) const
{
    const std::vector<std::string> files = parts(row.Name, ':');
    const int count = static_cast<int>(files.size());
    const int last = sound.lastFile;
    // In "Order" the initial -1 leads to 0, then 1 and so on, and back to 0. Without repetition, 3
    // files and a last one of 1 give 2 plus 0 or 1, so the remainder is 2 or 0 but not 1.
    if (row.PlayMode == "Order")
        sound.lastFile = (last + 1) % count;
    else if (row.PlayMode == "NoRepetitionRandom" && last >= 0 && count > 1)
        sound.lastFile = (last + 1 + QzUtils::randomInt(count - 1)) % count;
    else
        sound.lastFile = QzUtils::randomInt(count);
    return files[sound.lastFile];
}
