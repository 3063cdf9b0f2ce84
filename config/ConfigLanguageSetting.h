#pragma once

#include <atomic>
#include <string_view>

// The language in which the game runs: the number that the device reports for it (0 English, 1 Chinese, ...) and its
// name. Kept between launches. Config tables are read anew when the name has changed.
class ConfigLanguageSetting {
public:
    static ConfigLanguageSetting* instance();

    int getCurLanguage() const { return language_; }
    std::string_view getCurLanguageName() const { return calcLanguageName(language_); }
    void setCurLanguage(int language);

    // Takes the stored language, or the device's own when none was ever stored.
    int queryUsedLanguage();

    static std::string_view calcLanguageName(int language);

private:
    ConfigLanguageSetting() { queryUsedLanguage(); }

    std::atomic<int> language_ = 0;
};
