/*
 * Turns the outline blocks of a score into a Score whose notes carry seconds and hertz. One pass
 * settles the tempo; a second reads the lines, where the name of an instrument opens a voice and
 * the lines below it hold its notes. Length and loudness mark are cut off the end of a note's
 * text, tones and glide are then eaten from its front, and anything left over makes it a mistake.
 * Mistakes go to the Complaints and reading carries on, so bad input still yields a Score.
 */
#include "tools/packer/Score.h"

#include <algorithm>
#include <cmath>

namespace packer {

namespace {

struct Chord {
    std::string_view name;
    // Steps may pass the octave: the 14 in "9" is 12 + 2.
    std::vector<int> steps; // half tones above the root
};

const Chord chords[] = {
    {"maj", {0, 4, 7}},          {"m", {0, 3, 7}},          {"7", {0, 4, 7, 10}},    {"maj7", {0, 4, 7, 11}},
    {"m7", {0, 3, 7, 10}},       {"6", {0, 4, 7, 9}},       {"m6", {0, 3, 7, 9}},    {"9", {0, 4, 7, 10, 14}},
    {"maj9", {0, 4, 7, 11, 14}}, {"m9", {0, 3, 7, 10, 14}}, {"add9", {0, 4, 7, 14}}, {"sus2", {0, 2, 7}},
    {"sus4", {0, 5, 7}},         {"dim", {0, 3, 6}},        {"aug", {0, 4, 8}},      {"5", {0, 7, 12}},
};

// Half tones above c0 of "c4", "f#3" or "bb5", which is taken off the text; -1 when it begins with no note.
int takeNote(std::string_view& text)
{
    // The place of a letter is its half tone above c, with spaces where the raised tones lie: d is
    // at 2, a at 9.
    constexpr std::string_view letters = "c d ef g a b";
    // A space would be found among the letters, so it is turned away first. Asking for two
    // characters also keeps text[0] valid once the letter is gone.
    if (text.size() < 2 || text[0] == ' ') return -1;
    const std::size_t letter = letters.find(text[0]);
    if (letter == letters.npos) return -1;
    int tone = static_cast<int>(letter);
    text.remove_prefix(1);
    // In "bb5" the first b is the letter, 11, and the second lowers it to 10; the 5 then adds 60,
    // which makes 70.
    if (text[0] == '#') ++tone;
    if (text[0] == 'b') --tone;
    if (text[0] == '#' || text[0] == 'b') text.remove_prefix(1);
    if (text.empty() || text[0] < '0' || text[0] > '9') return -1;
    tone += 12 * (text[0] - '0');
    text.remove_prefix(1);
    return tone;
}

// a4, the 57th half tone, has 440 Hz.
float frequencyOf(int tone) { return 440 * std::exp2((tone - 57) / 12.f); }

// Good for one run only, as the score is moved out at its end.
class ScoreReader {
public:
    explicit ScoreReader(Complaints& complaints) : complaints_(complaints) {}

    Score run(const std::vector<Block>& blocks)
    {
        // The tempo counts for all voices, wherever it stands.
        for (const Block& block : blocks)
            if (block.word(0) == "tempo") secondsPerBeat_ = 60 / std::clamp(number(block, 1), 20.f, 400.f);
        for (const Block& block : blocks) readLine(block);
        if (score_.voices.empty())
            complaints_.add({blocks.empty() ? "" : blocks[0].place.file}, "the score has no notes");
        return std::move(score_);
    }

private:
    // An unreadable number is reported and counts as 0, so a bad tempo ends up at the lower limit
    // of 20 beats a minute.
    float number(const Block& block, std::size_t index)
    {
        const auto value = asNumber(block.word(index));
        if (!value) complaints_.add(block.place, block.word(0) + " needs a number");
        return value.value_or(0);
    }

