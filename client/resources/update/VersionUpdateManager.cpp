#include "client/resources/update/VersionUpdateManager.h"

#include <algorithm>
#include <fstream>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "client/common/CommonFunction.h"
#include "client/common/GlobalConst.h"
#include "client/common/SafeInvoke.h"
#include "client/common/Texts.h"
#include "client/net/HttpHelper.h"
#include "client/resources/FileRequest.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/update/Downloader.h"
#include "client/resources/update/PackUtils.h"
#include "stage/play/Preferences.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

// Gives the screen time to show each stage.
constexpr std::chrono::milliseconds kPauseBetweenStages(100);

// The preference with the digests of all damaged bundles because of which the updates were downloaded again. The first
// digest of each such repair follows a "|", the others follow a space.
constexpr const char* kRepairsKey = "REPAIRED_BUNDLES";
// The preference with the version that a repair must restore. Deleted when at most one update is left to install.
constexpr const char* kRepairedVersionKey = "REPAIRED_VERSION";
// Worn storage may damage each download differently. Without this limit, it would cause a download at every start.
constexpr int kMostRepairs = 10;

// Runs work that may fail, for example because the disk is full. After a failure, logs the error and returns false.
bool Attempt(const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("error:{0}", exception.what());
        return false;
    }
}

int32_t ReadPackagedVersion(const std::string& text) {
    const auto version = ParseNumber<int32_t>(text);
    if (!version) Debug::LogError("StreamingAsstes version.txt Config is error!!!must be int");
    if (version) Debug::LogFormat("client resVersion: {0}", *version);
    return version.value_or(0);
}

int32_t ReadDownloadedVersion() {
    const fs::path file = GlobalConst::Instance().resVersionFile();
    const std::optional<std::string> text = ReadFile(file);
    if (!text) return -1;  // less than any packaged version, so that all downloads are deleted
    const auto version = ParseNumber<int32_t>(*text);
    if (!version) Debug::LogError("PersistentDataPath version.txt Config is error!!!must be int");
    if (version) Debug::LogFormat("tempPersistentResVersion: {0}  path: {1}", *version, file.string());
    return version.value_or(0);
}

// Returns the received list, and saves it if it is complete. If it can't be read, returns the list that an earlier run
// has saved.
std::optional<UpdateList> ReadListOrSavedOne(const std::string& received) {
    const fs::path file = GlobalConst::PersistentDataPath() / "checkupdateinfo.txt";
    std::optional<UpdateList> list = UpdateList::Read(received);
    if (list && list->isComplete) Attempt([&] { ReplaceFile(file, received); });
    if (list) return list;
    const std::string saved = ReadFile(file).value_or("");
    Debug::LogFormat("------ CheckUpdateInfo resp=>{0}", saved);
    return UpdateList::Read(saved);
}

}  // namespace

VersionUpdateManager::VersionUpdateManager() : m_installer(GlobalConst::PersistentDataPath()) {}

VersionUpdateManager::~VersionUpdateManager() {
    StopWorker();
}

void VersionUpdateManager::set_callbacks(Callbacks callbacks) {
    StopWorker();
    GetUpdateStepList();
    m_callbacks = std::move(callbacks);
}

void VersionUpdateManager::CallUpdateTips(TipsMessage tip) const {
    SafeInvoke(m_callbacks.OnUpdateTips, tip);
}

void VersionUpdateManager::ShowChecking(std::string_view textKey) const {
    SafeInvoke(m_callbacks.OnChangeProgressBarGoState, false);
    SafeInvoke(m_callbacks.OnUpdateCheckingTips, CommonFunction::GetLanguageTextString(textKey));
}

// --- the queue

void VersionUpdateManager::UpdateStep(UpdateStepType step, TipsMessage parameter) {
    const std::lock_guard guard(m_stepLock);
    UpdateStepList.push_back({step, parameter});
}

std::vector<UpdateStep> VersionUpdateManager::GetUpdateStepList() {
    const std::lock_guard guard(m_stepLock);
    return std::exchange(UpdateStepList, {});
}

