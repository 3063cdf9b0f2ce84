/*
 * Plays the game's opening from the steps of a table, in the order of their keys. onEntered starts
 * the first step; showStep builds a chain of actions for it, whose last link calls showNextStep,
 * and so on until the keys run out. When a step belongs to another layout, that layout is loaded
 * and its pictures are hidden or moved aside before the step runs. The last step and the skip
 * button both lead to end().
 */
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Story.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>
#include <cstdlib>
#include <map>

namespace {

constexpr float LowScreen = 1034;

// How the game's story begins: pictures and texts that follow each other by themselves, over several layouts. Some stay
// until the last one of their group has been seen.
class Opening : public PBase {
public:
    bool init()
    {
        if (!PBase::init()) return false;
        // The map sorts by number, so 10 comes after 9. Of two steps with the same number the
        // first is kept.
        for (const OpeningTemplate& step : OpeningTemplate::all()) steps_.emplace(std::atoi(step.Key.c_str()), &step);
        if (steps_.empty()) return false;
        step_ = steps_.begin()->first;
        showLayout("game/json/opening/opening1.json");

        auto* skip = QzSprite::create("game/ui/common/button/level_skip.png");
        skip->setName("skip_button");
        skip->setPosition(m_visibleRect.right() - 100, m_visibleRect.top() - 60);
        addChild(skip, 100);
        setDressUpButtonTouchEvents(skip, [this](Node*, QzTouchEvent&) { end(); });
        return true;
    }
    GameNumber getGameNumber() const override { return GameNumber::Opening; }
    void playGameBgMusic() override { AudioHelper::getInstance()->playGameBgMusic("BG:CG1"); }
    void onEntered() override
    {
        PBase::onEntered();
        showStep();
    }
    void onBackButtonClick() override
    {
        if (!voiceKey_.empty()) AudioHelper::getInstance()->stopGameVoice(voiceKey_);
        PBase::onBackButtonClick();
    }

private:
    enum Kind { Alone = 1, Stays, FromLeft, FromRight, FromAbove, FromBelow };
    static bool isText(const OpeningTemplate& step) { return step.type == 1; }
    // Types outside 2 to 6, such as 0 or 7, count as alone and fade out by themselves.
    static bool isAlone(const OpeningTemplate& step) { return step.actionType < Stays || step.actionType > FromBelow; }
    static bool movesIn(const OpeningTemplate& step)
    {
        return !isText(step) && !isAlone(step) && step.actionType != Stays;
    }

    // step_ must already stand on a step of this layout, since only pictures with the same jsonId
    // are prepared.
    void showLayout(const std::string& file)
    {
        if (layout_) layout_->removeFromParent();
        layout_ = QzLayerJson::create(file);
        if (!layout_) return;
        layout_->useAnchor(0.5f, 0.5f);
        layout_->setPosition(m_winSize.width / 2, m_winSize.height / 2);
        // Shrinks with the visible height, but never below 0.9.
        if (isAdaptOnResolution(true)) layout_->setScale(std::max(m_visibleSize.height / DesignSize.height, 0.9f));
        addChild(layout_);
        // These nodes and places belonged to the old layout.
        shown_.clear();
        places_.clear();
        for (const auto& [key, step] : steps_)
            if (step->jsonId == steps_.at(step_)->jsonId && !isText(*step)) prepare(key, *step);
    }
    // Puts a picture into its state before its step: transparent, or away from its place, which is
    // kept in places_ for the way back. Texts need none of this, as their labels are made when
    // they are shown.
    void prepare(int key, const OpeningTemplate& step)
    {
        Node* picture = layout_->getSubNode(step.textNode);
        if (!picture) return;
        if (!movesIn(step)) return picture->setOpacity(0);
        constexpr float aside = 854;
        const float height = m_visibleSize.height;
        // In the order of Kind from FromLeft on: type 3 starts 854 to the left, and type 6 one
        // visible height below.
        const Vec2 ways[] = {{-aside, 0}, {aside, 0}, {0, height}, {0, -height}};
        places_[key] = picture->position();
        picture->setPosition(picture->position() + ways[step.actionType - FromLeft]);
    }

    void showStep()
    {
        const OpeningTemplate& step = *steps_.at(step_);
        Node* node = layout_ ? layout_->getSubNode(step.textNode) : nullptr;
        // A step without its node, or without any layout, is skipped at once.
        if (!node) return showNextStep();
        if (isText(step)) node = createText(step, node);
        const float fade = isText(step) ? 0.1f : 0.5f;
        // A picture of type 3 with a delay of 2 moves for 0.5 seconds and stands for 2. If it is
        // the last of its group, another 0.5 pass while the group fades. A lone text with the same
        // delay takes 0.1, 2 and 0.1.
        std::vector<Action*> course{
            act::on(node, movesIn(step) ? act::moveTo(fade, places_.at(step_)) : act::fadeIn(fade)),
            act::delay(step.delay)};
        if (isAlone(step)) {
            course.push_back(act::on(node, act::fadeOut(fade)));
        } else {
            // Stays visible through the next steps, until one with groupLast fades the whole group
            // out.
            shown_.push_back(node);
            if (step.groupLast) {
                course.push_back(act::call([this] { fadeOutGroup(); }));
                course.push_back(act::delay(fade));
            }
        }
        course.push_back(act::call([this] { showNextStep(); }));
        // Runs on the scene and not on the node, so that end() can stop the whole chain with one
        // call.
        runAction(act::sequence(course));
    }
    Label* createText(const OpeningTemplate& step, Node* place)
    {
        Label* label = addSiblingLabelOnNode(step.text, place, m_visibleSize.height < LowScreen ? 1069 : 1068);
        label->setHAlign(HAlign::Center);
        TextHelper::setLabelDisplayWidth(label, place->contentSize().width);
        label->setOpacity(0);
        // Only the latest voice is remembered, for onBackButtonClick to stop.
        if (!step.soundID.empty()) AudioHelper::getInstance()->playGameVoice(voiceKey_ = step.soundID);
        return label;
    }
    void fadeOutGroup()
    {
        for (Node* node : shown_) node->runAction(act::fadeOut(0.5f));
        shown_.clear();
    }
    void showNextStep()
    {
        // Read before step_ moves on, to tell whether the next step needs another layout.
        const int layout = steps_.at(step_)->jsonId;
        // Keys must follow each other without a gap: after 7 only 8 is looked for, and if it is
        // missing the opening ends.
        const auto next = steps_.find(++step_);
        if (next == steps_.end()) return end();
        if (const int number = next->second->jsonId; number != layout)
            showLayout("game/json/opening/opening" + std::to_string(number) +
                       (m_visibleSize.height < LowScreen ? "_ipad.json" : ".json"));
        showStep();
    }
    void end()
    {
        // First of all, or a step still waiting would go on after the end.
        stopAllActions();
        leave();
        onBackButtonClick();
    }

    std::map<int, const OpeningTemplate*> steps_;
    int step_ = 0;
    QzLayerJson* layout_ = nullptr; // child
    std::vector<Node*> shown_;      // of the group, in the layout
    std::map<int, Vec2> places_;    // of pictures that move in
    std::string voiceKey_;
};

} // namespace

PBase* createOpening(SceneEnterCommand*) { return engine::create<Opening>(); }
