/*
 * Checks playback with SDL's dummy driver, and the real signal with its disk driver, which writes
 * what would be heard to a file. Most of the sounds are constant WAV files written once for the
 * suite. A test sets the driver, opens the device and plays; frames() then waits for background
 * work, runs posted calls and moves the clock. Device, clock and master volume are shared by the
 * process, so the fixture puts them back after each test.
 */
#include "engine/platform/Audio.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/platform/SoundFile.h"

#include "Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>
#include <unistd.h>

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr int Rate = 44100;

// One channel of a constant value: every jump that comes out of the device was made on the way.
void writeSound(const std::string& path, double seconds, int16_t value = 10000)
{
    const std::vector<int16_t> samples(static_cast<std::size_t>(seconds * Rate), value);
    const uint32_t size = samples.size() * 2;
    std::ofstream file(path, std::ios::binary);
    // Writes a number in the machine's byte order. WAV wants the low byte first, so this needs a
    // little-endian machine.
    const auto put = [&file](auto number) { file.write(reinterpret_cast<const char*>(&number), sizeof number); };
    file << "RIFF";
    // The RIFF size leaves out its own 8 bytes and counts 4 for "WAVE", 24 for the format chunk
    // and 8 for the head of the data. Half a second is 22050 samples or 44100 bytes, which gives
    // 44136.
    put(size + 36);
    file << "WAVEfmt ";
    // A format chunk of 16 bytes: plain PCM, one channel, the rate and the bytes per second,
    // followed by 2 bytes per frame and 16 bits per sample.
    put(uint32_t{16}), put(uint16_t{1}), put(uint16_t{1}), put(uint32_t{Rate}), put(uint32_t{Rate * 2});
    put(uint16_t{2}), put(uint16_t{16});
    file << "data";
    put(size);
    file.write(reinterpret_cast<const char*>(samples.data()), size);
}

class Sounds : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        std::filesystem::create_directories(folder);
        writeSound(folder + "short.wav", 0.5);
        writeSound(folder + "long.wav", 21);
    }
    static void TearDownTestSuite() { std::filesystem::remove_all(folder); }
    ~Sounds() override
    {
        Audio::closeDevice();
        Clock::useMachine();
        Audio::setMasterVolume(1);
    }
    static void open(const char* driver)
    {
        // SDL reads the variable when audio starts, so it must be set before the device is opened.
        setenv("SDL_AUDIODRIVER", driver, 1);
        Audio::openDevice();
    }
    int play(const char* name, bool loop = false, float volume = 1, bool absolute = false)
    {
        return Audio::play(folder + name, loop, volume, absolute);
    }

    // The process id keeps test processes that run at the same time from removing each other's
    // files.
    static inline const std::string folder = testing::TempDir() + "sounds-" + std::to_string(getpid()) + "/";
};

} // namespace

TEST_F(Sounds, EndByTheClock)
{
    Clock::useManual();
    open("dummy");
    const int first = play("short.wav"), music = play("long.wav", true, 0.3f);
    EXPECT_EQ(Audio::state(first), Audio::Starting);
    frames(1);
    EXPECT_EQ(Audio::state(first), Audio::Playing);
    // Half a second is 30 frames, counted from the frame in which the sound began to play: still
    // playing after 29, ended after 30.
    frames(29);
    EXPECT_EQ(Audio::state(first), Audio::Playing);
    frames(1);
    EXPECT_EQ(Audio::state(first), Audio::Ended);

    const int second = play("short.wav");
    EXPECT_EQ(Audio::state(second), Audio::Playing) << "decoded already";
    EXPECT_NE(second, first);
    frames(15);
    Audio::pause(second);
    // Paused time doesn't count: 15 frames before it and 15 after it make up the half second,
    // whatever lies between.
    frames(1000);
    EXPECT_EQ(Audio::state(second), Audio::Paused);
    Audio::resume(second);
    frames(14);
    EXPECT_EQ(Audio::state(second), Audio::Playing);
    frames(1);
    EXPECT_EQ(Audio::state(second), Audio::Ended);
    // A minute is almost three times the 21 seconds of the file, so the music can still play only
    // because it loops.
    frames(3600);
    EXPECT_EQ(Audio::state(music), Audio::Playing);
    Audio::stop(music);
    EXPECT_EQ(Audio::state(music), Audio::Ended);
}