    void readLine(const Block& block)
    {
        const std::string& word = block.word(0);
        if (word == "tempo") return;
        if (word == "loop")
            score_.loop = true;
        else if (word == "volume")
            score_.volume = std::clamp(number(block, 1), 0.f, 1.f);
        else if (word == "room")
            score_.room = std::clamp(number(block, 1), 0.f, 1.f);
        else if (word == "echo") {
            // Written in beats, so the tempo must be settled before: 0.5 at 120 beats a minute is
            // 0.25 seconds.
            score_.echoTime = number(block, 1) * secondsPerBeat_;
            score_.echoStrength = std::clamp(number(block, 2), 0.f, 0.8f);
        } else if (isInstrument(word))
            readVoice(block);
        else
            complaints_.add(block.place, "there is no instrument '" + word + "'");
    }

    void readVoice(const Block& block)
    {
        Score::Voice voice{.instrument = block.word(0)};
        // These members outlive a voice, so whatever the voice before has set is undone here.
        step_ = 1;
        arpeggio_ = strum_ = 0;
        octave_ = 0;
        float start = 0;
        // The pointers lead into this very voice and reader, so an option's value lands in its
        // place at once. The voice must not be moved while the table is in use.
        const std::pair<std::string_view, float*> options[] = {{"volume", &voice.volume}, {"pan", &voice.pan},
                                                               {"attack", &voice.attack}, {"release", &voice.release},
                                                               {"bright", &voice.bright}, {"vibrato", &voice.vibrato},
                                                               {"step", &step_},          {"at", &start},
                                                               {"arp", &arpeggio_},       {"strum", &strum_},
                                                               {"octave", &octave_}};
        for (std::size_t i = 1; i < block.words.size(); ++i) {
            const Word& word = block.words[i];
            const auto* option = std::ranges::find(options, word.key, &std::pair<std::string_view, float*>::first);
            const auto value = asNumber(word.text);
            if (option == std::end(options) || !value)
                complaints_.add(block.place, "a voice has no option '" + word.key + word.text + "'");
            else
                *option->second = *value;
        }

        // Set only now, because "at" may stand anywhere among the options.
        beat_ = start;
        for (const Block& line : block.below) {
            const std::string& last = line.words.back().text;
            // "x4" at the end of a line plays the line four times. Fewer than four characters
            // means two digits at most, so 99 is the limit and std::stoi can't overflow.
            const bool repeats = last.size() > 1 && last[0] == 'x' && isWholeNumber(last.substr(1)) && last.size() < 4;
            for (int times = repeats ? std::stoi(last.substr(1)) : 1; times > 0; --times)
                for (std::size_t i = 0; i < line.words.size() - repeats; ++i)
                    if (line.word(i) != "|") readNote(voice, line.word(i), line.place);
        }
        // The longest voice decides. Rests move beat_ too, so a rest at the end lengthens the
        // score.
        score_.length = std::max(score_.length, beat_ * secondsPerBeat_);
        score_.voices.push_back(std::move(voice));
    }

    void readNote(Score::Voice& voice, std::string_view text, const Place& place)
    {
        // Keeps its own copy of the whole text, since `text` gets shorter along the way.
        const auto complain = [&, all = std::string(text)] { complaints_.add(place, "'" + all + "' is no note"); };
        float beats = step_;
        if (const std::size_t colon = text.find(':'); colon != text.npos) {
            const auto length = asNumber(text.substr(colon + 1));
            if (!length || *length <= 0) return complain();
            beats = *length;
            text = text.substr(0, colon);
        }
        Score::Note note{.start = beat_ * secondsPerBeat_, .length = beats * secondsPerBeat_};
        // Moves on before the tones are looked at, so rests take up time and a misspelled tone
        // doesn't shift the notes after it.
        beat_ += beats;
        if (text == ".") return;
        if (text.ends_with('!')) note.strength = 1.4f;
        if (text.ends_with('?')) note.strength = 0.55f;
        // Strength is 1 unless a mark was found, so this cuts off exactly that mark. The length is
        // gone by now: write "c4!:2".
        if (note.strength != 1) text.remove_suffix(1);

        // Drums leave here, so octave, arp and strum have no effect on them.
        if (voice.instrument == "drums") {
            if (!isDrum(text)) return complain();
            note.drum = text;
            voice.notes.push_back(std::move(note));
            return;
        }
        std::vector<int> tones = tonesOf(text);
        if (tones.empty()) return complain();
        // The octave is cut to a whole number, 1.5 to 1, and shifts the tones and the end of the
        // glide alike.
        for (int& tone : tones) tone += 12 * static_cast<int>(octave_);
        if (text.starts_with('>')) {
            text.remove_prefix(1);
            const int end = takeNote(text);
            if (end < 0) return complain();
            note.glideTo = frequencyOf(end + 12 * static_cast<int>(octave_));
        }
        if (!text.empty()) return complain();
        addTones(voice, note, tones);
    }

