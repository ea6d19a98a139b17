// Enumerations whose numbers the phone's account and payment services use, too.
#pragma once

#include "base/EnumNames.h"

namespace hc::SDKDefine {

// Whose account a login uses; NORMAL is the game's own.
enum class SdkPat { NORMAL, HUAWEI, GOOGLEPLAY, FACEBOOK, TWITTER, APPSTORE };
HC_ENUM_NAMES(SdkPat, NORMAL, HUAWEI, GOOGLEPLAY, FACEBOOK, TWITTER, APPSTORE)

// The store for which the client is built; NORMAL is none.
enum class ShowPat { NORMAL, HUAWEI, GOOGLE, APPSTORE };
HC_ENUM_NAMES(ShowPat, NORMAL, HUAWEI, GOOGLE, APPSTORE)

// These say what a response of the phone is about, and how the request went.
enum class ActionMode { INIT, LOGIN, LOGINOUT, PAY, GETINFO, CONSUME };
enum class ErrorCode { SUCCESS, FAILED, NOTLOGIN, NOTPAYSUPPORTED };

// The builds in which players pay through the store.
inline constexpr ShowPat NeedSdkPays[] = {ShowPat::HUAWEI, ShowPat::GOOGLE};

}  // namespace hc::SDKDefine

namespace SDKManager {

// The channel through which a player logs in.
enum class LoginPlat { PlatML = 1, PlatDovra = 2, PlatGuest = 3, PlatPC = 20, PlatVescor = 100 };
HC_ENUM_NAMES(LoginPlat, PlatML, PlatDovra, PlatGuest, PlatPC, PlatVescor)

}  // namespace SDKManager
