// Functions for a service that finds out which advert brought a player. We have no such service, so they only write to
// the publisher's debug log, or do nothing.
#pragma once

#include <string_view>

#include "base/Format.h"
#include "client/platform/publisher/SDKUtils.h"

namespace hc::AdUtil {

using RUKGame::SDKUtils::SDKDebug;
using Text = std::string_view;

inline void LogLevel(int level) {
    SDKDebug("[日志]", Format("LogLevel = {0}", level));
}
inline void LogOpenApp() {}
inline void LogOpenCharge(Text contentId, Text contentType, Text currency, double price) {
    SDKDebug("[日志]", Format("充值下单 . id =  {0}_contentType = {1} _currency = {2} _price = {3}", contentId,
                              contentType, currency, price));
}
inline void LogRegist(Text registrationMethod) {
    SDKDebug("[广告日志]", "注册 . ");
}
inline void LogCompletedGuide(Text contentId, bool success, bool isAllOk) {
    SDKDebug("[广告日志]", "完成新手引导 . ");
}
inline void LogUnlockedAchievement(Text description) {
    SDKDebug("[广告日志]", Format("球员生涯-解锁成就 . {0}", description));
}
inline void LogLogin() {
    SDKDebug("[广告日志]", "登录 . ");
}
inline void LogUpdateRes() {
    SDKDebug("[广告日志]", "资源更新 . ");
}

}  // namespace hc::AdUtil
