// Shows the progress of a download as text, and destroys its object when the download has finished.
#pragma once

#include <cstdint>
#include <string>

#include "stage/objects/Component.h"

namespace hc {

class Label;
class ProgressBar;

class UIDownloadProgress : public Component {
public:
    Ref<ProgressBar> progress;
    Ref<Label> upgradeInfo;
    Ref<Label> upgradeTips;
    std::string downloadTip;  // text before the percentage

    void SetDownloadTip(std::string tip) { downloadTip = std::move(tip); }
    void SetTips(const std::string& text);
    void DownloadProgress(int64_t received, int64_t total);
    void DownloadState(bool finish, bool error, const std::string& info);
};

}  // namespace hc