// --- resources on the device

void VersionUpdateManager::CompleteInterruptedUpdate() {
    // If this fails, go back to the packaged version, which is better than a mixture of two versions.
    if (Attempt([this] { m_installer.Complete(); })) return;
    Preferences::Instance().Delete(kRepairedVersionKey);  // a repair would fail at the same update again
    ClearDownloadedResources();
    PackUtils::EmptyDirectory(m_installer.workFolder());
}

// Deletes the version file first: if it remained, the other files would never be downloaded again.
void VersionUpdateManager::ClearDownloadedResources() {
    const fs::path versionFile = GlobalConst::Instance().resVersionFile();
    std::error_code ignored;
    fs::remove(versionFile, ignored);
    for (const fs::path& entry :
         std::vector<fs::path>(fs::directory_iterator(versionFile.parent_path(), ignored), {})) {
        fs::remove_all(entry, ignored);
    }
}

void VersionUpdateManager::RepairAtNextStart(std::string_view address, std::string_view content) {
    const std::string file = FileOfAddress(address).string();
    const std::string folder = Loader::CCommonPath::AB_ROOT_DIR();
    if (!file.starts_with(folder)) return;
    Preferences& preferences = Preferences::Instance();
    const std::string repairs = preferences.GetText(kRepairsKey);
    const auto isRepaired = [&](const std::string& digest) { return repairs.find(digest) != repairs.npos; };
    // The name distinguishes empty files. Older versions of the game have stored digests without it.
    const std::string digest = PackUtils::GetMD5Str(Format("{0}\n{1}", file.substr(folder.size()), content));
    if (isRepaired(digest) || (!content.empty() && isRepaired(PackUtils::GetMD5Str(content)))) return;
    if (std::ranges::count(repairs, '|') >= kMostRepairs) return;

    const fs::path versionFile = GlobalConst::Instance().resVersionFile();
    std::error_code error;
    const char separator = fs::exists(versionFile, error) ? '|' : ' ';  // without the file, a repair is already due
    // If this can't be saved, there is no repair. Otherwise each start would repair the same bundle again.
    preferences.SetText(kRepairsKey, repairs + separator + digest);
    const int32_t repairedVersion = preferences.GetInt(kRepairedVersionKey);  // not 0 if a repair isn't complete yet
    preferences.SetInt(kRepairedVersionKey, std::max(repairedVersion, ReadDownloadedVersion()));
    preferences.Save();
    if (preferences.isSaved()) fs::remove(versionFile, error);
    if (preferences.isSaved() && !error) {
        SyncFolder(versionFile.parent_path());
        Debug::Log("The next start downloads the updates again.");
    } else {
        preferences.SetText(kRepairsKey, repairs);
        preferences.SetInt(kRepairedVersionKey, repairedVersion);
    }
}

void VersionUpdateManager::CheckAppData() {
    StopWorker();
    ShowChecking("CHECK_VERSOIN_TIPS");
    CompleteInterruptedUpdate();
    if (Preferences::Instance().GetText(GlobalConst::APP_VERSION_KEY) != GlobalConst::AppVersion()) {
        ClearDownloadedResources();
    }
    UpdateStep(UpdateStepType::CheckAppResVersionInfo);
}

Routine VersionUpdateManager::CheckAppResVersion() {
    Preferences::Instance().SetText(GlobalConst::APP_VERSION_KEY, GlobalConst::AppVersion());
    Attempt([] { Preferences::Instance().Save(); });
    ShowChecking("CHECK_VERSOIN_TIPS1");

    FileRequest packaged(Format("{0}/{1}/{2}", ResourceLoadManager::streamingAssetsPath(), GlobalConst::GamePlatPath,
                                GlobalConst::ResVersionFileName));
    Debug::LogFormat("path: {0}", packaged.url);
    co_await packaged.Send();
    if (!packaged.error.empty()) {
        Debug::LogErrorFormat("Check Version Failed:  {0}", packaged.error);
        QueueTip(TipsMessage::CheckAppResVersionError);
        co_return;
    }
    const int32_t packagedVersion = ReadPackagedVersion(packaged.bytes);
    const int32_t downloadedVersion = ReadDownloadedVersion();
    // An update for an older program has older scripts and tables, but would take precedence over the new packaged
    // ones.
    if (packagedVersion > downloadedVersion) ClearDownloadedResources();
    GlobalConst::Instance().ResVersion = std::max(packagedVersion, downloadedVersion);
    Attempt(CommonFunction::SaveResVersion);
    UpdateStep(UpdateStepType::ChangeVersionLabel);
    UpdateStep(UpdateStepType::CheckVersionInfo);
}

