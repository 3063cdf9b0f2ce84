/*
 * Puts together the story of a level: its lines, cut scenes and outfits, and the look and music of
 * its rooms. getTaskDialogue() picks the table by the kind of level, and both builders filter by
 * level and by whether a line comes before the dressing room. They order differently: normal lines
 * by their number, event lines by the step that follows them. getStoryClothesSet() tries a fixed
 * outfit first, then one the player submitted; at stage 1 a usual one is the last resort.
 */
#include "Classes/game/util/levels/TaskConfigHelper.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/DressingRules.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/Dialogue.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Story.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr int defaultShoes = 380005;

bool comesBeforeRoom(int stage) { return stage == 1 || stage == 3; }

template <class Line>
DialogueMessage messageOf(const Line& line)
{
    return {.key = line.Key,
            .character = line.Character,
            .expressionFile = line.ExpressionFile,
            .text = line.Text,
            .soundId = line.SoundID,
            .profile = line.Profile};
}

// Lines stand where their number says; what is missing between them stays silent.
std::vector<DialogueMessage> storyOf(int taskId, bool beforeRoom)
{
    constexpr int longestStory = 1000;
    std::vector<DialogueMessage> story;
    std::size_t last = 0;
    for (const DialogueTemplate& line : DialogueTemplate::all()) {
        if (line.SpeakPre != beforeRoom || leadingInt(line.Level) != taskId) continue;
        // The number decides the size of the list, so one out of range is dropped. Without the
        // upper bound, a single huge index in the table would make the list just as huge.
        if (line.Index < 1 || line.Index > longestStory) continue;
        const std::size_t place = line.Index - 1;
        if (story.size() <= place) story.resize(place + 1);
        // messageOf() makes a fresh message, so a link that an earlier row already set on this
        // place has to be carried over.
        const int next = story[place].nextStep;
        story[place] = messageOf(line);
        story[place].nextStep = next;
        if (last < place) story[last++].nextStep = line.id();
    }
    return story;
}

std::vector<DialogueMessage> eventStoryOf(int taskId, bool beforeRoom)
{
    std::vector<DialogueMessage> story;
    for (const DialogueEventTemplate& line : DialogueEventTemplate::all()) {
        if (line.SpeakPre != beforeRoom || leadingInt(line.Level) != taskId) continue;
        DialogueMessage message = messageOf(line);
        message.backgroundFile = line.backgroudfile;
        message.letterTitle = line.lettertitle;
        message.letterName = line.lettername;
        message.videoId = line.videoID;
        message.nextStep = line.nextStep;
        // A branch of 0 isn't there; the others keep their order.
        if (line.branch1 != 0) message.branches.push_back({line.branch1, line.branch1Text});
        if (line.branch2 != 0) message.branches.push_back({line.branch2, line.branch2Text});
        if (line.branch3 != 0) message.branches.push_back({line.branch3, line.branch3Text});
        story.push_back(std::move(message));
    }
    // By the following line; those without one end the story.
    std::ranges::stable_sort(story, {}, [](const DialogueMessage& message) {
        // Both 0 and -1 mean that nothing follows. The steps 12, -1, 11 come out as 11, 12, -1.
        // Several ends share one key, so the stable sort keeps them in table order.
        const bool isEnd = message.nextStep == 0 || message.nextStep == -1;
        return std::tuple(isEnd, isEnd ? 0 : message.nextStep);
    });
    return story;
}

// The last level before this one for which the player dressed somebody.
int lastDressedTask(int taskId)
{
    // The bound ends the walk even if the levels go on being stories. After 100 such steps the
    // level reached is returned as it is.
    constexpr int longestChain = 100;
    int task = TaskConfigHelper::getPrevTaskId(taskId);
    for (int steps = 0; steps < longestChain && TaskConfigHelper::isStoryOnly(task); ++steps)
        task = TaskConfigHelper::getPrevTaskId(task);
    return task;
}

std::optional<ClothesSet> submittedFor(int taskId)
{
    const GameQuestions& game = GameQuestions::get();
    const auto last = game.lastOutfit(taskId);
    // The outfit of the last play goes before the best one. With neither, the caller has to fall
    // back on something else.
    return last ? last : game.bestOutfit(taskId);
}

// The item type is the id without its last four digits: 380005 has the type 38, and that gives the
// slot.
void putOn(ClothesSet& outfit, int itemId) { outfit.setItem(ItemTypeToDressType(itemId / 10000), itemId); }

} // namespace

