#include "Classes/game/util/net/Attempts.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

using namespace engine;

namespace {

constexpr int UnknownPath = 9001;
constexpr float Patience = 4; // a dead line keeps her waiting hardly longer

// A success that can't be booked. The caller hears Failed; the line is in order.
constexpr int Incomplete = -1004;

int tellFailure(int code, bool isAuto = false)
{
    return code == Incomplete ? ReplyCode::Failed : NetworkHelper::tellFailure(code, isAuto);
}

int today() { return ScheduleManager::getInstance()->getPrevDailyUpdateTime(); }

std::string identityOf(const Attempts::Request& request)
{
    ValueMap parameters = request.parameters;
    parameters.erase("stamina");
    for (const std::string& name : StringUtils4Me::split(request.options.unsteady, ' ')) parameters.erase(name);
    return request.path + NetworkHelper::printVariantValue(Value(std::move(parameters)));
}

} // namespace

ReplyCallback alsoLate(ReplyCallback::Function reply)
{
    return {reply, {.book = [reply](const Json& data) { reply(ReplyCode::Success, &data); }}};
}

ReplyCallback withoutBooking(ReplyCallback::Function reply)
{
    return {std::move(reply), {.book = [](const Json&) {}}};
}

bool Attempts::Attempt::isWhole(int code, const Json* data) const
{
    return code != ReplyCode::Success || !late || !late->isWhole || late->isWhole(*data);
}

void Attempts::make(Request request, ReplyCallback reply)
{
    const std::string identity = identityOf(request);
    const bool isBackground = request.isAuto || request.options.zeroTimestamp;
    auto attempt = findSame(identity, reply.late.get());
    const bool isUnderWay = attempt != attempts_.end() && attempt->isWanted;
    if (isUnderWay && isBackground && !attempt->isBackground) return;
    if (attempt == attempts_.end()) attempt = attempts_.insert(attempt, {.identity = identity});
    attempt->late = reply.late;
    attempt->reply = static_cast<ReplyCallback::Function&&>(reply); // an empty one stays empty
    attempt->isBackground = isBackground;
    if (isUnderWay) return;

    attempt->request = std::move(request);
    attempt->isWanted = true;
    if (attempt->request.options.showCoverLayer) Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    if (isBackground) return send(*attempt);
    if (attempt->state != State::Open) attempt->state = State::Waits;
    proceed();
}

Attempts::List::iterator Attempts::find(const std::string& id)
{
    return std::ranges::find(attempts_, id, &Attempt::id);
}

Attempts::List::iterator Attempts::findSame(const std::string& identity, const LateAnswer* late)
{
    return std::ranges::find_if(attempts_, [&](const Attempt& known) {
        if (known.identity != identity) return false;
        if (!known.request.options.isEarned || known.state != State::Open) return true;
        return late && known.late && late->deed && late->deed == known.late->deed;
    });
}

bool Attempts::isAny(State state) const
{
    return std::ranges::find(attempts_, state, &Attempt::state) != attempts_.end();
}

// --- the request itself ---

void Attempts::send(Attempt& attempt)
{
    const int day = today();
    const bool isRepeated = !attempt.id.empty() && (attempt.day == day || attempt.state == State::Open);
    if (!isRepeated) {
        attempt.id = PBase::getTransactionId();
        attempt.day = day;
    }
    attempt.state = State::Sent;

    const auto& [path, parameters, options, isAuto] = attempt.request;
    ValueMap all = parameters;
    all.emplace("tranid", attempt.id);
    if (options.addRepeat) all.emplace("repeat", int{isRepeated});
    NetworkDataHelper::transmit(
        path, std::move(all), [id = attempt.id](int code, const Json* data) { getInstance()->onReply(id, code, data); },
        options, {.isAuto = isAuto, .outlivesScene = true, .failsUntold = true});
}

void Attempts::onReply(const std::string& id, int code, const Json* data)
{
    const auto attempt = find(id);
    if (attempt == attempts_.end()) return;
    if (!attempt->isWhole(code, data)) code = Incomplete;
    if (!ReplyCode::isFailure(code) && code != Incomplete) {
        // What the server has counted on another day isn't what the models count now.
        if (attempt->day != today()) needsSave_ = true;
        return finish(attempt, code, data);
    }
    if (!attempt->isBackground) return ask(*attempt, code);
    attempt->state = State::Unanswered;
    fail(attempt, code);
}

// --- what became of it ---

void Attempts::ask(Attempt& attempt, int failure)
{
    attempt.state = State::Asked;
    NetworkDataHelper::transmit(
        "/gettransaction", {{"id", attempt.id}, {"path", attempt.request.path}},
        [id = attempt.id, failure](int code, const Json* data) { getInstance()->onFate(id, failure, code, data); },
        {.addUserCode = true, .addStamina = true, .addToken = true},
        {.isAuto = true, .failsUntold = true, .patience = Patience});
}

