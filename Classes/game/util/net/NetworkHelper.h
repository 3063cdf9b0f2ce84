#pragma once

#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "engine/data/Value.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class HttpResponse;
}

// The game server's wire: who is asking, how a request is written, sent and answered. The clients of the server derive
// from it. A client lives as long as the process.
class NetworkHelper {
public:
    // --- who is asking ---

    // The player's code; 0 before the save is read.
    static int getAppUserCode();
    // Of the session, and of the stored login. "" when there is none.
    static std::string getToken();
    static std::string getAppUserPassword();
    static std::string getLanguageCode();
    static std::string getApplicationId();
    // "1.44.102_10000": the application's version and that of its resources.
    static std::string getApplicationVersionNumber();
    // "A" for the channel AMAZON, else "G".
    static std::string getPlatformName();
    static std::string getUDID() { return {}; }
    static std::string getMac();
    // The advertising identifier without its dashes.
    static std::string getIFA();
    static std::string getTimeInMilliSecond();

    // Nothing in the game calls this.
    static std::string getTimeInSecond();

    // --- where ---

    // The address that the title has looked up, or "" until then.
    static std::string s_server;
    static std::string getServer();
    static std::string getUpgradeServer();
    static std::string getApiUrl(const std::string& base, const std::string& path) { return base + path; }

    // --- how it is written ---

    // A request's envelope. Texts are written as they stand: what a player typed goes through engine::escapeJson first.
    static std::string generateRequestData(const engine::ValueMap& parameters, int cipher, bool addToken,
                                           bool zeroTimestamp);
    static std::string printVariantValue(const engine::Value& value);
    // An id of the social network as a number of the request. Servers know players by what a double keeps of it.
    static engine::Value networkNumber(const std::string& id);
    static std::vector<std::string> generateHeaders(int cipher);

    // Tells the server what went wrong on the wire. Nothing waits for an answer.
    static void sendErrorLog(const std::string& name, const std::string& message);
    // A text tip on the scene on stage.
    static void showErrorMessageOnScreen(const std::string& textId);

    // How a request travels.
    struct Delivery {
        bool isAuto = false;  // overtakes the others, and fails in silence
        bool covered = false; // the busy cover is up until the reply is there
        bool outlivesScene = false;
        bool failsUntold = false; // whoever is called back says tellFailure() itself
        float patience = 0;       // seconds without any sign of the server; 0: as usual
    };
    // Of what follows at once on a request without an answer: a dead line keeps her waiting hardly longer.
    static constexpr float ShortPatience = 4;
    // Shows why there is no readable reply, and returns the code that callers know.
    static int tellFailure(int code, bool isAuto = false);

protected:
    NetworkHelper() = default;
    ~NetworkHelper() = default;

    // Enciphers and posts an envelope. What the server says about the session itself (log-out, upgrade, maintenance)
    // becomes an event and never reaches the caller.
    void sendRequest(const std::string& url, const std::string& envelope, ReplyCallback reply,
                     const Delivery& delivery);
    // Reads what any reply may carry, after the caller has had its turn, and also when the caller is gone.
    virtual void onReply(const engine::Json&) {}

private:
    void defaultHttpCallback(const engine::HttpResponse& response, const ReplyCallback& reply,
                             const Delivery& delivery);
};
