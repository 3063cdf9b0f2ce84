#pragma once

class PBase;

namespace EnvelopeAniView {
// The letter with which the orders begin.
void showView(PBase* scene);
} // namespace EnvelopeAniView
