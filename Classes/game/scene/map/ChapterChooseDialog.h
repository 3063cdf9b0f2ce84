#pragma once

#include <functional>
#include <string>

class PBase;

// The chapters of the story, or those of the advanced mode, as a grid of pictures. `travel` gets the chosen one.
void openChapterChooseDialog(PBase* scene, bool advanced, std::function<void(int chapter)> travel);

// A square picture of a chapter; closed ones lie under a veil and bear a lock.
std::string chapterPicture(int chapter, bool open);
