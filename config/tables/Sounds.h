#pragma once

#include "config/ConfigColumns.h"

// A sound, piece of music or voice, by sound key: a group, ":" and a name ("Common:button"). `Name` is its file.
CONFIG_TABLE(SoundTemplate, string(Key), string(Name), string(PlayMode), float(Duration), float(Delay), bool(IsLoop),
             string(Mutex), float(Volume), float(FadeIn), float(FadeOut))

// A rule for the music of a scene.
CONFIG_TABLE(BgmTemplate, string(Key), int(bgmtype), string(bgmpara), string(bgmkey))
