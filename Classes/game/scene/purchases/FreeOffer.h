#pragma once

class PBase;

// Plays the video that earns a free offer, after asking for the player's consent to advertising if she hasn't given it.
// The scene claims the offer when the video has been watched. False, and she is told, when no video is ready.
bool watchVideoForOffer(PBase* scene, int offerId);
