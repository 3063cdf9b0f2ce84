#pragma once

// The player tries frames on her portrait, and wears one or learns where to get it.
namespace AvatarFrameSettingDialog {

// On the scene on stage.
void showView();

} // namespace AvatarFrameSettingDialog
