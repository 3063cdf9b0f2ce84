#pragma once

#include <functional>
#include <string>

// Name and looks of the player. The callbacks come when the server has agreed and the change is booked.
namespace profile {

// In diamonds; the first change is free.
int nicknamePrice();
// The id of the text that says what is wrong with it; null for a good one.
const char* objectionTo(const std::string& nickname);
void changeNickname(const std::string& nickname, std::function<void()> onChanged);

void changeLooks(int skin, int makeup, int hair, int dress, std::function<void()> onChanged);

} // namespace profile