TEST_F(Sounds, AnswerMinusOneWithoutFileOrDevice)
{
    // The file exists here, but no device is open yet.
    EXPECT_EQ(play("short.wav"), -1);
    Clock::useManual();
    open("dummy");
    EXPECT_EQ(play("missing.mp3"), -1);
    for (const int id : {-1, 0, 12345}) {
        Audio::stop(id);
        Audio::pause(id);
        Audio::resume(id);
        Audio::setVolume(id, 1);
        EXPECT_EQ(Audio::state(id), Audio::Ended);
        EXPECT_EQ(Audio::volume(id), 0);
    }

    std::ofstream(folder + "broken.mp3") << "not a sound";
    Log::clearRecent();
    std::vector<bool> loaded;
    for (const char* name : {"broken.mp3", "missing.mp3", "short.wav"})
        Audio::preload(folder + name, [&](bool success) { loaded.push_back(success); });
    // The file is there, so play can't tell yet that it is no sound and gives an id. That shows in
    // decoding, and the id has ended after the next frame.
    const int broken = play("broken.mp3");
    frames(1);
    EXPECT_EQ(Audio::state(broken), Audio::Ended);
    EXPECT_THAT(loaded, ElementsAre(false, false, true));
    // One message in all, although the broken file is asked for twice and the missing one once
    // more.
    EXPECT_EQ(Log::recent().size(), 1u);
}

// The device's thread goes on meanwhile, and neither may wait for the other for ever. Long pieces take their time.
TEST_F(Sounds, AreFreedWhileTheDevicePlays)
{
    constexpr int Rounds = 12, Pieces = 20;
    open("dummy");
    // If the two threads wait for each other, the test can't fail by itself. The alarm then ends
    // the process after 300 seconds, and alarm(0) below calls it off.
    alarm(300); // decoding is slow under the sanitizers on a busy machine
    for (int round = 0; round < Rounds; ++round) {
        std::vector<int> ids;
        for (int i = 0; i < Pieces; ++i) {
            ids.push_back(play("long.wav"));
            frames(1);
            EXPECT_EQ(Audio::state(ids.back()), Audio::Playing);
            Audio::uncache(folder + "long.wav"); // the next one has samples of its own
        }
        for (const int id : ids) Audio::stop(id);
        // The pauses run from 50 to 72 milliseconds, so the step after them meets the device's
        // thread at different moments.
        std::this_thread::sleep_for(std::chrono::milliseconds(50 + 2 * round)); // once in each part of its beat
        Audio::step();
    }
    alarm(0);
}

