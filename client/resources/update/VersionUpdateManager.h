// Does the work of the version check. It determines which resources the device has, requests the list of updates, and
// downloads and installs the next one on a worker thread. Only a repair, see RepairAtNextStart(), installs several
// updates in one run. This class puts each next step into a queue. The screen takes the step from there on the main
// thread, and performs it by calling this class.
#pragma once

#include <filesystem>
#include <functional>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "base/Routine.h"
#include "base/Singleton.h"
#include "base/StepThread.h"
#include "client/resources/update/UpdateInstaller.h"
#include "client/resources/update/UpdateList.h"
#include "client/resources/update/UpdateStep.h"

namespace hc {

class VersionUpdateManager : public Singleton<VersionUpdateManager> {
public:
    // Notifications for the screen. The worker thread calls all of them except OnUpdateTips, OnUpdateCheckingTips and
    // OnUnreadableList.
    struct Callbacks {
        std::function<void(float share)> OnDecompressionPeracent;
        std::function<void(int64_t currentSize, int64_t totalSize)> OnDownLoadPeracent;
        std::function<void()> OnUpdateFinished;
        std::function<void(TipsMessage tip)> OnUpdateTips;
        std::function<void(const std::string& text)> OnUpdateCheckingTips;
        std::function<void(bool isShown)> OnChangeCheckingTipsState;
        std::function<void(bool isShown)> OnChangeProgressBarGoState;
        std::function<void(const std::string& what)> OnUnreadableList;  // called before `what` is logged
    };

    VersionUpdateManager();
    ~VersionUpdateManager();

    // Stops the worker and drops the queued steps, then sets the callbacks.
    void set_callbacks(Callbacks callbacks);
    void CallUpdateTips(TipsMessage tip) const;

    // --- the queue, which any thread may use
    void UpdateStep(UpdateStepType step, TipsMessage parameter = TipsMessage::NONE);
    std::vector<hc::UpdateStep> GetUpdateStepList();

    // --- the steps
    // Completes an installation that the last run has not finished. Call this before any downloaded file is read.
    void CompleteInterruptedUpdate();
    // Deletes what was downloaded for another version of the application, and queues the next step.
    void CheckAppData();
    Routine CheckAppResVersion();
    Routine CheckUpdateInfo();
    // Starts the worker, which ends with OnUpdateFinished or a tip. If a repair needs further updates, it ends with the
    // step CheckVersionInfo instead of OnUpdateFinished.
    void DownLoadRes();

    // Deletes all downloaded resources. The packaged ones are then used again, and the next checks download all updates
    // again.
    static void ClearDownloadedResources();
    // Call this if the content of a bundle's file is damaged, with "" if it can't be read. If an update has installed
    // the bundle, the next version check deletes all downloaded resources, and installs the updates again, up to the
    // present version. This happens only once for the same file and content, because the update itself may contain the
    // damaged bundle.
    static void RepairAtNextStart(std::string_view address, std::string_view content);

    bool IsHaveResNeedLoad() const { return m_needLoad.has_value(); }
    // Returns the size of the next update in whole MiB, or 0 if there is none.
    float GetUpdateResSize() const;
    // Address of a newer application. Set when the list of updates has arrived.
    std::string BIGVersionDonwLoaderUrl;
    // Returns whether the phone denies us network access. Called if the list of updates can't be loaded.
    std::function<bool()> IsNetworkRestricted;

private:
    enum class Stage { Download, Unpack, Install, Finish };

    void ShowChecking(std::string_view textKey) const;
    void QueueTip(TipsMessage tip) { UpdateStep(UpdateStepType::ShowTipsMessage, tip); }
    void HandleUpdateList(const UpdateList& list);

    // --- the worker thread, which runs all of these functions except StopWorker(). Those that return a TipsMessage
    // return NONE, or the tip to show after a failure.
    void TakeWorkerStep();
    TipsMessage Download(const ResVersionInfo& update);
    TipsMessage ExtractZip(const ResVersionInfo& update);
    TipsMessage Install();
    void DropOtherDownloads(const ResVersionInfo& update) const;
    bool IsGenuine(const ResVersionInfo& update) const;
    void StopWorker();

    Callbacks m_callbacks;
    std::mutex m_stepLock;
    std::vector<hc::UpdateStep> UpdateStepList;

    std::optional<ResVersionInfo> m_needLoad;
    bool m_isRepairing = false;  // whether further updates must follow `m_needLoad` in this run
    UpdateInstaller m_installer;
    std::filesystem::path m_archive;
    Stage m_stage = Stage::Download;
    std::stop_source m_stop;
    StepThread m_worker;
};

}  // namespace hc
