// Enumerations whose values are shared with the phone's account and payment services.
#pragma once

#include "base/EnumNames.h"

namespace hc::SDKDefine {

// The service whose account a player uses to log in. NORMAL means an account of the game itself.
enum class SdkPat { NORMAL, HUAWEI, GOOGLEPLAY, FACEBOOK, TWITTER, APPSTORE };
HC_ENUM_NAMES(SdkPat, NORMAL, HUAWEI, GOOGLEPLAY, FACEBOOK, TWITTER, APPSTORE)

// The app store for which the client is built. NORMAL means no store. The first scene's template sets it, and the
// desktop game counts as GOOGLE. APPSTORE isn't supported: such a client can't log in with its store, nor buy anything.
enum class ShowPat { NORMAL, HUAWEI, GOOGLE, APPSTORE };
HC_ENUM_NAMES(ShowPat, NORMAL, HUAWEI, GOOGLE, APPSTORE)

// A response from one of the phone's services contains the type of the request (ActionMode) and its result (ErrorCode).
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
