#pragma once

#include <vector>

class PBase;

// Up to five tags for a post, beginning with these. In the editor, confirming makes them the tags of its post.
namespace LookBookChooseTagDialog {
void showView(PBase* scene, const std::vector<int>& chosenTags);
}

// The tags that describe the player. Closing keeps a change and raises "EVENT_CHANGELOOKBOOKTAG"; a tap on one of hers
// closes it and raises "EVENT_SELECTLOOKBOOKTAG" with that tag (int).
namespace LookBookTagDialog {
void showView(PBase* scene);
}
