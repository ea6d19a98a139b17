// One item that the account owns: the platform's latest record of it, and its row in the goods table.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "schema/Namespaces.h"
#include "schema/msg/Items.h"

namespace hc {

struct GoodsAttrConfig;

class Goods : public Referable, public std::enable_shared_from_this<Goods> {
public:
    static constexpr uint32_t kForever = 2147483647;  // the time left of an item that never expires

    Goods() = default;
    explicit Goods(const msg::GoodsProto& data) { Init(data); }

    // Takes a whole record or an update. In an update, a number that is 0 hasn't changed.
    void Init(const msg::GoodsProto& data);

    // Returns the item's row in the goods table, or nullptr if the id is unknown.
    static const GoodsAttrConfig* RowOf(uint32_t id);

    // Identity and type
    const std::string& GetUUID() const { return uuid; }
    uint32_t GetID() const { return proto.id; }
    const std::string& GetName() const { return name; }
    const std::string& GetPurpose() const { return purpose; }
    const std::string& GetIcon() const { return icon; }
    msg::GoodsCategory GetCategory() const { return proto.category; }
    msg::GoodsSubCategory GetSubCategory() const { return subCategory; }
    msg::BadgeCG GetBadgeCategory() const { return badgeCategory; }
    bool IsInjectExp() const;
    bool CanUser() const { return useType > 1; }
    uint32_t GetUseType() const { return useType; }
    uint32_t GetUseLimit() const { return useLimit; }  // lowest player level that may use it
    bool CanSell() const { return canSell; }
    const msg::GoodsProto& GetProto() const { return proto; }

    // Current state
    uint32_t GetNum() const { return num; }
    void SetNum(uint32_t value) { num = value; }
    uint32_t GetLevel() const { return level; }
    void SetLevel(uint32_t value) { level = value; }
    msg::GoodsQuality GetQuality() const { return quality; }
    void SetQuality(msg::GoodsQuality value) { quality = value; }
    uint32_t GetExp() const { return _exp; }
    void SetExp(uint32_t value) { _exp = value; }
    bool IsEquip() const { return is_equip; }
    void Equip() { is_equip = true; }
    void Unequip() { is_equip = false; }

    // Clothing
    const std::vector<uint32_t>& GetFashionSubCategory() const { return _fashionSubCategory; }
    const std::vector<uint32_t>& GetFashionAttrIDList() const { return proto.fashion_attr_id; }
    bool IsSuit() const { return suit_id != 0; }
    uint32_t GetSuitID() const { return suit_id; }
    const std::string& GetSubName() const { return subName; }
    static std::string GetFashionAtlas(uint32_t fashionid);

    // Times are in seconds. The countdown's thread may call getTimeLeft(), isUsed() and decreaseTimeLeft().
    uint32_t GetStartTime() const { return proto.time_start; }
    uint32_t GetTimeLeft() const { return proto.time_left; }  // as last received from the platform
    uint32_t getTimeLeft() const { return _timeLeft; }        // as counted down since then
    bool isUsed() const { return _isUsed; }
    void decreaseTimeLeft();

private:
    void FillFromRow(const GoodsAttrConfig& row);
    uint32_t SetSubCategory(const GoodsAttrConfig& row);

    msg::GoodsProto proto;
    std::string uuid, name, purpose, subName, icon;
    msg::GoodsSubCategory subCategory{};
    msg::BadgeCG badgeCategory{};
    std::vector<uint32_t> _fashionSubCategory;
    msg::GoodsQuality quality{};
    uint32_t suit_id = 0, num = 0, level = 0, _exp = 0, useType = 0, useLimit = 0;
    bool is_equip = false, canSell = false;
    std::atomic<uint32_t> _timeLeft = 0;
    std::atomic<bool> _isUsed = false;
};

}  // namespace hc
