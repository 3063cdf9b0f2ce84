/*
 * Shows a gradient with a glow and a bow that springs into place, and builds the next scene
 * meanwhile. A task that runs frame by frame first calls the given function, then waits until the
 * shortest time is over, replaces the scene and tells the Android side. The time counts from the
 * layer's construction.
 */
#include "Classes/Splash.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "engine/animation/Action.h"
#include "engine/core/Clock.h"
#include "engine/nodes/Sprite.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr int64_t ShortestSplash = 3000; // milliseconds
constexpr int SplashIsOver = 14;         // for the Android side, which has a picture of its own up to then

class Splash : public Layer {
public:
    bool init(std::function<PBase*()> nextScene)
    {
        makeNext_ = std::move(nextScene);
        addChild(engine::create<GradientLayer>(Color4{255, 246, 238}, Color4{250, 208, 216}));
        addPicture("game/ui/kit/glow.png", 3, 0);
        Node* bow = addPicture("game/ui/kit/bow.png", 0.6f, 1);
        // A missing bow costs only the animation; the splash still runs and leads on to the next
        // scene.
        if (!bow) return true;
        Action* tie = act::group({act::ease(act::scaleTo(0.9f, 2.6f), Easing::ElasticOut, 0.5f), act::fadeIn(0.3f)});
        // Invisible until the delay of 0.2 seconds is over, then it fades in while growing from
        // 0.6 to 0.9.
        bow->setOpacity(0);
        bow->runAction(act::sequence({act::delay(0.2f), tie}));
        return true;
    }

    void onEntered() override
    {
        Layer::onEntered();
        schedule(
            "next scene", [this](float) { prepareNext(); }, 0);
    }

private:
    Node* addPicture(const char* file, float scale, int zOrder)
    {
        Sprite* picture = engine::create<Sprite>(file);
        if (!picture) return nullptr;
        picture->setScale(scale);
        picture->setPosition(contentSize().width / 2, contentSize().height / 2);
        addChild(picture, zOrder);
        return picture;
    }

    // In its first frame. Building it counts as part of the splash.
    void prepareNext()
    {
        // The exchange empties the function, so the scene is built once and later frames go to the
        // check below. If building takes 2 seconds, the splash stays 1 more; if it takes 4, it
        // leaves on the next frame.
        if (makeNext_)
            next_ = std::exchange(makeNext_, nullptr)();
        else if (Clock::milliseconds() - start_ >= ShortestSplash)
            leave();
    }

    void leave()
    {
        // The time condition stays true from now on, so without this a further frame would leave
        // again.
        unschedule("next scene");
        if (next_) SceneManager::replaceScene(next_);
        next_ = nullptr;
        QzUtils::callaction_void(SplashIsOver);
    }

    const int64_t start_ = Clock::milliseconds();
    std::function<PBase*()> makeNext_;
    // Holds the finished scene over the frames between its building and its showing.
    Ref<PBase> next_;
};

} // namespace

engine::Scene* createSplash(std::function<PBase*()> nextScene)
{
    Scene* scene = engine::create<Scene>();
    scene->addChild(engine::create<Splash>(std::move(nextScene)));
    return scene;
}
