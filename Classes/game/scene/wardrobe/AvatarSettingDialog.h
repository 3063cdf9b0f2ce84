#pragma once

class ClothesSet;
class PBase;

// Shows the player the portrait that others see from now on.
void openAvatarSettingDialog(PBase* scene, const ClothesSet& outfit);
