// A tag that is given with each request for an asset, so that bundles can be unloaded by tag. It has no effect on
// packaged resources. Only two tags have a special meaning. With etBytesFile, a queued request returns the file's
// bytes. With etDependencie, CSyncLoader marks bundles that it loads because another bundle depends on them.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class ResourceTag : int16_t {
    etSoundBg,
    etSoundEffect,
    etUISoundClick,
    etUISoundLua,
    etGameMatch,
    etGameMatch3v3,
    etGameMatch1v1,
    etGameMatchBlockStorm,
    etGameMatchBullFight,
    etGameMatchFreePractice,
    etGameMatchGrabPoint,
    etGameMatchGrabZone,
    etGameMatchGuild,
    etGameMatchPractice1v1,
    etGameMatchPVP,
    etLuaRes,
    etProtoRes,
    etPlayerAnim,
    etPlayerBody,
    etUIChallengeResult,
    etUIChallengeLoading,
    etUILoadingControl,
    etUILoginControl,
    etDynObject,
    etMatchResult,
    etMatchAtlas,
    etUIAtlas,
    etConfigRes,
    etHotFix,
    etUIPrefab,
    etUIFashionShop,
    etUIGuild,
    etUIRoleAcquire,
    etUISkill,
    etUIActive,
    etUICareer,
    etUISelectRole,
    etUITeam,
    etUIPack,
    etUIRoom,
    etUIFriendInfo,
    etUIShortSave,
    etPoolGameTime,
    etPoolOnScene,
    etPoolCache,
    etAtlasNotConfirmed,
    etPrefabNotConfirmed,
    etOtherNotConfirmed,
    etNeverRelease,
    etDefault,
    etBytesFile,
    etTextureBg,
    etDependencie,
    etNeverSave,
};
HC_ENUM_NAMES(ResourceTag, etSoundBg, etSoundEffect, etUISoundClick, etUISoundLua, etGameMatch, etGameMatch3v3,
              etGameMatch1v1, etGameMatchBlockStorm, etGameMatchBullFight, etGameMatchFreePractice,
              etGameMatchGrabPoint, etGameMatchGrabZone, etGameMatchGuild, etGameMatchPractice1v1, etGameMatchPVP,
              etLuaRes, etProtoRes, etPlayerAnim, etPlayerBody, etUIChallengeResult, etUIChallengeLoading,
              etUILoadingControl, etUILoginControl, etDynObject, etMatchResult, etMatchAtlas, etUIAtlas, etConfigRes,
              etHotFix, etUIPrefab, etUIFashionShop, etUIGuild, etUIRoleAcquire, etUISkill, etUIActive, etUICareer,
              etUISelectRole, etUITeam, etUIPack, etUIRoom, etUIFriendInfo, etUIShortSave, etPoolGameTime,
              etPoolOnScene, etPoolCache, etAtlasNotConfirmed, etPrefabNotConfirmed, etOtherNotConfirmed,
              etNeverRelease, etDefault, etBytesFile, etTextureBg, etDependencie, etNeverSave)

}  // namespace hc
