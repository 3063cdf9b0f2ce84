#pragma once

class PBase;

// Leaves the scene for the story before an event's level, which is told in the room that its chapter names for it.
void enterEventStory(PBase* scene, int levelId);
// The chapter's levels show how the player's friends did: asks for that, unless it is known.
void askForFriendsIn(int eventChapterId);
