#pragma once

#include "outside/android/JavaMachine.h"
#include "outside/android/PackageService.h"
#include "outside/android/Store.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace outside {

// The Android side of the application, as the client sees it: it answers questions, reacts to actions and calls back
// through the client's own entry points. Callbacks come on the main thread, later than the call that caused them, also
// while the main loop is stopped; their time is that of the engine's clock.
//
//     Android android(folder);
//     android.setAnswer(64, "");                       // no network
//     android.react(51, {{54}, {55, "", 0, 1}});       // the next video ends without a reward after a second
//     ...
//     EXPECT_EQ(android.last(1).text, "https://...");  // a page was opened
class Android {
public:
    // In the folder it keeps purchases, the photo album and temporary files.
    explicit Android(std::string folder);
    ~Android();

    // --- what the client has asked and done, the newest last ---

    struct Call {
        std::string method; // "cpp_actionvoid", "trackAppsFlyerEvent" ...
        int code = 0, tag = 0;
        std::string text; // several are joined by ","
    };
    // All but the uptime, which is asked for all the time.
    const std::deque<Call>& calls() const { return calls_; }
    int count(int code) const;
    // An empty one when there was none.
    Call last(int code) const;
    Call last(const std::string& method) const;
    void clearCalls() { calls_.clear(); }

    // --- what it answers ---

    // To a question, from now on.
    void setAnswer(int code, const std::string& text) { answers_[code] = text; }

    // Whom the social network takes her for.
    void setSocialId(const std::string& id) { socialId_ = id; }

    struct Callback {
        int code = 0;
        std::string text;
        int value = 0;    // of an answer: the tag of its request
        double after = 0; // seconds
    };
    // What follows the next action of this code, instead of what usually does. An empty list leaves it unanswered; two
    // equal callbacks answer it twice. Several reactions to one code are used up one after the other.
    void react(int action, std::vector<Callback> callbacks) { reactions_[action].push_back(std::move(callbacks)); }
    // Without any action.
    void raise(Callback callback);

    // What the phone asks the player when the game wants to end; without it the answer is yes.
    void setExitQuestion(std::function<bool()> question) { exitQuestion_ = std::move(question); }
    // How the player hears of what a phone would show outside the game, such as a web page or a picture in the album;
    // without it nothing is to be seen.
    void setNotices(std::function<void(const std::string& text)> show) { showNotice_ = std::move(show); }

    // What was bought. Buying there without the client is as if the player had paid while it didn't run.
    Store& store() { return store_; }
    // How the store of the present channel tells of one; `again` for one that was paid earlier.
    Callback report(const Store::Purchase& purchase, bool again) const;
    const std::string& albumFolder() const { return album_; }

private:
    std::vector<JavaMachine::Method> methods();
    void record(Call call);
    std::string answer(int code, const std::string& text);
    void act(const Call& call);
    std::string noticeOf(const Call& call) const;
    std::vector<Callback> usualReaction(const Call& call);

    std::vector<Callback> unfinishedPurchases() const;
    std::string channel() const;

    void wait();
    void deliverDue();

    std::string folder_, album_;
    std::deque<Call> calls_;
    std::map<int, std::string> answers_;
    std::map<int, std::deque<std::vector<Callback>>> reactions_;
    std::function<bool()> exitQuestion_;
    std::function<void(const std::string&)> showNotice_;
    bool bannerShown_ = false;
    std::string socialId_ = "1";

    std::multimap<int64_t, Callback> due_; // by the engine's clock, in milliseconds
    std::shared_ptr<bool> waiting_;        // there while the main loop has been asked to come back to them

    Store store_;
    PackageService packages_;
    JavaMachine machine_;
};

} // namespace outside
