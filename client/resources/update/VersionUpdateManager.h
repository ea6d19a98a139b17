// The work behind the version check: it finds out which resources the device has, asks for the update list, and fetches
// and installs at most one update for each run, on a worker beside the frames. Whatever is to happen next it queues as
// a step, which the screen takes on the main thread and performs by calling back here.
#pragma once

#include <filesystem>
#include <functional>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>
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
    // How the screen hears of things. All but OnUpdateTips may be called by the worker.
    struct Callbacks {
        std::function<void(float share)> OnDecompressionPeracent;
        std::function<void(int64_t currentSize, int64_t totalSize)> OnDownLoadPeracent;
        std::function<void()> OnUpdateFinished;
        std::function<void(TipsMessage tip)> OnUpdateTips;
        std::function<void(const std::string& text)> OnUpdateCheckingTips;
        std::function<void(bool isShown)> OnChangeCheckingTipsState;
        std::function<void(bool isShown)> OnChangeProgressBarGoState;
        // For whoever collects errors.
        std::function<void(const std::string&what)> OnUnreadableList, OnDownloadFailed;
    };

    VersionUpdateManager();
    ~VersionUpdateManager();

    // Stops the worker first, and drops the steps that wait.
    void set_callbacks(Callbacks callbacks);
    void CallUpdateTips(TipsMessage tip) const;

    // --- the queue, from any thread
    void UpdateStep(UpdateStepType step, TipsMessage parameter = TipsMessage::NONE);
    std::vector<hc::UpdateStep> GetUpdateStepList();

    // --- the steps
    // Before anything downloaded is read: the last run may have ended in the middle of an installation.
    void CompleteInterruptedUpdate();
    // What was downloaded for another version of the application doesn't fit this one.
    void CheckAppData();
    Routine CheckAppResVersion();
    Routine CheckUpdateInfo();
    // Starts the worker. It ends with OnUpdateFinished, or with a tip.
    void DownLoadRes();

    // The packaged resources count again, and the next check fetches every update anew.
    static void ClearDownloadedResources();

    bool IsHaveResNeedLoad() const { return m_needLoad.has_value(); }
    // In whole MiB.
    float GetUpdateResSize() const;
    // Where a newer application is to be had; known once a list has come.
    std::string BIGVersionDonwLoaderUrl;
    // Asked when the list doesn't come: has the phone forbidden us the network?
    std::function<bool()> IsNetworkRestricted;

private:
    enum class Stage { Download, Unpack, Install, Finish };

    void ShowChecking(std::string_view textKey) const;
    void QueueTip(TipsMessage tip) { UpdateStep(UpdateStepType::ShowTipsMessage, tip); }
    void FollowList(const UpdateList& list);

    // --- on the worker; each stage gives the tip with which it has failed, or NONE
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
    UpdateInstaller m_installer;
    std::filesystem::path m_archive;
    Stage m_stage = Stage::Download;
    std::stop_source m_stop;
    StepThread m_worker;
};

}  // namespace hc
