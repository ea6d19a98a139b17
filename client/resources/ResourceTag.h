// The label that every load carries. Bundles are given back by it; for packaged resources it means nothing. Only two
// have a rule of their own: etBytesFile asks a queued load for the file's bytes, and the loaders give etDependencie to
// what they load for the sake of another bundle.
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