// --- the server's list of updates

Routine VersionUpdateManager::CheckUpdateInfo() {
    ShowChecking("CHECK_UPDATE_INFOR_TIPS");
    m_needLoad.reset();
    const std::string url = GlobalConst::Instance().Url_Resourcelist();
    if (!IsTrustedAddress(url)) {
        Debug::LogErrorFormat("{0} is error; An update list must come over https.", url);
        QueueTip(TipsMessage::VersionUpdateFaildNetWorkError);
        co_return;
    }
    HttpHelper http;
    const auto answer = http.GetResponseAsync(url);
    while (!answer->IsCompleted) co_await NextFrame();

    if (!answer->Error.empty()) {
        Debug::LogWarningFormat("{0} is error; {1}", url, answer->Error);
        if (SafeInvoke(IsNetworkRestricted)) {
            UpdateStep(UpdateStepType::NetworkRestricted, TipsMessage::NetworkRestricted);
        } else {
            QueueTip(TipsMessage::VersionUpdateFaildNetWorkError);
        }
    } else if (const auto list = ReadListOrSavedOne(answer->Content); list && list->isComplete) {
        HandleUpdateList(*list);
    } else {
        const std::string what = Format("CheckUpdateInfo resp=>{0} Content:{1}", url, answer->Content);
        SafeInvoke(m_callbacks.OnUnreadableList, what);
        Debug::LogError(what);
        QueueTip(TipsMessage::VersionUpdateFaildNetWorkError);
    }
}

void VersionUpdateManager::HandleUpdateList(const UpdateList& list) {
    BIGVersionDonwLoaderUrl = list.applicationUrl;
    if (list.wantsNewApplication) return CallUpdateTips(TipsMessage::VersionUpdateForce);
    try {
        m_needLoad = list.NextAfter(GlobalConst::Instance().ResVersion, GlobalConst::Instance().PlatId());
    } catch (const FormatError& error) {
        Debug::LogWarningFormat("The update list is malformed: {0}", error.what());
        return CallUpdateTips(TipsMessage::VersionUpdateFaildConfigError);
    }
    Preferences& preferences = Preferences::Instance();
    m_isRepairing = m_needLoad && m_needLoad->ResVer < preferences.GetInt(kRepairedVersionKey);
    if (!m_isRepairing) preferences.Delete(kRepairedVersionKey);
    UpdateStep(m_needLoad ? UpdateStepType::DownLoad : UpdateStepType::CheckNetState);
}

float VersionUpdateManager::GetUpdateResSize() const {
    return m_needLoad ? static_cast<float>(m_needLoad->ZipSize / (1024 * 1024)) : 0;
}

// --- the worker

void VersionUpdateManager::DownLoadRes() {
    StopWorker();
    ShowChecking("CHECK_VERSOIN_TIPS1");
    m_stop = {};
    m_stage = m_needLoad ? Stage::Download : Stage::Finish;
    m_worker.Start("resource update", kPauseBetweenStages, [this] { TakeWorkerStep(); });
}

void VersionUpdateManager::StopWorker() {
    m_stop.request_stop();
    m_worker.Stop();
}

