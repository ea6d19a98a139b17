/*
 * Loads body shapes from a text table and finds them by id. Two columns fill fixed fields, and the
 * remaining columns go to ReadPart, which takes the part of the body from the column's name. A
 * shape stores its parts in a map, which its own methods search by part or by model id.
 */
#include "matchcore/config/RoleShapeConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

constexpr std::string_view kRoleShape = "RoleShape";

// Reads a body part. The column's name is the part's name or number.
void ReadPart(RoleShape& shape, std::string_view column, std::string_view cell) {
    // Names are tried before numbers, so the columns "Lower" and "3" both set Lower. A column that
    // is neither is skipped. A cell that isn't a number sets the part to 0.
    auto part = EnumValue<eBodyPartName>(column);
    if (!part) {
        if (const auto number = ParseNumber<int32_t>(column)) part = static_cast<eBodyPartName>(*number);
    }
    if (part) shape.SetBodyPart(*part, ParseOr<uint32_t>(cell));
}

}  // namespace

uint32_t RoleShape::GetBodyPart(eBodyPartName part) const {
    const uint32_t* partId = BodyData.Find(part);
    return partId ? *partId : 0;
}

uint32_t RoleShape::GetBodyPartByInt(int32_t part) const {
    if (part >= 0 && part <= static_cast<int32_t>(eBodyPartName::MAX_COUNT)) {
        return GetBodyPart(static_cast<eBodyPartName>(part));
    }
    Debug::LogErrorFormat("Can't get part of eBodyPartName: {0}", part);
    return 0;
}

eBodyPartName RoleShape::GetPartByFashionId(uint32_t partId) const {
    // If two parts have the same id, the one that was set first is returned.
    for (const auto& [part, id] : BodyData) {
        if (id == partId) return part;
    }
    return eBodyPartName::MAX_COUNT;
}

std::vector<uint32_t> RoleShape::GetPartsArray() const {
    std::vector<uint32_t> ids;
    for (const auto& [_, id] : BodyData) ids.push_back(id);
    return ids;
}

std::string RoleShape::ToText() const {
    std::string text = " ";
    for (const auto& [part, id] : BodyData) text += Format("{0} : {1}", part, id);
    return text;
}

RoleShapeConfig::RoleShapeConfig() {
    RegisterFile(std::string(kRoleShape), [this](std::string_view text) { ReadConfigTxt(text); });
}

void RoleShapeConfig::ReadConfigTxt(std::string_view text) {
    // Not static, because Others needs the text of this table to add readers for its columns. It
    // has to run before Read.
    TableReader<RoleShape> columns = {
        {"role_shape_id", &RoleShape::roleShapeId},
        {"Height", &RoleShape::height},
    };
    columns.Others(text, ReadPart);
    // The first row with an id wins; later rows with that id are dropped.
    columns.Read(text, [this](RoleShape& shape) { configs.InsertIfAbsent(shape.roleShapeId, shape); });
}

const RoleShape* RoleShapeConfig::GetConfig(uint32_t roleShapeId) const {
    CheckState();
    const RoleShape* shape = configs.Find(roleShapeId);
    if (!shape) Debug::LogErrorFormat("【配置问题】{0} role_shape_id={1} 没有找到", kRoleShape, roleShapeId);
    return shape;
}

}  // namespace hc
