#pragma once

#include "Classes/common/dialogs/ShareLayer.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/guides/GuideLayer.h"
#include "Classes/common/scene/CoverLayer.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/TextTips.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"
#include "gxlib/GXTextTipsList.h"

#include <deque>
#include <set>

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
    Weak<TipDialog> itemDetail;  // the last one that was opened
    Weak<TipDialog> skippedCard; // that "Skip" closes

    // Lists of popups that follow each other, by their order on the scene. Several may run at once, and the mask lies
    // just below the topmost: it takes the touches of all others.
    std::multiset<int> dimmingLists;
    void beginList(PBase* scene, int zOrder);
    void endList(PBase* scene, int zOrder);
    int rewardLists = 0; // those of cards, with the summary at their end
    std::deque<std::function<void()>> afterRewards;

    TextTips& tipsOf(PBase* scene)
    {
        if (!textTips) textTips = TextTips::create(scene);
        return *textTips;
    }

    std::deque<int> topTips; // kinds of notices that wait
    bool showsTopTips = false;

    Ref<GuideCommand> guideCommand;
    Ref<GuideLayer> guideLayer;

    Ref<QzLayer> bubble, help;
    Ref<Label> bubbleLabel;
    Ref<CusTomRichText> helpText;
    Ref<NineSlice> helpFrame;

    // On what lies over the scene.
    void refreshShareBonus() const;
};
