/*
 * Writes download progress into labels and removes the display at the end.
 */
#include "client/resources/update/UIDownloadProgress.h"

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"

namespace hc {

void UIDownloadProgress::SetTips(const std::string& text) {
    upgradeTips->set_text(text);
}

void UIDownloadProgress::DownloadProgress(int64_t received, int64_t total) {
    // Rounds down, so 999 of 1000 gives 99%. An unknown total of 0 gives 0% and avoids a division
    // by zero.
    upgradeInfo->set_text(Format("{0}{1}%", downloadTip, total == 0 ? 0 : received * 100 / total));
}

void UIDownloadProgress::DownloadState(bool finish, bool error, const std::string& info) {
    if (finish) object().Destroy();
}

}  // namespace hc
