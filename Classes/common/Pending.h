#pragma once

#include <functional>

namespace engine {
class Json;
}
class TipDialog;

// What scenes ask parts of the game to do that aren't there yet: nothing happens. Whoever builds such a part puts its
// own calls in the place of these. Questions go to GameQuestions.
namespace pending {

// The player's items and the state that the server sent.
inline void changeItemCount(int, int) {}
inline int ratingState() { return 0; }
inline void setRatingState(int) {}
inline void forgetFirstAttempt() {}
inline int sharesToday() { return 0; }
// For the day, for tasks, and for the events that count shares.
inline void countShare() {}
// Of friends and contests, until the server has answered.
inline void askForLoadingPictures() {}
// Those of the social network, with what is known of their levels.
inline void forgetSocialFriends() {}

// The server's clock and client.
inline void checkUserSession(bool) {}
inline void dropRequests() {}
inline void dropUrgentRequests() {}
inline void reportShare(int, const std::function<void(int, const engine::Json*)>&) {}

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
