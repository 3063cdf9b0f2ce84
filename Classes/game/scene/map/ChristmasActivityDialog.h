#pragma once

class PBase;
class TipDialog;

// Announces the season's event, with one of three pages.
TipDialog* openChristmasActivityDialog(PBase* scene, int page);
