// The body shapes of players: each has a height, and a model part for each part of the body, from hair to shoes.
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
    MAX_COUNT,  // number of parts; also stands for "no part"
};
HC_ENUM_NAMES(eBodyPartName, Body, Hair, Upper, Lower, Shoes, Back, Suit, Glasses, Face, Necklace, Gloves, Wrist,
              MAX_COUNT)

struct RoleShape {
    using Parts = OrderedMap<eBodyPartName, uint32_t>;

    uint32_t roleShapeId = 0;
    uint32_t height = 0;
    Parts BodyData;  // in the order in which they were first set

    void SetBodyPart(eBodyPartName part, uint32_t partId) { BodyData.InsertOrAssign(part, partId); }
    // Returns the id of the model part that the shape has for a part of the body, or 0.
    uint32_t GetBodyPart(eBodyPartName part) const;
    uint32_t GetBodyPartByInt(int32_t part) const;
    // Returns where the part with that id is worn, or MAX_COUNT if the shape doesn't have it.
    eBodyPartName GetPartByFashionId(uint32_t partId) const;
    void CopyBodyPart(const Parts& parts) { BodyData = parts; }
    std::vector<uint32_t> GetPartsArray() const;
    std::string ToText() const;
};

class RoleShapeConfig : public ConfigBase {
public:
    RoleShapeConfig();

    // Returns nullptr, and logs an error, for an unknown id.
    const RoleShape* GetConfig(uint32_t roleShapeId) const;

    OrderedMap<uint32_t, RoleShape> configs;

private:
    void ReadConfigTxt(std::string_view text);
};

}  // namespace hc
