#pragma once

#include "config/ConfigColumns.h"

// A sound, piece of music or voice, by sound key: a group, ":" and a name ("Common:button"). `Name` is its file, or
// several between ":", picked by `PlayMode` ("Order", "NoRepetitionRandom" or at random). It doesn't start while one of
// the keys in `Mutex` plays, which are separated by ",". Times are in seconds.
CONFIG_TABLE(SoundTemplate, string(Key), string(Name), string(PlayMode), float(Duration), float(Delay), bool(IsLoop),
             string(Mutex), float(Volume), float(FadeIn), float(FadeOut))

// A rule for music. Type 1: from the level `bgmpara` on, once it is cleared, its chapter plays `bgmkey`.
CONFIG_TABLE(BgmTemplate, string(Key), int(bgmtype), string(bgmpara), string(bgmkey))
