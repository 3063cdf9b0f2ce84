/*
 * Keeps a list of requests until the outcome of each is known, then hands it to the waiting caller
 * or books it late. make() finds or adds an entry and sends polls at once; others go through
 * proceed(), which settles open tries and reads the save if needed before sendNext() lets them
 * out. onReply() ends an entry, or turns to ask() and onFate() when the outcome is unclear.
 * Network callbacks carry the transaction id and look the entry up again, since the list may have
 * changed. After calling somebody back, the code goes through getInstance() instead of `this`.
 */
#include "Classes/game/util/net/Attempts.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

using namespace engine;

namespace {

// A success that can't be booked. The caller hears Failed; the line is in order.
constexpr int Incomplete = -1004;

int tellFailure(int code, bool isAuto = false)
{
    return code == Incomplete ? ReplyCode::Failed : NetworkHelper::tellFailure(code, isAuto);
}

std::string identityOf(const Attempts::Request& request)
{
    // Works on a copy, since the request itself is still sent with all its parameters. Two
    // requests that differ only in stamina or in a name listed in `unsteady` count as the same:
    // with "a b" there, neither a nor b tells them apart.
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
    // The empty function isn't the same as none: onAnswer() takes the late answer as booked, where
    // a missing `book` would make it read the save.
    return {std::move(reply), {.book = [](const Json&) {}}};
}

bool Attempts::Attempt::isWhole(int code, const Json* data) const
{
    // Only a success is looked into, so `data` may be null with any other code but not with this
    // one.
    return code != ReplyCode::Success || !late || !late->isWhole || late->isWhole(*data);
}

void Attempts::make(Request request, ReplyCallback reply)
{
    const std::string identity = identityOf(request);
    const bool isPoll = request.isAuto || request.options.zeroTimestamp;
    auto attempt = findSame(identity, reply.late.get());
    // New entries go to the end, so sendNext() sends in the order in which the requests were made.
    if (attempt == attempts_.end()) attempt = attempts_.insert(attempt, {.identity = identity, .isPoll = isPoll});
    if (attempt->caller && isPoll && !attempt->isPoll) return;
    // Once a screen has asked, the entry stops being a poll for good, and a lost reply leads to
    // ask() instead of a plain repetition.
    attempt->isPoll = attempt->isPoll && isPoll;
    attempt->late = reply.late;
    const bool isUnderWay = attempt->caller.has_value();
    // The earlier caller is about to be replaced and won't be called, so its cover passes to the
    // new one, whose reply takes it down.
    const bool isCovered = request.options.showCoverLayer || (isUnderWay && attempt->caller->isCovered);
    // An empty function stays empty.
    attempt->caller = {static_cast<ReplyCallback::Function&&>(reply), isCovered};
    // Moved last, because the lines above still read the options. The newest parameters replace
    // the old ones, which may differ in the unsteady ones.
    attempt->request = std::move(request);
    if (isCovered) Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    if (isUnderWay || attempt->state == State::Asked) return; // onFate() goes on with it
    if (isPoll) return send(*attempt);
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
        // An earned request that was given up while its outcome is unclear is joined only by the
        // same deed. Trying one PendingDeal again matches by its address; a new deal with equal
        // parameters gets an entry and an id of its own. Without a deed there is no match.
        if (!known.request.options.isEarned || known.caller || known.state == State::Unsent) return true;
        return late && known.late && late->deed && late->deed == known.late->deed;
    });
}

// --- the request itself ---

