// What the version check's screen is asked to do next, and the tips that it may show.
#pragma once

#include <cstdint>

namespace hc {

enum class UpdateStepType : int32_t {
    CheckAppDataInfo,
    CheckAppResVersionInfo,
    CheckVersionInfo,
    UpdateVersionFinish,
    ChangeVersionLabel,
    DownLoad,
    ShowTipsMessage,
    ChangeProgressBarStae,
    CheckNetState,
    BundleInitError,
    LoadStartUpScene,
    NetworkRestricted,
    CheckOBB,
};

enum class TipsMessage : int32_t {
    NONE,
    CheckAppResVersionError,
    VersionUpdateForce,
    VersionUpdateFree,
    VersionAndroidFailed,
    VersionUpdateFaildConfigError,
    VersionUpdateFaildNetWorkError,
    VersionUpdateFaildExtractZipError,
    NotWifi,
    AanalysisStreamAssetsInfoFail,
    VersionUpdateFaildCheckCRCError,
    NetworkRestricted,
    DLL_UPDATE,
    OBB_BREAK_NEED_DOWNLOAD,
};

struct UpdateStep {
    UpdateStepType Step;
    TipsMessage Parameter = TipsMessage::NONE;  // of ShowTipsMessage
};

}  // namespace hc
