#pragma once

class PBase;
class TipDialog;

// Lets the player choose the card template of a post, beginning with this one. Confirming raises
// "EVENT_SELECTGREETINGCARDTEMP" with its id, 0 for none.
TipDialog* showGreetingCardTempDialog(PBase* scene, int templateId);
