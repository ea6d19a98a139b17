// Says in words how far a download has come, and takes its object away when that is over.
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
    std::string downloadTip;  // stands before the percentage

    void SetDownloadTip(std::string tip) { downloadTip = std::move(tip); }
    void SetTips(const std::string& text);
    void DownloadProgress(int64_t received, int64_t total);
    void DownloadState(bool finish, bool error, const std::string& info);
};

}  // namespace hc
