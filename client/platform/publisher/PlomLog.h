// Records of what a player does, for the publisher, and functions that send them. A function does nothing if its record
// is nullptr or of another type.
#pragma once

#include <cstdint>
#include <string>

namespace PlomLog {

struct PlomLogBaseData {
    virtual ~PlomLogBaseData() = default;
    int32_t roleLevel() const;
    int32_t roleVipLevel() const;
};

struct PlomLogRoleItemUpdate : PlomLogBaseData {
    std::string updateType;  // "0" used, "1" bought
    std::string itemId, itemName;
    int32_t itemCount = 0;
    std::string custom;
};

struct PlomLogRolePropUpdate : PlomLogBaseData {
    std::string propKey;
    int32_t propValue = 0;
    int32_t rangeability = 0;  // the change of propValue
};

struct PlomLogRoleCardUpdate : PlomLogBaseData {
    static constexpr const char* propKey = "add";
    std::string cardId, cardName, newValue, oldValue;
};

struct PlomLogRoleStage : PlomLogBaseData {
    std::string stageId, stageName, detail;
};

namespace PlomUtils {

// These two send the record to the analytics service.
void SendVescorLogRoleItemUpdate(const PlomLogBaseData* record);
void SendVescorLogRolePropUpdate(const PlomLogBaseData* record);
// These two write the record to the publisher's log, as JSON.
void SendVescorLogRoleCardUpdate(const PlomLogBaseData* record);
void SendVescorLogRoleStage(const PlomLogBaseData* record);

}  // namespace PlomUtils

}  // namespace PlomLog