void Attempts::send(Attempt& attempt)
{
    const int now = ScheduleManager::getServerTime();
    const bool isOfToday = ScheduleManager::dayOf(attempt.sentAt) == ScheduleManager::dayOf(now);
    // The id is kept for a repetition on the same day, and past midnight only for an Open try,
    // which the server may have counted under it. `sentAt` then stays that of the first try, from
    // which the age of an answer is reckoned.
    const bool isRepeated = !attempt.id.empty() && (isOfToday || attempt.state == State::Open);
    if (!isRepeated) {
        attempt.id = PBase::getTransactionId();
        attempt.sentAt = now;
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
    // A refusal is as definite as a success and ends the attempt. Only a failure or an unusable
    // success leaves open what the server has done.
    if (!ReplyCode::isFailure(code) && code != Incomplete) {
        // What the server has counted on another day isn't what the models count now. And a poll that is sent again may
        // bring what was said to its first try, whose waits have gone on since.
        constexpr int StillNew = 60;
        // A poll first sent at 1000 whose repetition is answered at 1061 is 61 seconds old and
        // leads to a new save; at 1060 it doesn't yet.
        const bool isOld = attempt->isPoll && ScheduleManager::getServerTime() - attempt->sentAt > StillNew;
        // Must be set before finish(), whose proceed() acts on it.
        if (attempt->counts() && (isOld || ScheduleManager::mayDayHaveTurnedSince(attempt->sentAt))) needsSave_ = true;
        return finish(attempt, code, data);
    }
    if (!attempt->isPoll) return ask(*attempt, code);
    // The entry stays with its id, so the next make() of the same poll repeats it. The state comes
    // before tell(), as the callback may do just that.
    attempt->state = State::Unsent;
    tell(*attempt, code);
}

// --- what became of it ---

void Attempts::ask(Attempt& attempt, int failure)
{
    // While this state lasts, proceed() returns at once, so nothing that is held up goes out
    // before onFate() has an outcome.
    attempt.state = State::Asked;
    NetworkDataHelper::transmit(
        "/gettransaction", {{"id", attempt.id}, {"path", attempt.request.path}},
        [id = attempt.id, failure](int code, const Json* data) { getInstance()->onFate(id, failure, code, data); },
        {.addUserCode = true, .addStamina = true, .addToken = true},
        {.isAuto = true, .failsUntold = true, .patience = NetworkHelper::ShortPatience});
}

void Attempts::onFate(const std::string& id, int failure, int code, const Json* data)
{
    const auto attempt = find(id);
    if (attempt == attempts_.end()) return;
    // NoSuchPath is let through: it says that the server doesn't know the question, so asking
    // again would bring nothing.
    if (ReplyCode::isFailure(code) && code != ReplyCode::NoSuchPath) {
        attempt->state = State::Open;
        if (failure) tell(*attempt, failure);
        // Not proceed(): with `needsSave_` set it would find the Open entry and ask again at once,
        // over and over while the connection is down.
        return getInstance()->failHeldUp(code);
    }
    if (code != ReplyCode::Success) { // the server can't say
        // The id is kept, so that a repetition on the same day goes out under the old one.
        attempt->state = State::Unsent;
        if (failure) tell(*attempt, failure);
        return getInstance()->proceed();
    }
    if (const Json* answer = data->find("answer")) return onAnswer(attempt, *answer);

    const bool neverCame = data->getInt("known") == 1;
    if (!neverCame) needsSave_ = hasCounted_ = true; // at least it may have
    // Somebody has asked for the same again and has heard of no failure yet. Without its id the
    // entry is sent as a new transaction, and the caller notices nothing.
    if (neverCame && attempt->caller && !failure) {
        attempt->id.clear();
        attempt->state = State::Unsent;
        return proceed();
    }
    finish(attempt, failure ? failure : ReplyCode::Failed);
}

void Attempts::onAnswer(List::iterator attempt, const Json& answer)
{
    // An answer without "rt" counts as Failed and so as unreadable.
    const int code = answer.getInt("rt", ReplyCode::Failed);
    const bool isReadable = code != ReplyCode::Failed && attempt->isWhole(code, &answer);
    const bool counts = attempt->counts();
    if (counts && (!isReadable || ScheduleManager::mayDayHaveTurnedSince(attempt->sentAt))) needsSave_ = true;
    // Sets the age for as long as callbacks run below and resets it on every way out. Sent at 1000
    // and learned of at 1090, an answer is 90 seconds old. The destructor touches only a static
    // member, so it may run after a callback has logged out.
    const struct Booking {
        explicit Booking(int age) { ageOfAnswer_ = age; }
        ~Booking() { ageOfAnswer_ = 0; }
    } booking(std::max(0, ScheduleManager::getServerTime() - attempt->sentAt));
    if (attempt->caller) return finish(attempt, isReadable ? code : Incomplete, isReadable ? &answer : nullptr);

    hasCounted_ |= counts;
    // Taken out and erased before `book` runs, which may change the list by a request of its own.
    const auto late = std::move(attempt->late);
    attempts_.erase(attempt);
    // A late refusal isn't booked either, so for a request that counts the save has to tell how
    // things stand.
    if (isReadable && code == ReplyCode::Success && late && late->book)
        late->book(answer);
    else
        needsSave_ |= counts;
    getInstance()->proceed();
}

void Attempts::onRefused()
{
    const auto open = std::ranges::find(attempts_, State::Open, &Attempt::state);
    // Only the first one is asked, with 0 as nobody waits to hear of a failure. proceed() comes to
    // the others once something is held up or the save is needed.
    if (open != attempts_.end()) ask(*open, 0);
}

// --- before the next ---

void Attempts::proceed()
{
    const auto isAny = [this](State state) {
        return std::ranges::any_of(attempts_,
                                   [=](const Attempt& attempt) { return attempt.state == state && !attempt.isPoll; });
    };
    if (readsSave_ || isAny(State::Asked)) return;
    const bool isAnyHeldUp = std::ranges::any_of(attempts_, &Attempt::isHeldUp);
    // The flag concerns only those who waited while the outcome was unclear. Left standing, it
    // would refuse a later request.
    if (!isAnyHeldUp) hasCounted_ = false;
    if (!isAnyHeldUp && !needsSave_) return;

    const auto open = std::ranges::find(attempts_, State::Open, &Attempt::state);
    if (open != attempts_.end()) return ask(*open, 0);
    // Requests that are Sent hold up only the reading of the save, not the next request.
    if (!needsSave_) return sendNext();
    // A reply that is still to be booked might be in the save already.
    if (!isAny(State::Sent)) readSave();
}

void Attempts::sendNext()
{
    // If A was Open when B was made and A turns out to have counted, B is refused here, unless it
    // is earned or a question. Taking the flag back lets the next request pass.
    const bool isInPlaceOfAnother = std::exchange(hasCounted_, false);
    // Called only after the loop, since a callback may add to the list or log out.
    std::vector<Caller> refused;
    for (Attempt& attempt : attempts_) {
        if (!attempt.isHeldUp()) continue;
        const NetworkData& options = attempt.request.options;
        if (isInPlaceOfAnother && !options.isEarned && !options.isQuestion)
            refused.push_back(*std::exchange(attempt.caller, std::nullopt));
        else
            send(attempt);
    }
    if (refused.empty()) return;
    // What has just been booked may have its own tip, and "That didn't work" would say less.
    Events::get().dispatch("EVENT_SHOW_NEEDED_TEXTTIP", TextHelper::translateEntryById("7124051"));
    call(refused, ReplyCode::Failed);
}

void Attempts::onPaid(bool saveWasRead)
{
    // Matters only while a save is on its way: readSave() clears the flag when it starts, and its
    // callback reads again if it was set since.
    isSaveStale_ |= readsSave_;
    if (!saveWasRead) return;
    needsSave_ = true;
    proceed();
}

void Attempts::readSave()
{
    // Set before the wait for the day to turn, so that proceed() sends nothing meanwhile.
    readsSave_ = true;
    isSaveStale_ = false;
    const int now = ScheduleManager::getServerTime();
    // While the day turns it could be of either.
    if (ScheduleManager::mayDayHaveTurnedSince(now))
        return ScheduleManager::getInstance()->addCustomDelayTimeEvent(
            1, [] { getInstance()->readSave(); }, false);
    const auto onSave = [asked = now](int code, const Json* data) {
        getInstance()->readsSave_ = false;
        if (data && (getInstance()->isSaveStale_ || ScheduleManager::mayDayHaveTurnedSince(asked)))
            return getInstance()->readSave();
        // `needsSave_` stays set on this way out, so the next proceed() tries to read the save
        // again.
        if (!data || !NetworkDataHelper::parseSaveInHttpResponse(data->find("save")))
            return getInstance()->failHeldUp(ReplyCode::isFailure(code) ? code : ReplyCode::Failed);
        getInstance()->needsSave_ = false;
        IapManager::getInstance()->start();
        Events::get().dispatch("99DailyUpdate"); // what is on screen shows the new numbers, as on a new day
        getInstance()->proceed();
    };
    NetworkDataHelper::transmit("/getsave", {}, onSave, {.addUserCode = true, .addToken = true},
                                {.isAuto = true, .failsUntold = true});
}

// --- calling back ---

void Attempts::finish(List::iterator attempt, int code, const Json* data)
{
    // Moves the entry out without copying it. The callback can then make the same request as a new
    // one, and the entry lives until this method returns, even if the list is gone.
    List over;
    over.splice(over.end(), attempts_, attempt);
    tell(over.front(), code, data);
    getInstance()->proceed();
}

void Attempts::tell(Attempt& attempt, int code, const Json* data)
{
    if (!attempt.caller) return;
    // Taken out before the call, so that a new caller set from within the callback isn't wiped out
    // afterwards.
    const Caller caller = *std::exchange(attempt.caller, std::nullopt);
    call({caller}, tellFailure(code, attempt.request.isAuto), data);
}

void Attempts::failHeldUp(int code)
{
    std::vector<Caller> callers;
    // The entries stay in the list without a caller, and an Open one can still be asked about
    // later.
    for (Attempt& attempt : attempts_)
        if (attempt.isHeldUp()) callers.push_back(*std::exchange(attempt.caller, std::nullopt));
    if (!callers.empty()) call(callers, tellFailure(code)); // which is told once
}

void Attempts::call(const std::vector<Caller>& callers, int code, const Json* data)
{
    // A callback that logs out changes the session. The remaining callers belong to the old one
    // and are dropped.
    const int session = NetworkMsgQueue::session();
    for (const Caller& caller : callers) {
        // Comes before the reply, which may raise the cover again for a request of its own.
        if (caller.isCovered) Events::get().dispatch("EVENT_HIDE_COVERLAYER");
        if (caller.reply) caller.reply(code, data);
        if (session != NetworkMsgQueue::session()) return;
    }
    // The cover is a switch: others may still need it.
    const auto needsCover = [](const Attempt& attempt) { return attempt.caller && attempt.caller->isCovered; };
    if (std::ranges::any_of(getInstance()->attempts_, needsCover)) Events::get().dispatch("EVENT_SHOW_COVERLAYER");
}
