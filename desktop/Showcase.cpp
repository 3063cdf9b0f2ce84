/*
 * Sets up the view for a design of fixed size and shows one scene in it. The Stage fills itself in
 * init(): a gradient, forty dancers that move by endless actions, a title, and a button that
 * counts its touches. After that everything runs from the engine's actions and from the button's
 * touch listener. Going to the background stops the loop and the sound, and coming back undoes
 * this in reverse order.
 */
#include "desktop/Showcase.h"

#include "engine/Action.h"
#include "engine/Audio.h"
#include "engine/Director.h"
#include "engine/Label.h"
#include "engine/Random.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "engine/View.h"

using namespace engine;

namespace {

constexpr Size Design{768, 1363};

Action* dance(Vec2 place)
{
    // Both actions share this time, so the turning ends just when the dancer arrives.
    const float time = Random::betweenReal(2, 5);
    Action* there = act::ease(act::moveTo(time, place), Easing::SineInOut);
    Action* around = act::rotateBy(time, Random::betweenReal(-360, 360));
    return act::group({there, around});
}

class Stage : public Scene {
public:
    bool init()
    {
        Scene::init();
        addChild(create<GradientLayer>(Color4{255, 236, 240}, Color4{186, 200, 240}));
        // Odd numbers are bows and even ones stars, twenty of each. The title and the button are
        // added with order 1 to stay above them.
        for (int i = 0; i < 40; ++i) addDancer(i % 2 ? "game/ui/kit/bow.png" : "game/ui/kit/menu_star.png");
        addTitle();
        addButton();
        return true;
    }

private:
    Vec2 anywhere() const
    {
        return {Random::betweenReal(0, contentSize().width), Random::betweenReal(0, contentSize().height)};
    }

    void addDancer(const char* picture)
    {
        Sprite* dancer = create<Sprite>(picture);
        // A picture that can't be loaded costs only this dancer.
        if (!dancer) return;
        dancer->setPosition(anywhere());
        dancer->setScale(Random::betweenReal(0.4f, 1.2f));
        addChild(dancer);
        std::vector<Action*> steps;
        // The six places are drawn once and then repeated. As the moves go to fixed places, each
        // later round begins by leading from the sixth back to the first.
        for (int i = 0; i < 6; ++i) steps.push_back(dance(anywhere()));
        dancer->runAction(act::repeatForever(act::sequence(steps)));
    }

    void addTitle()
    {
        auto* title = create<Label>("Ribbon Lane", std::string(), 84.f);
        title->enableOutline({150, 60, 100}, 5);
        title->enableShadow({90, 40, 80, 90}, {0, -8});
        title->setPosition(contentSize().width / 2, contentSize().height * 0.75f);
        addChild(title, 1);
    }

    void addButton()
    {
        auto* button = create<NineSlice>("game/ui/kit/button_cream_large.png");
        button->setContentSize({320, 110});
        button->setPosition(contentSize().width / 2, contentSize().height * 0.3f);
        addChild(button, 1);
        auto* caption = create<Label>("Ring the bell", std::string(), 38.f);
        // Counted within the button: 160 is half its width of 320, and 58 lies slightly above half
        // its height of 110.
        caption->setPosition(160, 58);
        caption->setTextColor({110, 40, 80});
        button->addChild(caption);

        auto* touch = new TouchListener;
        touch->swallows = true;
        touch->began = [button](const Touch& finger) {
            // False leaves the touch to others; the bell rings only for a touch that began on the
            // button.
            if (!button->boundingBox().contains(finger.location())) return false;
            button->runAction(act::scaleTo(0.08f, 0.92f));
            return true;
        };
        touch->ended = [this, button, caption](const Touch&) {
            button->runAction(act::ease(act::scaleTo(0.5f, 1), Easing::ElasticOut));
            Audio::play("sound/button.ogg");
            ++rung_;
            caption->setText("Rung " + std::to_string(rung_) + (rung_ == 1 ? " time" : " times"));
        };
        Input::get().add(touch, button);
        // Gives up the reference from new, which must wait until Input has the listener.
        touch->release();
    }

    int rung_ = 0;
};

} // namespace

bool Showcase::launched()
{
    const Size visible = View::get().visibleSize();
    // Scales the visible height to the design's width. 1200x1600 gives 1024, less than 1363, so
    // the height is fixed and there is room at the sides. 1080x1920 gives about 1365, so the width
    // is fixed. Either way the whole design fits.
    const bool wide = visible.height / visible.width * Design.width < Design.height;
    View::get().setDesignSize(Design, wide ? DesignPolicy::FixedHeight : DesignPolicy::FixedWidth);
    Director::get().replaceScene(create<Stage>());
    return true;
}

void Showcase::enteringBackground()
{
    Director::get().stopLoop();
    Audio::pauseAll();
}

void Showcase::backInForeground()
{
    Audio::resumeAll();
    Director::get().startLoop();
}
