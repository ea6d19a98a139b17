// One item that the account owns: what the platform last said of it, joined with its row in the goods table.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "schema/Namespaces.h"
#include "schema/msg/Items.h"

namespace hc {

struct GoodsAttrConfig;

class Goods : public Referable {
public:
    static constexpr uint32_t kForever = 2147483647;  // as time left: never runs out

    Goods() = default;
    explicit Goods(const msg::GoodsProto& data) { Init(data); }

    // Also for an update, in which a 0 means that the number has not changed.
    void Init(const msg::GoodsProto& data);

    // What the table says of such goods; none if it doesn't know them.
    static const GoodsAttrConfig* RowOf(uint32_t id);

    // What it is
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
    uint32_t GetUseLimit() const { return useLimit; }  // the lowest level that may use it
    bool CanSell() const { return canSell; }
    const msg::GoodsProto& GetProto() const { return proto; }

    // How it stands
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

    // Time, in seconds. The last three may be called from the countdown's thread.
    uint32_t GetStartTime() const { return proto.time_start; }
    uint32_t GetTimeLeft() const { return proto.time_left; }  // as the platform last said
    uint32_t getTimeLeft() const { return _timeLeft; }        // as counted down since
    bool isUsed() const { return _isUsed; }
    void decreaseTimeLeft();

private:
    void TakeRow(const GoodsAttrConfig& row);
    uint32_t TakeSubCategory(const GoodsAttrConfig& row);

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