// Feeds isSoundFile small hand-made files that are little more than headers. The verdict depends
// on the kind of file and on how long it would play, which can be far more than its size suggests.
TEST(SoundFiles, AreOfFewKindsAndNotHoursLong)
{
    // An Ogg page: the kind byte, 20 bytes left at zero, then the number of segments, the length
    // of each and their content.
    const auto page = [](int kind, const std::string& lengths, const std::string& content) {
        return "OggS" + std::string(1, '\0') + static_cast<char>(kind) + std::string(20, '\0') +
               static_cast<char>(lengths.size()) + lengths + content;
    };
    const auto silence = [&](int pages) {
        // The first packet has 14 bytes here, 14 zeros and 2 more below, which is the 30 (0x1e)
        // given as its length. Each later page holds 255 packets of a single byte, so 10 pages
        // already carry 2550 packets, and play long for their size.
        const std::string rate = "\x44\xac", header = "\1vorbis" + std::string(4, '\0') + '\2' + rate;
        std::string file = page(2, "\x1e", header + std::string(14, '\0') + "\xb8\1");
        for (int i = 0; i < pages; ++i) file += page(0, std::string(255, '\1'), std::string(255, '\0'));
        return file;
    };
    // The notes go between "WAVE" and the format chunk, so the rate is found only by walking over
    // chunks. One case has notes of odd length with a padding byte, another has notes that
    // themselves read "fmt ".
    const auto wave = [](const std::string& rate, const std::string& notes = "") {
        return "RIFF" + std::string(4, '\0') + "WAVE" + notes + "fmt " + std::string(8, '\0') + rate +
               std::string(30, '\0');
    };
    // Each stands for 72 milliseconds.
    const auto mp3 = [](int frames, std::string file = "") {
        while (frames-- > 0) file += "\xff\xe3\x18\xc0" + std::string(68, '\0');
        // 8000 frames come to 576 seconds, just under ten minutes, and 60'000 to 4320 seconds or
        // 72 minutes.
        return file;
    };
    // An ID3 tag has a head of 10 bytes whose size counts 7 bits a byte: 1 * 128 + 1 = 129, the
    // number of bytes that follow. They are all 0xff, the byte that also begins an MP3 frame, so
    // the tag has to be skipped by its size.
    const std::string cover = "ID3\4" + std::string(4, '\0') + "\1\1" + std::string(129, '\xff');
    const struct {
        const char* what;
        std::string file;
        bool isSound;
    } cases[] = {
        {"ten minutes", mp3(8000), true},
        {"ten minutes with a cover", mp3(8000, cover), true},
        {"more than an hour", mp3(60'000), false},
        {"the same behind what is no cover", mp3(60'000, "ID3\xff\xff" + std::string(5, '\x7f')), false},
        {"a wave of half an hour and more", wave("\x40\x1f") + std::string(15'000'000, '\0'), false},
        {"a minute", silence(10), true},
        {"hours", silence(1000), false},
        {"another stream in it", silence(10) + silence(10), false},
        {"a wave", wave("\x44\xac"), true},
        {"a wave with notes", wave("\x44\xac", "bext\3" + std::string(3, '\0') + "Ann" + '\0'), true},
        {"a second for each byte", wave("\1"), false},
        {"the same behind notes", wave("\1", "bext\4" + std::string(3, '\0') + "fmt "), false},
        {"notes that take 33 bytes and sound for days", "MThd" + std::string(29, '\0'), false},
        {"nothing", "", false},
    };
    for (const auto& [what, file, isSound] : cases)
        EXPECT_EQ(isSoundFile(Bytes(file.begin(), file.end())), isSound) << what;
}

TEST_F(Sounds, AreReachedAllButSome)
{
    Clock::useManual();
    open("dummy");
    const int a = play("long.wav"), b = play("long.wav"), c = play("long.wav");
    frames(1);
    // In the lists below 1 is playing, 2 is paused and -1 is ended.
    const auto states = [&] { return std::vector<int>{Audio::state(a), Audio::state(b), Audio::state(c)}; };
    Audio::pauseAllExcept(b);
    EXPECT_THAT(states(), ElementsAre(2, 1, 2));
    Audio::pauseAll();
    Audio::resumeAllExcept(a);
    EXPECT_THAT(states(), ElementsAre(2, 1, 1));
    Audio::setMasterVolume(0, b);
    EXPECT_EQ(Audio::volume(a), 1) << "its own volume stays";
    // The list form spares both ids, and a stays paused. The next call spares only c and so ends a
    // paused sound too.
    Audio::stopAllExcept({a, c});
    EXPECT_THAT(states(), ElementsAre(2, -1, 1));
    Audio::stopAllExcept(c);
    EXPECT_THAT(states(), ElementsAre(-1, -1, 1));
}

TEST_F(Sounds, ChangeWithoutClicks)
{
    const std::string recording = folder + "recording.raw";
    setenv("SDL_DISKAUDIOFILE", recording.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    open("disk");
    const auto listen = [&recording](int buffers = 4) {
        // Waits until the recording has grown by 4 buffers of 4096 bytes, which is 4096 stereo
        // pairs. Each change needs that room to fade and then rest for more than 200 samples.
        const auto enough = std::filesystem::file_size(recording) + buffers * 4096;
        while (std::filesystem::file_size(recording) < enough) std::this_thread::yield();
    };
    // Frames of length 0 let the decoding finish without moving the clock.
    const int id = play("long.wav", true);
    while (Audio::state(id) == Audio::Starting) frames(1, 0);
    listen();
    Audio::setVolume(id, 0.2f);
    listen();
    Audio::setMasterVolume(0.5f);
    listen();
    Audio::setVolume(id, 0.8f, true);
    listen();
    Audio::pause(id);
    listen();
    Audio::resume(id);
    listen();
    Audio::stop(id);
    listen();
    // Closed before reading, so that the recording is complete.
    Audio::closeDevice();

    std::ifstream file(recording, std::ios::binary);
    std::vector<int16_t> left;
    for (int16_t pair[2]; file.read(reinterpret_cast<char*>(pair), sizeof pair);) left.push_back(pair[0]);
    std::vector<int> levels; // where the signal rests
    int rest = 0, jump = 0;
    bool started = false;
    for (std::size_t i = 1; i < left.size(); ++i) {
        const int step = std::abs(left[i] - left[i - 1]);
        // exchange returns the old value, so the step from silence to the first sample isn't
        // counted as a jump, but everything after it is.
        if (std::exchange(started, started || left[i] != 0)) jump = std::max(jump, step);
        rest = step ? 0 : rest + 1;
        // Compared with ==, so a level is noted once however long the signal rests there.
        if (rest == 200 && started) levels.push_back(left[i]);
    }
    // At most 49 a sample means that the fall from 10000 to 2000 is spread over at least 164
    // samples.
    EXPECT_LT(jump, 50);
    // 10000 * 0.2 is 2000, and the master volume of 0.5 halves it to 1000. The absolute 0.8
    // ignores the master and gives 8000; then come pause, resume and stop.
    EXPECT_THAT(levels, ElementsAre(10000, 2000, 1000, 8000, 0, 8000, 0));
}
