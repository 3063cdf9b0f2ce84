#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

namespace gxlib {

// Fetches pictures for those who must not show placeholders, such as dressed figures, and covers the screen meanwhile.
class GXModelTextureUpdateManager {
public:
    static GXModelTextureUpdateManager* getInstance();
    static void destoryInstance();

    // The callback always runs, also when pictures didn't come; at once if none can be fetched. Callbacks keep the
    // order of the calls.
    void updateTextures(const std::vector<std::string>& paths, std::function<void()> callback);

private:
    struct Job {
        std::vector<std::string> paths;
        std::function<void()> callback;
    };
    GXModelTextureUpdateManager();
    void onUpdateTexture();
    void setCovered(bool covered);

    std::deque<Job> jobs_;
    bool covered_ = false;
};

} // namespace gxlib
