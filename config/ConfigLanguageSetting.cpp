/*
 * Keeps one language number for the whole process and mirrors it in the user defaults. The
 * constructor already queries the store, so the first caller of instance() finds a number in
 * place, and a change is flushed before other threads can see it.
 */
#include "config/ConfigLanguageSetting.h"

#include "engine/data/UserDefaults.h"
#include "engine/platform/JavaCalls.h"

#include <array>

namespace {
constexpr auto key = "LanguageType";
}

ConfigLanguageSetting* ConfigLanguageSetting::instance()
{
    static ConfigLanguageSetting setting;
    return &setting;
}

int ConfigLanguageSetting::queryUsedLanguage()
{
    const int stored = engine::UserDefaults::getInt(key, -1);
    language_ = stored == -1 ? engine::JavaCalls::deviceLanguage() : stored;
    return language_;
}

void ConfigLanguageSetting::setCurLanguage(int language)
{
    engine::UserDefaults::setInt(key, language);
    engine::UserDefaults::flush();
    language_ = language;
}

std::string_view ConfigLanguageSetting::calcLanguageName(int language)
{
    constexpr std::array<std::string_view, 13> names = {"English",   "Chinese",    "French",  "Italian", "German",
                                                        "Spanish",   "Default",    "Russian", "Korean",  "Japanese",
                                                        "Hungarian", "Portuguese", "Arabic"};
    // ConfigRows keeps this view, so it must point to literals. 3 gives "Italian"; -1 and 13 lie
    // outside and give "Default".
    return language >= 0 && language < static_cast<int>(names.size()) ? names[language] : "Default";
}
