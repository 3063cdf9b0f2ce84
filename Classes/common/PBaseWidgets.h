#pragma once

#include "Classes/common/CoverLayer.h"
#include "Classes/common/CusTomRichText.h"
#include "Classes/common/PBase.h"
#include "Classes/common/ShareLayer.h"
#include "Classes/common/TextTips.h"
#include "Classes/common/TipDialog.h"
#include "Classes/common/TopLayer.h"
#include "engine/Label.h"
#include "framework/QzSprite.h"
#include "gxlib/GXTextTipsList.h"

#include <deque>

// What the scene base has put on a scene, each made at its first use. Only the source files of PBase look in here.
struct PBase::Widgets {
    Ref<CoverLayer> cover;
    Ref<QzLayer> mask;
    Ref<ColorLayer> maskColor;
    Ref<QzLayer> touchEffects;
    Ref<TextTips> textTips;
    Ref<gxlib::GXTextTipsList> banners;
    Ref<TopLayer> topLayer;
    Ref<ShareLayer> share;
    Ref<QzSprite> skipButton;
    Weak<TipDialog> itemDetail; // the last one that was opened

    std::deque<int> topTips; // kinds of notices that wait
    bool showsTopTips = false;

    Ref<QzLayer> bubble, help;
    Ref<Label> bubbleLabel;
    Ref<CusTomRichText> helpText;
    Ref<NineSlice> helpFrame;
};
