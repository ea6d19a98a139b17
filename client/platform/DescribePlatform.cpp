/*
 * Registers the login classes here and leaves the rest of the module to DescribePhoneServices(),
 * so a caller needs only DescribePlatform().
 */
#include "client/platform/DescribePlatform.h"

#include "client/platform/AccountWindow.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/PlatformCallbackMessage.h"
#include "stage/objects/Describe.h"

namespace hc {

namespace {

// The lists use the C++ names as they are spelled, for example SetFristGuid or DelRechangeInfo.
// Correcting a spelling changes the name that scripts have to use, so such a change must be made
// in the scripts too.
void DescribeLogin() {
    DescribeComponent<AccountWindow>("AccountWindow");
    DescribeComponent<PlatformCallbackMessage>("PlatformCallbackMessage")
        .HC_FUNCTIONS(PlatformCallbackMessage, PlatformCallback, onAndroidPayResultSuccess, onAndroidPayResultFailed,
                      onIOSPayResultSuccess, onIOSPayResultReStore, onIOSPayResultFailed);
    // The functions for accounts and credentials are left out, since no script needs them.
    ClassInfo::Describe<LoginIDManager>("LoginIDManager")
        .Constructor<>()
        .HC_FUNCTIONS(LoginIDManager, SetFristGuid, GetFristGuid, SetAnnouceVersion, GetAnnounceVersion,
                      SetFirstPractice, GetFirstPractice, Save, AddRechargeInfo, DelRechangeInfo, CheckRechangeInfo,
                      ClearRechangeInfo, IsFristLoginFB, SetFristLoginFB);
}

}  // namespace

void DescribePlatform() {
    DescribeLogin();
    DescribePhoneServices();
}

}  // namespace hc
