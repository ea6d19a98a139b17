// The steps that VersionUpdateManager requests from the screen of the version check, and the tips that this screen can
// show.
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
    TipsMessage Parameter = TipsMessage::NONE;  // the tip for ShowTipsMessage
};

}  // namespace hc
