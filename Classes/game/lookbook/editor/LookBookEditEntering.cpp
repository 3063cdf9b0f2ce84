/*
 * Turns the command that the editor was entered with into a picture on the stage, and the stage
 * back into a command. compositionFor builds the picture from a noted view or, without one, from
 * an outfit and a background; executeEnterCommand copies the command's ids, loads the stage and
 * then fills the lists that read from it. composition gathers the present state, which
 * updateEnterCommand notes in the scene's top entry. Own models have keys from FirstModel
 * downwards; a partner's models and other items lie above it.
 */
#include "Classes/game/lookbook/editor/LookBookEdit.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/wardrobe/BuyItemDialog.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/core/Events.h"
#include "gxlib/GXEditBox.h"

// However the editor is entered, its stage is one composition that is put together first and then loaded.
namespace {

using Composition = LookBookComposition;

using enum LookBookEditFields::EnterMode;

bool hasModel(const Composition& view, int key) { return view.nodes.contains(key) && view.modelOutfits.contains(key); }
// Passing this also means that nodes.at(key) and modelOutfits.at(key) find something.
bool isOwnModel(const Composition& view, int key) { return key <= Composition::FirstModel && hasModel(view, key); }

// None unless the player's first model is in it.
std::optional<Composition> read(const std::string& text)
{
    auto view = Composition::fromEscaped(text);
    return view && hasModel(*view, Composition::FirstModel) ? view : std::nullopt;
}

// Of the other post only its owner's models come along, and they face the other way.
void addPartners(Composition& view, const Composition& other)
{
    int partnerKey = Composition::FirstPartnerModel;
    for (const auto& [key, outfit] : other.modelOutfits) {
        // Once LastPartnerModel is used, further models are left out. isOwnModel also skips a
        // partner whom the other post had borrowed itself, and it guards the at() below.
        if (!isOwnModel(other, key) || partnerKey > Composition::LastPartnerModel) continue;
        LookBookLogNodeInfo& partner = view.nodes[partnerKey] = other.nodes.at(key);
        partner.id = partnerKey;
        partner.flipX = true;
        view.modelOutfits[partnerKey++] = outfit;
    }
}

} // namespace

LookBookComposition LookBookEdit::compositionFor(const LookBookEditFields& command) const
{
    // Only these two ways in carry an outfit for a model of the noted view; otherwise the view
    // keeps its own outfits and background.
    const bool bringsOutfit = command.enterMode == FromFreeRoom || command.enterMode == FromDressingRoom;
    Composition view;
    if (auto noted = read(command.view)) {
        view = std::move(*noted);
        // If the model has gone from the view, the outfit is dropped, as an entry in modelOutfits
        // alone would have no node.
        if (bringsOutfit && hasModel(view, command.modelKey)) view.modelOutfits[command.modelKey] = command.outfit;
        if (bringsOutfit) view.backgroundId = command.backgroundId;
    } else {
        // Without a readable view the picture starts with a single model, in the outfit that came
        // along or else in the player's own set.
        const bool hasOutfit = !command.outfit.clothesMap().empty();
        view.nodes[Composition::FirstModel] = {.id = Composition::FirstModel, .position = stage_.modelPlace()};
        view.modelOutfits[Composition::FirstModel] =
            hasOutfit ? command.outfit : GameManager::getInstance()->playerData.getClothesSet();
        view.backgroundId = command.backgroundId;
    }
    if (!ItemDataManager::getInstance()->getRoomBgById(view.backgroundId))
        view.backgroundId = RoomBase::DefaultBackground;
    if (command.enterMode != ForGroupPhoto) return view;

    // The noted picture may be a group photo already, so its partner has to go before the other
    // post's models take the same keys. If otherView can't be read, it becomes a group photo
    // without partners.
    view = view.withoutPartner();
    view.cards.clear();
    view.type = Composition::GroupPhoto;
    if (const auto other = Composition::fromEscaped(command.otherView)) addPartners(view, *other);
    return view;
}

