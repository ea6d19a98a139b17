// The bodies that players wear: for each shape its height and the part that it has at every place, from hair to
// shoes.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

enum class eBodyPartName : int32_t {
    Body,
    Hair,
    Upper,
    Lower,
    Shoes,
    Back,
    Suit,
    Glasses,
    Face,
    Necklace,
    Gloves,
    Wrist,
    MAX_COUNT,  // also: no part
};
HC_ENUM_NAMES(eBodyPartName, Body, Hair, Upper, Lower, Shoes, Back, Suit, Glasses, Face, Necklace, Gloves, Wrist,
              MAX_COUNT)

struct RoleShape {
    using Parts = OrderedMap<eBodyPartName, uint32_t>;

    uint32_t roleShapeId = 0;
    uint32_t height = 0;
    Parts BodyData;  // in the order in which they were first set

    void SetBodyPart(eBodyPartName part, uint32_t partId) { BodyData.InsertLast(part, partId); }
    // 0 for a part that the shape doesn't have.
    uint32_t GetBodyPart(eBodyPartName part) const;
    uint32_t GetBodyPartByInt(int32_t part) const;
    // Where a part is worn; MAX_COUNT for one that is not.
    eBodyPartName GetPartByFashionId(uint32_t partId) const;
    void CopyBodyPart(const Parts& parts) { BodyData = parts; }
    std::vector<uint32_t> GetPartsArray() const;
    std::string ToText() const;
};

class RoleShapeConfig : public ConfigBase {
public:
    RoleShapeConfig();

    // None, with a line in the log, for an unknown shape.
    const RoleShape* GetConfig(uint32_t roleShapeId) const;

    OrderedMap<uint32_t, RoleShape> configs;

private:
    void ReadConfigTxt(std::string_view text);
};

}  // namespace hc
