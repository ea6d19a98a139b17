// Calls the phone's account and payment services. These functions return at once, and the responses come later, to
// PlatformCallbackMessage. On a computer, the responses are defined in data/tables/Phone.xml.
#pragma once

#include <string>

#include "client/common/SDKDefine.h"

namespace hc::LoginPayBridge {

void initSdk(SDKDefine::ShowPat store);
// Leads to exactly one response. login() and pay() throw if the phone fails, because the waiting player must be told.
void login(SDKDefine::SdkPat pat);
void loginOut();
void pay(const std::string& productId, const std::string& request, SDKDefine::ShowPat store);
void getItemsInfo(SDKDefine::ShowPat store, const std::string& request);
void consumeItems(SDKDefine::ShowPat store);

}  // namespace hc::LoginPayBridge
