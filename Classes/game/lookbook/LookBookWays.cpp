#include "Classes/game/lookbook/LookBookWays.h"

#include "Classes/common/Pending.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "gxlib/GXEditBox.h"

bool hasFreeLookSlot()
{
    const GameManager* game = GameManager::getInstance();
    return game->lookbookLogCount < game->lookbookLogLimit;
}

void showLookBookSlotLimitDialog(PBase* scene, int zOrder)
{
    if (hasFreeLookSlot()) return;
    const auto leadTo = [scene, zOrder](void (*open)(PBase*, int)) {
        return [=](TipDialog* dialog) {
            dialog->closeDialog();
            open(scene, zOrder);
        };
    };
    const auto deletePosts = leadTo(pending::showLookBookDeleteDialog);
    PopupDialog* popup = GameManager::getInstance()->lookbookLogLimit >= MostLookSlots
                             ? CommonGameDialog::createCommonTipsDialog(1121, scene, {}, deletePosts)
                             : CommonGameDialog::createCommonTipsDialog(2105, scene, deletePosts,
                                                                        leadTo(pending::showLookBookSlotBuyDialog));
    if (!popup) return;
    popup->setButtonEvent(3, [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); });
    popup->show(scene, zOrder);
}

bool canMakeLooks() { return sceneRow(GameNumber::LookBookEdit).create != nullptr; }

void startNewLook(PBase* scene, int skin, int cardTemplateId)
{
    constexpr int ForLookBook = 999;
    RoomCommand* command = RoomCommand::create({.taskId = ForLookBook, .clothesSet = ClothesSet::getDefaultSet(skin)});
    command->cardValue2 = cardTemplateId;
    scene->openScene(GameNumber::FreeDressRoom, command, true);
}

bool areLookBookEventsOff() { return valueOr(GameManager::getInstance()->functionSwitches, "lb_spont_atv") != 0; }

void writeWrapped(QzLayer* placeholder)
{
    UILabelHelper::reloadWrappedLabel(placeholder, TextHelper::translateEntryById(placeholder->getUserString()))
        ->setHAlign(HAlign::Center);
}

gxlib::GXEditBox* putEditBox(QzLayer* placeholder, int maxLength)
{
    using Box = gxlib::GXEditBox;
    constexpr int FontStyle = 1059;
    const UILabelTemplate& style = UILabelTemplate::get(UILabelHelper::getLabelFontId(placeholder));
    Box* box = Box::create(placeholder->contentSize(), nullptr);
    box->setName("edit_box");
    box->setFont(UILabelTemplate::get(FontStyle).font, static_cast<int>(style.fontSize));
    box->setFontColor(TextHelper::convertStringToColor4B(style.fontColor));
    box->setLabelDisplayWidth(placeholder->contentSize().width);
    box->setMaxLength(maxLength);
    box->setInputFlag(Box::InputFlag::Sensitive);
    box->setInputMode(Box::InputMode::SingleLine);
    box->setReturnType(Box::KeyboardReturnType::Done);
    box->useAnchor(placeholder->anchor());
    box->setPosition(placeholder->position());
    placeholder->parent()->addChild(box, placeholder->zOrder() + 1);
    return box;
}

void Refusals::tell(PBase* scene, int code) const
{
    if (onFailed && onFailed(code)) return;
    const bool isPlain = plain.contains(code) || error == GameErrorCode{};
    const std::string textId = valueOr(plain, code, valueOr(texts, code, otherwise));
    if (textId.empty()) return;
    const std::string text = TextHelper::translateEntryById(textId);
    isPlain ? scene->showTextTip(text) : scene->showTextTipByErrorCode(text, error, code);
}

ReplyCallback awaitReply(PBase* scene, Refusals refusals, std::function<void(const Json&)> onSuccess)
{
    scene->showCoverLayer(true);
    return scene->whileShown([=](int code, const Json* data) {
        scene->hideCoverLayer();
        if (code == ReplyCode::Success && data)
            onSuccess(*data);
        else
            refusals.tell(scene, code);
    });
}
