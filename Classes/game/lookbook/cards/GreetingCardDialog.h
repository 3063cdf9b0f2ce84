#pragma once

#include <string>

class GreetingCardScene;
class LookBookLogInfoVector;

// The dialogs of the greeting card scene. Each hands what was chosen to the scene.

// Who closes the first of these leaves the scene.
enum class GreetingCardChoice : int { PostAndPaper = 1, Post = 2, Paper = 3 };

void showGreetingCardDialog(GreetingCardScene* scene, GreetingCardChoice mode, const LookBookLogInfoVector& posts,
                            const std::string& logId, int letterPaperId);
// For the words on the letter paper.
void showGreetingEditDialog(GreetingCardScene* scene, const std::string& text);