std::vector<DialogueMessage> TaskConfigHelper::getTaskDialogue(int taskId, int stage)
{
    const bool beforeRoom = comesBeforeRoom(stage);
    return isEventTask(taskId) ? eventStoryOf(taskId, beforeRoom) : storyOf(taskId, beforeRoom);
}

bool TaskConfigHelper::isFinaleExistInTask(int taskId)
{
    // Generic, because the rows of the two tables are of different types.
    const auto isFinale = [taskId](const auto& line) { return !line.SpeakPre && leadingInt(line.Level) == taskId; };
    if (isEventTask(taskId)) return std::ranges::any_of(DialogueEventTemplate::all(), isFinale);
    return std::ranges::any_of(DialogueTemplate::all(), isFinale);
}

std::vector<CGEntry> TaskConfigHelper::getTaskCGDetail(const std::string& lineKey)
{
    std::vector<CGEntry> steps;
    for (const CGTemplate& step : CGTemplate::all()) {
        if (step.CG != lineKey) continue;
        steps.push_back({.key = step.Key,
                         .index = step.Index,
                         .type = step.Type,
                         .jsonKey = step.JsonKey,
                         .text = step.Text,
                         .soundId = step.SoundID,
                         .bgMusicId = step.BGmusicID,
                         .delay = step.Delay,
                         .click = step.Click});
    }
    // The steps play by their index, not by their place in the table; those with the same index
    // keep the table's order.
    std::ranges::stable_sort(steps, {}, &CGEntry::index);
    return steps;
}

ClothesSet TaskConfigHelper::getStoryClothesSet(int taskId, int stage)
{
    // An outfit fixed in the table wins at any stage, also over what the player submitted.
    if (const auto* story = StoryOutifitTemplate::find(taskId)) {
        ClothesSet outfit = ClothesSet::getDefaultSet();
        for (const int item : itemsOf(story->DressRun()))
            DressingRules::changeItem(outfit, ItemTypeToDressType(item / 10000), item, true);
        return outfit;
    }
    // At stage 1 the dressing room is still to come, so the code below looks back to the last
    // level with dressing. Other stages ask for this level's own outfit and get an empty set if
    // there is none.
    if (stage != 1) return submittedFor(taskId).value_or(ClothesSet());

    if (const auto outfit = submittedFor(lastDressedTask(taskId))) return *outfit;
    // With nothing to look back on, the default clothes are put on the player's own skin.
    ClothesSet usual;
    usual.skin = GameQuestions::get().playerSkin();
    for (const int item : {ClothesSet::defaultHair, ClothesSet::defaultDress, defaultShoes}) putOn(usual, item);
    return usual;
}

ClothesSet TaskConfigHelper::getAutoClearTaskSuggestion(int taskId)
{
    if (isStoryOnly(taskId)) return getStoryClothesSet(taskId, 1);
    ClothesSet outfit;
    putOn(outfit, ClothesSet::defaultHair);
    putOn(outfit, ClothesSet::defaultMakeup);
    // What the limit demands goes on before what is suggested, so where both use one slot the
    // suggestion is set last.
    for (const int item : getTaskLimit(taskId).itemIds) putOn(outfit, item);
    for (const int item : itemsOf(LevelSuggestionTemplate::get(taskId).dressRun())) putOn(outfit, item);
    return outfit;
}

std::string TaskConfigHelper::getRoomBgMusicKey(int backgroundItemId)
{
    // The remainder takes the type off the id: 2000012 gives "BG:dressup_scene_12".
    return "BG:dressup_scene_" + std::to_string(backgroundItemId % 2000000);
}

std::vector<TaskConfigHelper::EventLevelLook> TaskConfigHelper::getEventChapterBgs(int eventChapterId)
{
    const auto* chapter = ActivityChapterTemplate::find(eventChapterId);
    if (!chapter) return {};
    const auto backgrounds = chapter->levelbgRun(), music = chapter->levelbgmRun();
    std::vector<EventLevelLook> looks;
    // Paired by position: background and music of level 3 are both at index 2. Empty names are
    // kept, as leaving one out would shift the levels after it. The music run must be at least as
    // long as that of the backgrounds.
    for (std::size_t i = 0; i < backgrounds.size(); ++i)
        looks.push_back({std::string(backgrounds[i]), std::string(music[i])});
    return looks;
}
