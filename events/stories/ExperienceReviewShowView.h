#pragma once

#include <string>

class PBase;

// For analytics, the steps of the review.
enum class ReviewStep { Locked = 1, Ready = 2, ToMap = 3, Started = 4, FirstPage = 5, Claimed = 10 };
void trackReview(int activityId, ReviewStep step, const std::string& extra = {});

namespace ExperienceReviewShowView {
// The five pages of the figures that ActivityModel holds, over the scene.
void showView(int activityId, PBase* owner);
} // namespace ExperienceReviewShowView
