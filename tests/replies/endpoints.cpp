// The paths that stand in the client's source, held against the server's.
#include "outside/server/GameServer.h"

#include <fstream>
#include <sstream>

namespace {

// Every text that is a slash and one word.
void collectPaths(const std::filesystem::path& file, std::set<std::string>& paths)
{
    // Reads the whole file at once, so a path is found wherever it stands, even in a comment.
    const std::string source = (std::ostringstream() << std::ifstream(file).rdbuf()).str();
    // Searching from quote + 1 steps past the last match, and without it the loop would find the
    // same quote again.
    for (std::size_t quote = 0; (quote = source.find("\"/", quote + 1)) != source.npos;) {
        // Skips the quote and the slash. At the end of the text source[end] is a null character,
        // which stops the scan below.
        std::size_t end = quote + 2;
        while (std::isalpha(static_cast<unsigned char>(source[end])) || source[end] == '_') ++end;
        // With the quote at 10, "/grade" ends at 17, and substr(11, 6) cuts out the slash and the
        // word. A lone slash, a digit or a second slash drops the text.
        if (source[end] == '"' && end > quote + 2) paths.insert(source.substr(quote + 1, end - quote - 1));
    }
}

TEST(Endpoints, AnswerAllThatTheClientCanSend)
{
    std::set<std::string> paths;
    // These folders are relative, so the test has to run from the directory that holds them. A
    // missing one throws.
    for (const char* folder : {"Classes", "events", "gxlib", "mail"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) collectPaths(entry, paths);

    const auto endpoints = outside::GameServer::rows();
    // Erasing does two jobs: the count of 1 proves that the client names the path, and what
    // remains goes to the last check.
    for (const auto& [path, endpoint] : endpoints)
        EXPECT_EQ(paths.erase(std::string(path)), 1u) << "the client never asks for " << path;

    // Parts of file names, and another host's.
    for (const char* other : {"/font", "/chapter_bg_", "/iseu"}) paths.erase(other);
    EXPECT_THAT(paths, testing::UnorderedElementsAre("/buystamina", "/getupginfo", "/grade", "/lbaddcommentlog",
                                                     "/lbcancelcommentlog", "/lbgetcomments", "/lookbooklabelattention",
                                                     "/receivedyeingactivity", "/setnegativeads"))
        << "only requests that no screen sends may lack an endpoint";
}

} // namespace
