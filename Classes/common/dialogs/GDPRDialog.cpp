/*
 * Asks the player for consent on four pages of one layout, with one page visible at a time. The
 * switches change open_ alone; saveChoices() hands the three values to GdprManager, stores them
 * and closes, and acceptAll() takes the same path after turning everything on. Leaving by another
 * button keeps the stored consent as it was. openGDPRDialog() picks the first page and wraps the
 * dialog in a ZvModalDialog, whose closing runs the caller's callback.
 */
#include "Classes/common/dialogs/GDPRDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/graphics/View.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/ZvModalDialog.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr int DialogZ = 2500;
constexpr uint8_t MaskOpacity = 127;

// Indexed by GDPRPageType, so the order must match that enum: Entry is 3 and shows "fourth". The
// strings are node names and are looked up exactly as spelled here.
constexpr const char* pageNames[] = {"first", "secend", "third", "fourth"};
// The functions by the rows of their switches.
constexpr GdprFunction rows[] = {GdprFunction::Analytics, GdprFunction::Advertising, GdprFunction::Stored};

class GDPRDialog : public QzLayer, public Screen {
public:
    bool init()
    {
        layout_ = QzLayerJson::create("game/json/UI/System/gdpr/gdpr.json");
        if (!QzLayer::init() || !layout_) return false;
        addChild(layout_);
        setContentSize(layout_->contentSize());
        useAnchor(0.5f, 0.5f);
        setPosition(View::get().visibleSize().width / 2, View::get().visibleSize().height / 2);
        showLayoutTexts();
        // Has to follow showLayoutTexts(), which creates the labels that this looks for.
        wrapTexts();

        onButton("first_1_btn", withSound([this] { acceptAll(); }));
        onButton("first_2_btn", withSound([this] { showPage(GDPRPageType::Details); }));
        onButton("secend_1_btn", withSound([this] { acceptAll(); }));
        onButton("secend_2_btn", withSound([this] { showPage(GDPRPageType::Switches); }));
        onButton("third_accept_btn", withSound([this] { saveChoices(); }));
        // The state is read at the tap, not when the dialog is built. While it is Undecided, back
        // leads to Details, otherwise to Entry.
        onButton("third_back_btn",
                 withSound([this] { showPage(isFirstTime() ? GDPRPageType::Details : GDPRPageType::Entry); }));
        onButton("fourth_1_btn", withSound([this] { showPage(GDPRPageType::Switches); }));
        onButton("fourth_2_btn", withSound([this] { close(); }));
        for (int row = 0; row < 3; ++row) initSwitch(row);
        return true;
    }

    void showPage(GDPRPageType page)
    {
        for (int i = 0; i < 4; ++i) need<QzLayer>(pageNames[i])->setVisible(i == static_cast<int>(page));
    }

private:
    QzLayerJson* screenLayout() const override { return layout_; }
    static bool isFirstTime() { return GdprManager::getInstance()->getGdprState() == GdprState::Undecided; }

    void wrapTexts()
    {
        for (int i = 0; i < layout_->getSubNodeCount(); ++i) {
            const Node* place = layout_->getSubNodeByIndex(i);
            // The cast gives null for a place without a label, which is then passed over.
            if (auto* label = dynamic_cast<Label*>(place->userObject()))
                TextHelper::setLabelDisplayWidth(label, place->contentSize().width);
        }
    }

    void initSwitch(int row)
    {
        // Starting from the stored consent means that saving an untouched switch writes back the
        // value it had.
        open_[row] = GdprManager::getInstance()->functionIsOpen(rows[row]);
        const std::string name = "third_" + std::to_string(row + 1) + "_btn";
        need<QzSprite>(name)->noClickMoveEffect();
        // Takes the row and the name by value, because the tap handler keeps a copy that outlives
        // this call.
        const auto show = [this, row, name] {
            const std::string state = open_[row] ? "on" : "off";
            need<QzSprite>(name)->loadSpriteTexture("game/ui/system/settings/gdpr_" + state + ".png");
        };
        onTap(name, [this, row, show] {
            open_[row] = !open_[row];
            show();
        });
        // Brings the picture in line with the stored value before the first tap.
        show();
    }

    void acceptAll()
    {
        open_ = {true, true, true};
        saveChoices();
    }

    void saveChoices()
    {
        GdprManager* consent = GdprManager::getInstance();
        for (int row = 0; row < 3; ++row) consent->setFunctionIsOpen(rows[row], open_[row]);
        const bool all = open_[0] && open_[1] && open_[2];
        // One switch that is off is enough for Chosen: on, off, on gives Chosen, and three times
        // on gives AllAccepted. Both end the Undecided state that isFirstTime() asks about.
        consent->setGdprState(all ? GdprState::AllAccepted : GdprState::Chosen);
        consent->saveToUserDefault();
        close();
    }

    void close()
    {
        // Closing goes through the host, so that its close callback runs. Without such a parent
        // nothing happens.
        if (auto* host = dynamic_cast<ZvModalDialog*>(parent())) host->close();
    }

    QzLayerJson* layout_ = nullptr; // child
    std::array<bool, 3> open_{};    // by row; saved when the player says so
};

} // namespace

void openGDPRDialog(PBase* scene, GDPRPageType page, std::function<void()> closed)
{
    auto* dialog = create<GDPRDialog>();
    if (!dialog) return;
    // The layout's pages are shown or hidden here, before the dialog reaches the scene.
    dialog->showPage(page);
    auto* host = ZvModalDialog::create(dialog, true);
    scene->addChild(host, DialogZ);
    host->setMaskOpacity(MaskOpacity);
    host->setKeyEscapeClose(false);                                                   // the back key is no answer
    if (page != GDPRPageType::First) host->addChild(ZvToolbar::createBackKey([] {})); // nor is it for what lies below
    // Set before show(), so the callback is in place for whichever way the dialog closes.
    host->setOnDialogClose([closed = std::move(closed)](ZvModalDialog*) {
        AudioHelper::getInstance()->playGameEffect("Common:close");
        if (closed) closed();
    });
    AudioHelper::getInstance()->playGameEffect("Common:popup");
    host->show(ZvModalDialog::BackOut);
}
