/*
 * Times showing a dialog, stepping one frame and removing it, against the 16.7 ms of a frame at 60
 * a second.
 */
#include "Classes/common/dialogs/TipDialog.h"
#include "benches/Bench.h"
#include "framework/nodes/ZvModalDialog.h"
#include "tests/support/Player.h"

BENCH(dialogs)
{
    Player player;
    const auto open = [&] {
        TipDialog* dialog = TipDialog::create("game/json/UI/System/gdpr/gdpr.json", nullptr);
        dialog->show(player.scene(), TipDialog::ZOrder, true, 127, 2, false);
        player.step();
        // Without this the dialogs would pile up from run to run.
        dialog->getTipModalDialog()->removeFromParent();
    };
    open(); // brings the pictures
    milliseconds("Opening a dialog with 50 nodes", 1000 / 60., open);
}
