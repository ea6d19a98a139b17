/*
 * Shows a popup when a trigger matches the table, and stores either answer in Preferences under
 * one key. Each TryTrigger() reads that key first, so the flag in memory needs no loading at the
 * start.
 */
#include "client/platform/reports/AppCmtGuideManager.h"

#include "client/common/PhoneServices.h"
#include "client/common/Texts.h"
#include "client/platform/ServiceSettings.h"
#include "client/platform/reports/AppStoreCmtConfig.h"
#include "client/ui/Popups.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/play/Preferences.h"

namespace hc {

void AppCmtGuideManager::TryTrigger(uint32_t type, uint32_t value) {
    using CommonFunction::GetConstString;
    GetSwitchState();
    const AppStoreCmtConfig& table = *ConfigManager::GetConfig<AppStoreCmtConfig>();
    if (flag == 1 || !table.Condition(type, value)) return;
    const auto rate = [this](SceneObject&) {
        CallPhoneService("Activity", "RequestReview");
        SavePassedState();
    };
    const auto decline = [this](SceneObject&) { SavePassedState(); };
    // GetTxtContent() has a text here, because Condition() already returned false for a type
    // without a row.
    CommonFunction::ShowPopupMsg(GetConstString(*table.GetTxtContent(type)), nullptr, rate, decline,
                                 GetConstString("REVIEW_YES"), GetConstString("REVIEW_NO"));
}

void AppCmtGuideManager::GetSwitchState() {
    flag = Preferences::Instance().GetInt(ServiceSettings::Instance().reviewAnsweredKey);
}

void AppCmtGuideManager::SavePassedState() {
    // TryTrigger() tests for this value after reading it back.
    flag = 1;
    Preferences::Instance().SetInt(ServiceSettings::Instance().reviewAnsweredKey, flag);
    Preferences::Instance().Save();
}

}  // namespace hc
