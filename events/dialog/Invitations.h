#pragma once

#include <functional>
#include <string>

class QzSprite;
struct ActivityTemplate;

// The event in which players call friends back with a code. What the server tells is kept in ActivityData. Callbacks
// also run when the page has gone: wrap them in whileShown().
namespace invitations {

// Those who have entered her code; who still has a present for her comes first. `onAnswered` also follows a failure.
void askForFriends(int activityId, std::function<void()> onAnswered);
void claimForFriend(int activityId, int friendCode, std::function<void()> onBooked);
// Once a day, after she has shared.
void claimForShare(int activityId, std::function<void()> onBooked);

std::string ownCode();
// Her code with the dates and rules of the event, as large as the screen. Null when it can't be made.
QzSprite* createPicture(const ActivityTemplate& event);

} // namespace invitations
