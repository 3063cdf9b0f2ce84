#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/game/util/ChapterConfigHelper.h"
#include "Classes/game/util/TextHelper.h"

void ChapterMap::showChapterTaskDialog() { showTextTip(TextHelper::translateEntryById("1153")); }
