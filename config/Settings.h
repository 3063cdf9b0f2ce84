#pragma once

#include <optional>
#include <string>
#include <vector>

// What differs between one deployment and the next: addresses, identifiers and keys. Client, stand-ins and packer read
// the same file, so that both ends of every wire agree. A new setting is a member here and a row in Settings.cpp.
struct Settings {
    struct Application {
        std::string id;
        std::string version;
        std::string productId;       // 40 hexadecimal digits that name the game to the support pages
        std::string productFamilyId; // the same for the family of games it belongs to
        bool purchases = false;      // false in builds without purchases
        bool advertising = false;    // false in builds without advertising
    } application;

    struct Addresses {
        std::string gameServer;
        // No setting of the file: this run plays on servers of its own, whatever the package's list of servers says.
        bool isGameServerOwn = false;
        std::string upgradeServer;
        std::vector<std::string> releasedServers; // the title names the server in use unless it is one of these
        std::string contentNetwork;               // ends in "/"
        std::string analytics;
        std::string regionService;
        std::string failureReports;
        std::string website; // the maker's own pages, the emergency page among them
        std::string noticePage;
        std::string privacyPolicy;
        std::string promotion;
        std::string support;
        std::string topUp;
        std::string storeLink; // opens the store application
        std::string storePage; // the same as a web page, for shared texts
        std::string feedbackMail;
    } addresses;

    struct BodyCipher {
        std::string aesKey;
        std::string aesVector;
        std::string tripleDesKey;
        std::string tripleDesVector;
        int scrambleEven = 0; // combined with the bytes 0, 2, 4 ...
        int scrambleOdd = 0;  // combined with the bytes 1, 3, 5 ...
    } bodyCipher;

    struct AssetScramble {
        std::string key;
        int start = 0;
        int tableModulus = 0;
        int maskModulus = 0;
        int periodBase = 0;
        int periodSpan = 0;
    } assetScramble;

    struct Keys {
        std::string localDatabase; // 16 characters, the same for every version that shall read a player's old files
        std::string analyticsSigning;
        std::string forumKey;
        std::string forumVector;
        std::string purchaseTagKey;
        std::string purchaseTagVector;
    } keys;
};

// The settings of this process. Unless others were put in place before, the first call reads "settings.json" from the
// working folder; without that file the process ends, since it could neither read its content nor reach a server.
const Settings& settings();

// Puts settings in place. Call it before other threads run: servers on free ports enter their addresses this way.
void useSettings(Settings settings);

// Reads a settings file. None when the file or one of its members is missing or wrong; the log says which.
std::optional<Settings> readSettings(const std::string& path);