void VersionUpdateManager::TakeWorkerStep() {
    TipsMessage failure = TipsMessage::NONE;
    switch (m_stage) {
        case Stage::Download:
            failure = Download(*m_needLoad);
            m_stage = Stage::Unpack;
            break;
        case Stage::Unpack:
            failure = ExtractZip(*m_needLoad);
            m_stage = Stage::Install;
            break;
        case Stage::Install:
            failure = Install();
            m_stage = Stage::Finish;
            break;
        case Stage::Finish:
            m_worker.Stop();
            if (m_isRepairing) {
                UpdateStep(UpdateStepType::CheckVersionInfo);
            } else {
                SafeInvoke(m_callbacks.OnUpdateFinished);
            }
            break;
    }
    if (failure == TipsMessage::NONE) return;
    m_worker.Stop();
    QueueTip(failure);
}

// Deletes the download of another update. All archives have the same name, so a note beside the archive says which one
// it is. Without a digest, the size shows that the server has replaced an archive.
void VersionUpdateManager::DropOtherDownloads(const ResVersionInfo& update) const {
    const fs::path noteFile = m_installer.workFolder() / "source.txt";
    const std::string content = update.md5Str.empty() ? std::to_string(update.ZipSize) : update.md5Str;
    const std::string note = Format("{0}\n{1}\n", update.Url, content);
    if (ReadFile(noteFile) == note) return;
    fs::remove_all(m_installer.workFolder());
    ReplaceFile(noteFile, note);
}

TipsMessage VersionUpdateManager::Download(const ResVersionInfo& update) {
    SafeInvoke(m_callbacks.OnDownLoadPeracent, 0, update.ZipSize);
    SafeInvoke(m_callbacks.OnChangeProgressBarGoState, true);
    SafeInvoke(m_callbacks.OnChangeCheckingTipsState, false);
    Downloader downloader(update.Url, m_installer.workFolder());
    downloader.onDownLoadPeracent = [&](int64_t currentSize, int64_t totalSize) {
        SafeInvoke(m_callbacks.OnDownLoadPeracent, currentSize, totalSize > 0 ? totalSize : update.ZipSize);
    };
    if (update.ZipSize > 0) downloader.mostBytes = update.ZipSize;
    m_archive = downloader.FilePath();
    if (Attempt([&] { DropOtherDownloads(update); }) && downloader.Download(m_stop.get_token())) {
        Debug::Log("Download over!!!");
        if (IsGenuine(update)) return TipsMessage::NONE;
    } else if (!downloader.isTooLong) {
        return TipsMessage::VersionUpdateFaildNetWorkError;
    }
    PackUtils::EmptyDirectory(m_installer.workFolder());
    return TipsMessage::VersionUpdateFaildCheckCRCError;
}

// Compares the archive with the digest from the list of updates, which comes from a trusted address. An archive without
// a digest must itself come from a trusted address.
bool VersionUpdateManager::IsGenuine(const ResVersionInfo& update) const {
    if (update.md5Str.empty()) return IsTrustedAddress(update.Url);
    std::ifstream file(m_archive, std::ios::binary);
    const std::string digest = PackUtils::GetMD5Str(file);
    Debug::LogFormat("MD5: {0} file: {1}", update.md5Str, digest);
    return digest == update.md5Str;
}

TipsMessage VersionUpdateManager::ExtractZip(const ResVersionInfo& update) {
    const auto tellProgress = [this](float share) { SafeInvoke(m_callbacks.OnDecompressionPeracent, share); };
    const auto unpack = [&] {
        try {
            m_installer.Unpack(m_archive, update.ResVer, tellProgress);
        } catch (const FormatError&) {
            // Deletes the archive, since unpacking it again would fail, too. After any other error, for example because
            // the disk is full, the next attempt needs no download.
            PackUtils::EmptyDirectory(m_installer.workFolder());
            throw;
        }
    };
    return Attempt(unpack) ? TipsMessage::NONE : TipsMessage::VersionUpdateFaildExtractZipError;
}

TipsMessage VersionUpdateManager::Install() {
    if (!Attempt([this] { GlobalConst::Instance().ResVersion = m_installer.Complete().value(); })) {
        return TipsMessage::VersionUpdateFaildExtractZipError;
    }
    UpdateStep(UpdateStepType::ChangeVersionLabel);
    return TipsMessage::NONE;
}

}  // namespace hc
