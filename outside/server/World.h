#pragma once

#include "outside/server/Player.h"
#include "outside/server/Rows.h"
#include "outside/server/StoredNames.h"

#include <any>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <random>
#include <string>
#include <string_view>

namespace outside {

// What a level answers instead of judging the outfit.
struct LevelScript {
    int total = 0, rank = S;
    std::string failReason; // "frs" of the reply, for rank F
    Items items;
    int diamonds = 0;
};

// Shared things are found by a number, unless their record says `using Key = ...`: a text or a pair.
template <class T>
struct KeyOf {
    using Type = int64_t;
};
template <class T>
requires requires { typename T::Key; }
struct KeyOf<T> {
    using Type = typename T::Key;
};
template <class T>
using RowsOf = Rows<typename KeyOf<T>::Type, T>;

// When this world began.
struct Calendar {
    static constexpr auto word = "calendar";
    int64_t opening = 0; // the moment at which its opening day began; 0: it goes by the machine's date
    int64_t shift = 0;   // whole days, in seconds, that its clock is ahead of the machine's
    int64_t guessed = 0; // its time at the latest start, as long as the machine's date can't be right

    static void members(auto& calendar, auto member)
    {
        member("opening", calendar.opening), member("shift", calendar.shift), member("guessed", calendar.guessed);
    }
};

// All that the game server remembers. A copy is a snapshot of everything, sessions included.
class World {
public:
    Rows<int, Player> players;
    // The player behind each way to log in: "device ", "mail ", "social ", "apple " or "channel " and the id there.
    Rows<std::string, int> accounts;

    // A feature's shared things, a row each: see Feature.h.
    template <class T>
    RowsOf<T>& rows()
    {
        return open<T>();
    }
    template <class T>
    const RowsOf<T>& rows() const
    {
        return open<T>();
    }
    // What a world has only one of.
    template <class T>
    T& state()
    {
        return rows<T>()[0];
    }
    template <class T>
    const T& state() const
    {
        static const T untouched{};
        const T* found = rows<T>().look(0);
        return found ? *found : untouched;
    }

    // Not stored: after a restart everybody logs in anew.
    std::map<int64_t, int> sessions; // the player of each token, also of those that a later login has replaced
    std::deque<int64_t> replacedSessions;
    std::deque<int> preTokens;
    std::mt19937 random;
    // The next results of levels, in order.
    std::map<int, std::deque<LevelScript>> scripts;

    // None when all codes are taken.
    Player* addPlayer();
    // For changing; look() is cheaper.
    Player* find(int code) { return players.find(code); }
    const Player* look(int code) const { return players.look(code); }
    Player* findAccount(std::string_view kind, std::string_view id);
    void bindAccount(std::string_view kind, std::string_view id, int player);
    void unbindAccount(std::string_view kind, std::string_view id);

    // A new token; the player's former one is replaced.
    std::string openSession(Player& player);
    int issuePreToken();
    // Each is good for one login.
    bool redeemPreToken(int token);

    std::optional<LevelScript> takeScript(int level);

    // 0 to below the given number.
    int draw(int below) { return below > 0 ? static_cast<int>(random() % below) : 0; }

    // The server's business: it stores what has changed and keeps it, or undoes it.
    std::vector<StoredRow> changes() const;
    std::vector<StoredRow> allRows() const;
    void keep();
    void undo();
    bool load(std::string_view table, std::string_view key, std::string_view text);

private:
    // Its rows stay text until somebody asks for them.
    struct Table {
        std::map<std::string, std::string> texts;
        std::any rows;
        AnyRows& (*reach)(std::any&) = nullptr;
    };

    template <class T>
    RowsOf<T>& open() const
    {
        static_cast<void>(&Stored<T>::byWorld);
        Table& table = tables_[std::string(T::word)];
        if (!table.rows.has_value()) {
            RowsOf<T> rows;
            for (const auto& [key, text] : table.texts)
                if (!rows.load(key, text)) refuseRecord(T::word);
            table = {.texts = {}, .rows = std::move(rows), .reach = [](std::any& any) -> AnyRows& {
                         return std::any_cast<RowsOf<T>&>(any);
                     }};
        }
        return std::any_cast<RowsOf<T>&>(table.rows);
    }
    static void forEachTable(auto& world, auto visit);

    mutable std::map<std::string, Table> tables_;
};

} // namespace outside
