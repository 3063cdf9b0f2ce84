#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>
#include <vector>

class PBase;
class QzLayerJson;
namespace engine {
class EventListener;
}

// The overlay behind which a heavy scene comes in: it slides over the old scene, takes it away, frees what it used,
// reads the layouts of the new one in the background, builds it and slides out. Not before a good second has passed, so
// that it never flashes. What comes is always the top entry of the scene stack.
class Loading : public QzLayer {
public:
    // False when an overlay is on its way out already: then nothing happens. One that is still loading goes on with
    // what is on top now.
    static bool gotoScene();
    static bool isLoading() { return s_shown; }

    Loading();
    ~Loading() override;
    bool init();
    void onEntered() override;
    void onLeave() override;

private:
    static Loading* s_shown;

    void showRandomPicture();
    void showDots();
    void slideTo(float x, std::function<void()> done);

    // The steps, in their order.
    void clearStage();
    void releaseResources();
    void loadNextSceneResources();
    void onPreloaded();
    void createNextScene();
    void showNextScene();

    QzLayerJson* layout_ = nullptr; // child
    Ref<PBase> nextScene_;
    std::vector<Ref<EventListener>> listeners_;
    int64_t loadStart_ = 0;
    int pendingPreloads_ = 0;
    bool leaving_ = false;
};