void LookBookEdit::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<LookBookEditCommand>(enterCommand());
    const Composition view = compositionFor(*command);
    // Needed before the card template is set below; composition() later writes it back as the
    // type.
    isGroupPhoto_ = view.type == Composition::GroupPhoto;
    coOwnerId_ = command->otherUserId;
    partnerPost_ = command->otherLogKey;
    eventId_ = command->eventId;
    isTemplateFromEntry_ = command->cardTemplateId > 0;

    stage_.load(view);
    if (command->enterMode == ForGroupPhoto) stage_.stepAside();
    // A noted view has its cards in it, so the template counts only for a picture begun afresh.
    if (command->view.empty() && !isGroupPhoto_) stage_.setCardTemplate(command->cardTemplateId);
    showBackground(backgroundId_ = entryBackgroundId_ = view.backgroundId);
    textBox_->setText(view.text);
    createModelScrollLayer();
    select(stage_.find(command->modelKey));
    setState(State::Editing);

    offerUnownedBackground();
    // Above 0 when updateEnterCommand noted an open offer because money was short; she finds that
    // offer open again.
    if (command->panelBackgroundId > 0) showBuyBgEntryLayer(command->panelBackgroundId);
}

// A contest lends its background, but not for posts.
void LookBookEdit::offerUnownedBackground()
{
    const SceneEntry* below = SceneManager::getInstance()->lastEntry();
    if (!below || below->number() != GameNumber::ContestRoom) return;
    if (owns(backgroundId_)) return;
    const auto giveBack = [this](bool isBought) {
        if (!isBought) showBackground(backgroundId_ = entryBackgroundId_ = RoomBase::DefaultBackground);
    };
    if (auto* offer = BuyItemDialog::createByItemId(backgroundId_, this, giveBack)) offer->show(this);
}

void LookBookEdit::onEnter()
{
    PBase::onEnter();
    listen("EVENT_SELECTGREETINGCARDTEMP", [this](Event& event) {
        // Cleared even when she picks the template that is there already, because
        // leaveAfterPublishing reports whether the template came with the entry.
        isTemplateFromEntry_ = false;
        const int templateId = event.valueOr(0);
        if (templateId == stage_.cardTemplateId()) return;
        stage_.setCardTemplate(templateId);
        refreshControls();
    });
}

LookBookComposition LookBookEdit::composition() const
{
    const Vec2 corner = selectRectLayer(rectType_)->position();
    Composition view{.backgroundId = backgroundId_,
                     .type = isGroupPhoto_ ? Composition::GroupPhoto : Composition::OwnPost,
                     .text = textBox_->getText(),
                     .rectType = rectType_,
                     .rectX = corner.x,
                     .rectY = corner.y,
                     .originKey = partnerPost_};
    stage_.saveTo(view);
    return view;
}

void LookBookEdit::updateEnterCommand(int hint)
{
    constexpr int MoneyIsShort = 1050;
    // FromOwnNotes neither brings an outfit nor starts a group photo anew, so compositionFor takes
    // this view as it is, partner and type included. The background needs no field of its own,
    // since it travels in the view.
    auto* command = LookBookEditCommand::create({.enterMode = FromOwnNotes,
                                                 .view = composition().toEscaped(),
                                                 .otherUserId = coOwnerId_,
                                                 .panelBackgroundId = hint == MoneyIsShort ? offeredBackgroundId_ : 0,
                                                 .eventId = eventId_,
                                                 .cardTemplateId = stage_.cardTemplateId(),
                                                 .otherLogKey = partnerPost_,
                                                 .modelKey = selectedModelKey_});
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), command);
}

// They come in before all that stays.
void LookBookEdit::changeModelViewByLogString(const std::string& text)
{
    const std::optional<Composition> chosen = read(text);
    if (!chosen) return;
    Composition view = composition();
    // Held as a key, because the stage is loaded anew and the item has to be looked up again. Own
    // models are about to be exchanged, so they give 0.
    const int kept = selected_ && selected_->getItemId() > Composition::FirstModel ? selected_->getItemId() : 0;
    // Counted before the own models are taken out. With 6 nodes on the stage, a chosen model with
    // zOrder 2 comes in at 8.
    const int inFront = static_cast<int>(view.nodes.size());
    std::erase_if(view.nodes, [](const auto& node) { return node.first <= Composition::FirstModel; });
    for (const auto& [key, outfit] : chosen->modelOutfits) {
        if (!isOwnModel(*chosen, key)) continue;
        view.modelOutfits[key] = outfit;
        (view.nodes[key] = chosen->nodes.at(key)).zOrder += inFront;
    }
    stage_.load(view);
    stage_.stepAside();
    selectedModelKey_ = Composition::FirstModel;
    createModelScrollLayer();
    select(stage_.find(kept));
}
