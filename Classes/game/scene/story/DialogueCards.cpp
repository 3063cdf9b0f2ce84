/*
 * Fills the story layout for three kinds of line: letters, profile cards and choices. The methods
 * write a line's texts into named places and then let them appear. A letter leads to the next line
 * when its Envelope has closed, and a choice does so after onBranchClick has moved messageIndex_.
 * A profile card starts no next line itself; it only holds profileCardPending_ for a moment.
 */
#include "Classes/game/scene/story/Dialogue.h"

#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Story.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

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
    writeLines(need<QzLayer>("title_layer"), line.letterTitle);
    writeLines(need<QzLayer>("text_layer"), line.text);
    writeLines(need<QzLayer>("name_layer"), line.letterName);
    // Comes after the texts, because Envelope::init makes transparent the labels that it finds in
    // the layer. They begin to appear one second after the letter starts to open, and take 0.5
    // seconds.
    envelope_ = engine::create<Envelope>(need<Node>("letter_layer"), 0.5f, [this] { showNextMessage(); });
    playPlayerSound(line.soundId);
    sceneJson()->setEnabled(true, false);
}

// --- profile cards ---

void Dialogue::initProfileCard(const DialogueMessage& line)
{
    const CharacterProfileTemplate* character = CharacterProfileTemplate::find(line.character);
    if (!character) return;
    write("profile_name_label", character->name);
    // A place with a user object already has its heading, so a second card adds no second label.
    for (const char* heading : {"profile_pro_label", "profile_more_label"})
        if (auto* place = need<QzLayer>(heading); !place->userObject()) UILabelHelper::createLabel(place);
    writeLines(need<QzLayer>("profile_pro_content_label"), character->pro);
    writeLines(need<QzLayer>("profile_more_content_label"), character->more);

    // The companions stand in the middle, and the card above them.
    Vec2 place = profileCardPlace_;
    // Starts from the stored place each time, so the height doesn't add up from card to card. If
    // both companions are visible, the later one in this list decides.
    for (const char* companion : {"pet", "lancelot"})
        if (const auto* shown = need<QzSprite>(companion); shown->isVisible()) place.y = shown->boundingBox().top();
    auto* card = need<QzLayer>("profile_card_layer");
    card->setPosition(place);
    profileCardPending_ = true;
    // The card shows after 0.6 seconds and stays pending for another 0.7, 1.3 in all. The tag lets
    // hideProfileCard cancel this.
    card->runAction(act::sequence({act::delay(0.6f), act::show(), act::delay(0.7f),
                                   act::call([this] { profileCardPending_ = false; })})
                        ->setTag(CardAction));
}

void Dialogue::hideProfileCard()
{
    auto* card = need<QzLayer>("profile_card_layer");
    // Without this, a card hidden within its first 0.6 seconds would still be shown by the waiting
    // action.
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
        // With two branches the third place is hidden; a fourth branch would not be shown.
        const bool isOffered = i < static_cast<int>(branches.size());
        need<Node>(name + "_layer")->setVisible(isOffered);
        if (!isOffered) continue;
        write(name + "_label", branches[i].text);
        need<Node>(name + "_complete")->setVisible(branches[i].flag);
        need<QzSprite>(name + "_bg")->setGrayEnabled(branches[i].flag);
        // Branches already taken get a handler too, so that a tap on them can show the tip.
        onTap(name + "_bg", [this, i] { onBranchClick(i); });
    }
    need<Node>("story_branches_layer")->setVisible(true);
}

void Dialogue::onBranchClick(int option)
{
    // A negative index stands for no line, and must not reach messages_.
    if (messageIndex_ < 0) return;
    DialogueBranch& branch = messages_[messageIndex_].branches[option];
    if (branch.flag) return Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById("6110"));
    // Written into messages_ itself, so the branch is grey and marked when the story returns to
    // this line.
    branch.flag = true;
    messageIndex_ = indexOf(branch.targetStep);
    need<Node>("story_branches_layer")->setVisible(false);
    showNextMessage();
}
