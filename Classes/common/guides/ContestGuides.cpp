// The scripted guide of the contests: it begins at their doors and ends in their list.

#include "Classes/common/guides/GuideScript.h"
#include "events/contests/ContestPortal.h"
#include "events/contests/entering/ContestList.h"

using namespace guides;

namespace {

bool isDue() { return isPassed(206) && !isFinished("contest") && !isNextPassed(206); }

} // namespace

void ContestPortal::checkGuideLayerStatus()
{
    if (isDue()) begin(this, "Contest", 1);
}

void ContestPortal::showGuideLayer()
{
    play(this, {pointAt([this] { return getChallengeBtn(); })
                    .after(0.25f)
                    .saying("300095", {0, -245}, Vec2{0, -225})
                    .untilDone()});
}

void ContestList::checkGuideLayerStatus()
{
    if (isDue()) begin(this, "Contest", 2);
}

void ContestList::showGuideLayer()
{
    play(this, {say("300096").after(0.25f), run([this] { finish(this, "contest", {"competition"}); })});
}
