// Calls the phone's account and payment services. These functions don't wait for a response: it is sent later to
// PlatformCallbackMessage. On a computer, the responses are defined in data/tables/Phone.xml.
#pragma once

#include <string>

#include "client/common/SDKDefine.h"

namespace hc::LoginPayBridge {

void initSdk(SDKDefine::ShowPat store);
// The phone should send exactly one response to a login, but the response may come late, twice or never. login() and
// pay() throw an exception if the phone fails, so that the caller can notify the waiting player.
void login(SDKDefine::SdkPat pat);
void loginOut();
void pay(const std::string& productId, const std::string& request, SDKDefine::ShowPat store);
void getItemsInfo(SDKDefine::ShowPat store, const std::string& request);
void consumeItems(SDKDefine::ShowPat store);

}  // namespace hc::LoginPayBridge
