#pragma once

#include <string>

class PBase;
class TipDialog;
struct LBEventDraft;

// Sets the model's order of the running events, and then sends "EVENT_LBEVENT_REFRESDHPORCESSINGEVENT".
void showLBEventSortView(PBase* scene);

// The prizes of a tier.
void showLBEventRankAwardView(PBase* scene, int tier);

// What is confirmed there comes as "EVENT_LBEVENT_SELECTSTYLEANDTAG", with a std::string like "A1,D2;Garden".
enum class LBEventTab { Styles = 1, Tags = 2 };
void showLBEventStyleTagView(PBase* scene, LBEventTab tab, const std::string& style, const std::string& tag);

// The event as it will be. It sends the request and stays open: whoever hears the answer closes it.
TipDialog* showLBEventSponsorConfirmView(PBase* scene, const LBEventDraft& draft);
