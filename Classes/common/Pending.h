#pragma once

// What scenes ask parts of the game to do that aren't there yet: nothing happens. Whoever builds such a part puts its
// own calls in the place of these. Questions go to GameQuestions.
class TipDialog;

namespace pending {

// The player's items and the state that the server sent.
inline void changeItemCount(int, int) {}
inline int ratingState() { return 0; }
inline void setRatingState(int) {}
inline void forgetFirstAttempt() {}
inline void askForLoadingPictures() {}

// The server's clock and client.
inline void checkUserSession(bool) {}
inline void dropRequests() {}
inline void dropUrgentRequests() {}

// Everything that belongs to one account: server clock, daily goals, items, game state, purchases, achievements,
// friends, social network, downloads, versions. In this order.
inline void forgetAccount() {}

// Guides and dialogs.
inline void completeGuideStep() {}
inline void closeDialog(TipDialog*) {}

// Purchases.
inline void syncPurchases() {}
inline void buyLastFreeOffer() {}

} // namespace pending
