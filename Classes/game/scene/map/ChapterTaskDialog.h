#pragma once

class PBase;

// What the player still has to reach before the chapter after this one opens: stars, clothes, an outfit.
void openChapterTaskDialog(PBase* scene, int chapter);
