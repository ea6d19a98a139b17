// One basketball player whom the account owns: the platform's record of him, his attributes as the server calculates
// them, and the bonuses from his skills and clothes.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "client/account/AccountRecords.h"
#include "schema/msg/Enums.h"

namespace hc {

struct RoleBaseData;

class Role : public Referable, public std::enable_shared_from_this<Role> {
public:
    explicit Role(SharedRecord<msg::RoleInfo> info);

    uint32_t ID() const;
    uint32_t m_id() const { return ID(); }
    // These return an empty name and position 0 if the roster (BaseDataConfig) doesn't have the role.
    std::string m_name() const;
    msg::PositionType m_position() const;

    uint32_t RoleType() const;  // 1: owned, 2: free for a limited time, 3: on trial
    uint32_t OwnLimitTime() const;
    uint32_t GetQuality() const;
    void SetQuality(uint32_t q);
    uint32_t Getproficiency() const;
    uint32_t GetGrade() const;

    // Attributes, by their ids.
    const OrderedMap<uint32_t, uint32_t>& m_PlayerAttriData() const { return m_attributes; }
    void SetPlayerAttriData();  // takes the attributes from the role's record
    void SetPlayerAttriData(const std::vector<msg::KeyValueData>& list);
    void RefreshPlayerAttriData(uint32_t key, uint32_t value);
    void SetRestAttributePoint();
    uint32_t GetAttriNumByID(uint32_t id) const;
    uint32_t GetAttrAddNum(uint32_t id) const;  // the role's value minus the roster's; wraps if negative
    uint32_t GetPassiveAddNum(uint32_t id) const;
    uint32_t GetFashionAddNum(uint32_t id) const;
    bool IsAttrisChanged() const;

    SharedRecord<msg::RoleInfo> m_roleInfo;  // never nullptr
    uint32_t m_RestAttributePoint = 0;

private:
    const RoleBaseData* Base() const;
    uint32_t BaseValue(uint32_t id) const;

    mutable const RoleBaseData* roleBase = nullptr;
    OrderedMap<uint32_t, uint32_t> m_attributes;
};

}  // namespace hc
