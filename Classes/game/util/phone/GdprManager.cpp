/*
 * Keeps the consent state and three switches in memory and writes each change through to
 * UserDefaults. State and switches are set apart from each other: neither setter touches what the
 * other keeps. The region is asked over HTTP, and its answer goes to the callback without changing
 * the state.
 */
#include "Classes/game/util/phone/GdprManager.h"

#include "config/Settings.h"
#include "engine/data/UserDefaults.h"
#include "engine/platform/Http.h"

#include <charconv>

using namespace engine;

namespace {

constexpr char StateKey[] = "UserGdprState";
std::string switchKey(int function) { return "UserGdprFunc" + std::to_string(function); }

// A page of a network that wants a login first also comes with status 200, but begins with no number.
int answerIn(const HttpResponse& response)
{
    std::string_view body = response.body;
    // A body of blanks alone gives npos, which min() cuts to the size. The rest is then empty and
    // the answer stays -1, while "\n1" gives 1.
    body.remove_prefix(std::min(body.find_first_not_of(" \t\r\n"), body.size()));
    int answer = -1;
    if (response.status == 200) std::from_chars(body.data(), body.data() + body.size(), answer);
    return answer;
}

} // namespace

GdprManager::GdprManager() : state_(GdprState(UserDefaults::getInt(StateKey)))
{
    // Stored switches count only in the state Chosen, and one never stored counts as on.
    for (int i = 0; i < 3; ++i) open_[i] = state_ != GdprState::Chosen || UserDefaults::getBool(switchKey(i), true);
}

bool GdprManager::functionIsOpen(GdprFunction function) const
{
    const auto number = static_cast<std::size_t>(function);
    // A negative number becomes a huge one by the cast, so it fails the range check, too.
    return number < open_.size() && open_[number];
}

void GdprManager::setGdprState(GdprState state)
{
    state_ = state;
    UserDefaults::setInt(StateKey, static_cast<int>(state));
}

void GdprManager::setFunctionIsOpen(GdprFunction function, bool open)
{
    const int number = static_cast<int>(function);
    // at() throws for a number out of range, before anything is stored.
    open_.at(number) = open;
    UserDefaults::setBool(switchKey(number), open);
}

void GdprManager::functionAllOpen()
{
    for (int i = 0; i < 3; ++i) setFunctionIsOpen(GdprFunction(i), true);
}

void GdprManager::saveToUserDefault() { UserDefaults::flush(); }

void GdprManager::getUserStateToServer(std::function<void(int)> callback)
{
    auto* request = create<HttpRequest>(settings().addresses.regionService + "/iseu", std::string(),
                                        [callback = std::move(callback)](const HttpResponse& response) {
                                            if (callback) callback(answerIn(response));
                                        });
    request->setPatience(10); // the map is covered meanwhile
    Http::get().send(request);
}