    // Takes "c4", "c4+e4" or "c4(m7)" off the text.
    static std::vector<int> tonesOf(std::string_view& text)
    {
        std::vector<int> tones;
        do {
            // From the second round on, the text begins with the '+' that kept the loop going.
            if (!tones.empty()) text.remove_prefix(1);
            const int tone = takeNote(text);
            if (tone < 0) return {};
            if (!text.starts_with('(')) {
                tones.push_back(tone);
                continue;
            }
            const std::size_t end = text.find(')');
            const auto* chord = std::ranges::find(chords, text.substr(1, end - 1), &Chord::name);
            // Without a ')' the lookup above has merely compared the rest of the text; the test
            // for npos then refuses "c4(m7" although m7 is a chord.
            if (end == text.npos || chord == std::end(chords)) return {};
            // "c4(m7)" has its root at 48 and becomes 48, 51, 55, 58.
            for (const int step : chord->steps) tones.push_back(tone + step);
            text.remove_prefix(end + 1);
        } while (text.starts_with('+'));
        return tones;
    }

    void addTones(Score::Voice& voice, Score::Note note, const std::vector<int>& tones)
    {
        // The arpeggio comes first, so strum does nothing when both are set.
        if (arpeggio_ > 0) {
            // Up and down again: 0 1 2 3 2 1
            const int count = static_cast<int>(tones.size()), round = std::max(1, 2 * count - 2);
            const float step = arpeggio_ * secondsPerBeat_, end = note.start + note.length;
            // Stopping half a step early keeps rounding errors in the summed starts from adding
            // another note: one beat with arp=0.25 gives four. The last note may reach past the
            // end by less than half a step.
            for (int i = 0; note.start < end - step / 2; ++i, note.start += step) {
                // Four tones make a round of 6, so position 4 plays tone 2 and position 5 tone 1.
                // A single tone has a round of 1, which keeps the division valid.
                const int position = i % round;
                note.length = step;
                note.frequencies = {frequencyOf(tones[position < count ? position : round - position])};
                voice.notes.push_back(note);
            }
        } else if (strum_ > 0) {
            for (const int tone : tones) {
                note.frequencies = {frequencyOf(tone)};
                voice.notes.push_back(note);
                // Strum is in seconds, unlike arp, which is in beats. Every tone keeps the full
                // length, so later ones also end later.
                note.start += strum_;
            }
        } else {
            for (const int tone : tones) note.frequencies.push_back(frequencyOf(tone));
            voice.notes.push_back(std::move(note));
        }
    }

    Complaints& complaints_;
    Score score_;
    // 120 beats a minute when there is no tempo line.
    float secondsPerBeat_ = 0.5f;
    float beat_ = 0, step_ = 1, arpeggio_ = 0, strum_ = 0, octave_ = 0;
};

} // namespace

Score readScore(const std::vector<Block>& blocks, Complaints& complaints)
{
    return ScoreReader(complaints).run(blocks);
}

} // namespace packer
