// The calls that the phone's account and payment services take. None of them waits: the answers come later, to
// PlatformCallbackMessage. On a computer data/tables/Phone.xml gives them.
#pragma once

#include <string>

#include "client/common/SDKDefine.h"

namespace hc::LoginPayBridge {

void initSdk(SDKDefine::ShowPat store);
// Answered exactly once. Like `pay` it throws when the phone fails: the player is waiting, and has to be told.
void login(SDKDefine::SdkPat pat);
void loginOut();
void pay(const std::string& productId, const std::string& request, SDKDefine::ShowPat store);
void getItemsInfo(SDKDefine::ShowPat store, const std::string& request);
void consumeItems(SDKDefine::ShowPat store);

}  // namespace hc::LoginPayBridge
