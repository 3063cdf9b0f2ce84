#pragma once

#include "Classes/common/dialogs/TipDialog.h"

namespace engine {
class ProgressNode;
}

// How far the download of a package is. The player pauses it here, or tries again; it goes on when she closes this.
class ZipDownloadDialog : public TipDialog {
public:
    static void showView(PBase* scene);
    bool init(PBase* scene);

    void onEnter() override;

private:
    void initView();
    void onDownloadEvent();
    void showProgress();

    engine::ProgressNode* progressBar_ = nullptr; // children
    TextButton *closeButton_ = nullptr, *retryButton_ = nullptr;
};
