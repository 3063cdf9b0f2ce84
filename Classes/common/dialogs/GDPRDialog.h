#pragma once

#include <functional>

class PBase;

enum class GDPRPageType { First, Details, Switches, Entry };

// The player gives or changes the consent that GdprManager keeps. New players begin at the first notice, everybody else
// at the entry. `closed` comes however the dialog ends; what wasn't saved by then is forgotten.
void openGDPRDialog(PBase* scene, GDPRPageType page, std::function<void()> closed = {});