void Attempts::onFate(const std::string& id, int failure, int code, const Json* data)
{
    const auto attempt = find(id);
    if (attempt == attempts_.end()) return;
    if (code == UnknownPath || code == ReplyCode::NoSuchPath) {
        attempt->state = attempt->isWanted && !failure ? State::Waits : State::Unanswered;
        if (failure) fail(attempt, failure);
        return getInstance()->proceed();
    }
    if (code != ReplyCode::Success) {
        attempt->state = State::Open;
        if (failure) fail(attempt, failure);
        return getInstance()->failWaiting(ReplyCode::isFailure(code) ? code : ReplyCode::Failed);
    }
    if (const Json* answer = data->find("answer")) return onAnswer(attempt, *answer);

    const bool neverCame = data->getInt("known") == 1;
    if (!neverCame) needsSave_ = true;
    if (neverCame && attempt->isWanted && !failure) {
        attempt->id.clear();
        attempt->state = State::Waits;
        return proceed();
    }
    finish(attempt, failure ? failure : ReplyCode::Failed);
}

void Attempts::onAnswer(List::iterator attempt, const Json& answer)
{
    const int code = answer.getInt("rt", ReplyCode::Failed);
    const bool isReadable = code != ReplyCode::Failed && attempt->isWhole(code, &answer);
    if (!isReadable || attempt->day != today()) needsSave_ = true;
    if (attempt->isWanted) return finish(attempt, isReadable ? code : Incomplete, isReadable ? &answer : nullptr);

    List booked;
    booked.splice(booked.end(), attempts_, attempt);
    hasBooked_ = true;
    const auto& late = booked.front().late;
    if (isReadable && code == ReplyCode::Success && late && late->book)
        late->book(answer);
    else
        needsSave_ = true;
    proceed();
}

// --- before the next ---

void Attempts::proceed()
{
    if (readsSave_ || isAny(State::Asked)) return;
    const bool isSomebodyWaiting = std::ranges::any_of(attempts_, [](const Attempt& attempt) {
        return attempt.isWanted && (attempt.state == State::Waits || attempt.state == State::Open);
    });
    if (!isSomebodyWaiting) hasBooked_ = false;
    if (!isSomebodyWaiting && !needsSave_) return;

    const auto open = std::ranges::find(attempts_, State::Open, &Attempt::state);
    if (open != attempts_.end()) return ask(*open, 0);
    if (!needsSave_) return sendWaiting();
    // A reply that is still to be booked might be in the save already.
    if (!isAny(State::Sent)) readSave();
}

void Attempts::sendWaiting()
{
    const bool isInPlaceOfAnother = std::exchange(hasBooked_, false);
    List refused;
    for (auto next = attempts_.begin(); next != attempts_.end();) {
        const auto attempt = next++;
        if (attempt->state != State::Waits) continue;
        if (isInPlaceOfAnother && !attempt->request.options.isEarned)
            refused.splice(refused.end(), attempts_, attempt);
        else
            send(*attempt);
    }
    for (const Attempt& attempt : refused) tell(attempt, ReplyCode::Failed);
}

void Attempts::readSave()
{
    readsSave_ = true;
    const auto onSave = [](int code, const Json* data) {
        getInstance()->readsSave_ = false;
        ScheduleManager::getInstance()->turnDay(); // or what the day brings would be added to the save
        if (!data || !NetworkDataHelper::parseSaveInHttpResponse(data->find("save")))
            return getInstance()->failWaiting(ReplyCode::isFailure(code) ? code : ReplyCode::Failed);
        getInstance()->needsSave_ = false;
        Events::get().dispatch("99DailyUpdate"); // what is on screen shows the new numbers, as on a new day
        getInstance()->proceed();
    };
    NetworkDataHelper::transmit("/getsave", {}, onSave, {.addUserCode = true, .addToken = true},
                                {.isAuto = true, .failsUntold = true});
}

// --- calling back ---

void Attempts::finish(List::iterator attempt, int code, const Json* data)
{
    List finished;
    finished.splice(finished.end(), attempts_, attempt);
    const Attempt& told = finished.front();
    if (told.isWanted) tell(told, tellFailure(code, told.request.isAuto), data);
    getInstance()->proceed();
}

// The try itself stays.
void Attempts::fail(List::iterator attempt, int code)
{
    const Attempt heard = *attempt;
    attempt->isWanted = false;
    attempt->reply = {};
    if (heard.isWanted) tell(heard, tellFailure(code, heard.request.isAuto));
}

void Attempts::failWaiting(int code)
{
    List waiting;
    for (auto next = attempts_.begin(); next != attempts_.end();) {
        const auto attempt = next++;
        if (!attempt->isWanted || (attempt->state != State::Waits && attempt->state != State::Open)) continue;
        waiting.push_back(*attempt);
        attempt->isWanted = false;
        attempt->reply = {};
        if (attempt->state == State::Waits) attempt->state = State::Unanswered;
    }
    for (const Attempt& attempt : waiting) tell(attempt, tellFailure(code));
}

void Attempts::tell(const Attempt& attempt, int code, const Json* data)
{
    const auto isCovered = [](const Attempt& other) { return other.isWanted && other.request.options.showCoverLayer; };
    if (isCovered(attempt)) Events::get().dispatch("EVENT_HIDE_COVERLAYER");
    if (attempt.reply) attempt.reply(code, data);
    // The cover is a switch: others may still need it.
    if (std::ranges::any_of(getInstance()->attempts_, isCovered)) Events::get().dispatch("EVENT_SHOW_COVERLAYER");
}
