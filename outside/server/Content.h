#pragma once

#include "outside/Json.h"

#include <any>
#include <map>
#include <optional>
#include <string>
#include <utility>

namespace outside {

// The server's own files, in content/server/.
class Content {
public:
    explicit Content(std::string startFile) : startFile_(std::move(startFile)) {}

    // A file as a record, read once: get<Neighbours>("players.json"). A record takes the members that it knows, so
    // several may read one file. A missing or damaged file gives an empty one.
    template <class T>
    const T& get(const std::string& name = "start.json") const
    {
        std::any& known = files_[{name, &mark<T>}];
        if (!known.has_value()) {
            T record{};
            const auto text = read(name);
            const bool isDamaged = text && !fromJson(*text, record);
            if (isDamaged) complain(name);
            known = isDamaged ? T{} : std::move(record);
        }
        return std::any_cast<const T&>(known);
    }

private:
    // Its address tells T from a record of the same name in another source file: their type_info may compare equal.
    template <class T>
    static inline char mark = 0;

    std::optional<std::string> read(const std::string& name) const;
    static void complain(const std::string& name);

    std::string startFile_; // the others lie beside it
    mutable std::map<std::pair<std::string, const char*>, std::any> files_;
};

} // namespace outside
