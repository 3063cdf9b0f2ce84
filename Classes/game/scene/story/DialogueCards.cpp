#include "Classes/game/scene/story/Dialogue.h"

#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Story.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSkeletonAnimation.h"

namespace {

constexpr int CardAction = 10090;
constexpr int MostBranches = 3;

// Over several lines, in the middle of its place.
Label* writeLines(QzLayer* place, const std::string& text)
{
    Label* label = UILabelHelper::reloadWrappedLabel(place, text);
    label->setHAlign(HAlign::Center);
    return label;
}

} // namespace

// --- letters ---

void Dialogue::showEnvelopeMessage(const DialogueMessage& line)
{
    writeLines(need<QzLayer>("title_layer"), line.letterTitle)->setOpacity(0);
    writeLines(need<QzLayer>("text_layer"), line.text)->setOpacity(0);
    writeLines(need<QzLayer>("name_layer"), line.letterName)->setOpacity(0);
    auto* letter = need<QzLayer>("letter_layer");
    letter->setVisible(true);
    envelope_ = QzSkeletonAnimation::createWithFile("game/skeleton/envelope/envelope");
    if (envelope_) {
        envelope_->setPosition(letter->contentSize().width / 2, letter->contentSize().height / 2);
        letter->addChild(envelope_, -1);
    }
    playPlayerSound(line.soundId);
    envelopeStep_ = 0;
    envelopeBusy_ = false;
    sceneJson()->setEnabled(true, false);
    showNextEnvelopeStep();
}

void Dialogue::showNextEnvelopeStep()
{
    if (envelopeBusy_) return;
    envelopeBusy_ = true;
    enum Step { Appear, Open, Close };
    constexpr const char* animations[] = {"appear", "open", "close"};
    const int step = envelopeStep_++;
    const SkeletonPlay* play = envelope_ ? envelope_->playAnimation(animations[step], false) : nullptr;
    const float duration = play ? play->animation->duration : 0;
    if (play && step == Appear) envelope_->addAnimation("wait", true, 0, 0);
    const auto fadeTexts = [this](float delay, float time, uint8_t opacity) {
        for (const char* name : {"title_layer", "text_layer", "name_layer"})
            need<QzLayer>(name)->userObjectAs<Label>()->runAction(
                act::sequence({act::delay(delay), act::fadeTo(time, opacity)}));
    };
    if (step == Open) fadeTexts(1, 0.5f, 255);
    if (step == Close) fadeTexts(0, 0.2f, 0);
    sceneJson()->runAction(act::sequence({act::delay(duration + 0.1f), act::call([this, step] {
                                              if (step != Close) {
                                                  envelopeBusy_ = false;
                                                  return;
                                              }
                                              putLetterAway();
                                              showNextMessage();
                                          })}));
}

void Dialogue::putLetterAway()
{
    if (envelope_) std::exchange(envelope_, nullptr)->removeFromParent();
    need<Node>("letter_layer")->setVisible(false);
}

// --- profile cards ---

void Dialogue::initProfileCard(const DialogueMessage& line)
{
    const CharacterProfileTemplate* character = CharacterProfileTemplate::find(line.character);
    if (!character) return;
    write("profile_name_label", character->name);
    for (const char* heading : {"profile_pro_label", "profile_more_label"})
        if (auto* place = need<QzLayer>(heading); !place->userObject()) UILabelHelper::createLabel(place);
    writeLines(need<QzLayer>("profile_pro_content_label"), character->pro);
    writeLines(need<QzLayer>("profile_more_content_label"), character->more);

    // The companions stand in the middle, and the card above them.
    Vec2 place = profileCardPlace_;
    for (const char* companion : {"pet", "lancelot"})
        if (const auto* shown = need<QzSprite>(companion); shown->isVisible()) place.y = shown->boundingBox().top();
    auto* card = need<QzLayer>("profile_card_layer");
    card->setPosition(place);
    profileCardPending_ = true;
    card->runAction(act::sequence({act::delay(0.6f), act::show(), act::delay(0.7f),
                                   act::call([this] { profileCardPending_ = false; })})
                        ->setTag(CardAction));
}

void Dialogue::hideProfileCard()
{
    auto* card = need<QzLayer>("profile_card_layer");
    card->stopActionsByTag(CardAction);
    card->setVisible(false);
    profileCardPending_ = false;
}

// --- choices ---

void Dialogue::showBranchSelection()
{
    const std::vector<DialogueBranch>& branches = messages_[messageIndex_].branches;
    for (int i = 0; i < MostBranches; ++i) {
        const std::string name = "branches_0" + std::to_string(i + 1);
        const bool isOffered = i < static_cast<int>(branches.size());
        need<Node>(name + "_layer")->setVisible(isOffered);
        if (!isOffered) continue;
        write(name + "_label", branches[i].text);
        need<Node>(name + "_complete")->setVisible(branches[i].flag);
        need<QzSprite>(name + "_bg")->setGrayEnabled(branches[i].flag, true);
        onTap(name + "_bg", [this, i] { onBranchClick(i); });
    }
    need<Node>("story_branches_layer")->setVisible(true);
}

void Dialogue::onBranchClick(int option)
{
    if (messageIndex_ < 0) return;
    DialogueBranch& branch = messages_[messageIndex_].branches[option];
    if (branch.flag) return Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById("6110"));
    branch.flag = true;
    messageIndex_ = indexOf(branch.targetStep);
    need<Node>("story_branches_layer")->setVisible(false);
    showNextMessage();
}
