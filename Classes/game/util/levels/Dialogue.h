#pragma once

#include <string>
#include <vector>

// A choice in the story of an event.
struct DialogueBranch {
    int targetStep = 0; // the key of the line that it leads to
    std::string text;
    bool flag = false;
};

// One line of a story.
struct DialogueMessage {
    std::string key, character, expressionFile, text, soundId;
    int profile = 0; // 1: with the profile card of the character
    std::string backgroundFile, letterTitle, letterName;
    int videoId = 0;
    int nextStep = 0; // the key of the following line; 0 or -1 for none
    std::vector<DialogueBranch> branches;
};

// One step of the cut scene that a line can show.
struct CGEntry {
    std::string key;
    int index = 0;
    int type = 1;
    std::string jsonKey, text, soundId, bgMusicId;
    float delay = 2;
    bool click = true;
};
