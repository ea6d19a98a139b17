// Reads the rows of an XML table into plain records. Each member comes from the child element with its name. This is
// for small tables that contain only numbers and texts; every row must have all elements.
//
//     const auto fruits = LoadXml<Fruit>(text, {{"name", &Fruit::name}, {"weight", &Fruit::weight}});
#pragma once

#include <initializer_list>
#include <variant>

#include "base/Debug.h"
#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

template <class Row>
struct XmlField {
    const char* name;
    std::variant<int32_t Row::*, uint32_t Row::*, std::string Row::*> member;

    std::string_view TypeName() const {
        constexpr std::string_view kNames[] = {"Int32", "UInt32", "String"};
        return kNames[member.index()];
    }
};

// Returns the rows by their "ID". A row without a valid ID is logged and left out. Throws for a missing element, an
// invalid number or a repeated ID.
template <class Row>
OrderedMap<uint32_t, Row> LoadXml(std::string_view text, std::initializer_list<XmlField<Row>> fields) {
    const pugi::xml_document document = LoadXmlConfig(text);
    OrderedMap<uint32_t, Row> rows;
    ForEachRow(text, document.document_element(), [&](pugi::xml_node element) {
        const std::string rowName = ConfigBase::NameOf(typeid(Row));
        const char* idText = element.child("ID").text().get();
        const auto id = ParseNumber<uint32_t>(idText);
        if (!id) {
            Debug::LogErrorFormat("LoadXml Error : {0} ID={1}", rowName, idText);
            return;
        }
        Row row;
        for (const XmlField<Row>& field : fields) {
            if (!element.child(field.name)) {
                Debug::LogErrorFormat("LoadXml Error : {0} not find filed {1} type {2}", rowName, field.name,
                                      field.TypeName());
            }
            const std::string_view cell = RequireText(element, field.name);
            const auto read = [&](auto member) {
                row.*member = ReadStrict<std::remove_reference_t<decltype(row.*member)>>(cell);
            };
            std::visit(read, field.member);
        }
        rows.InsertUnique(*id, std::move(row));
    });
    return rows;
}

}  // namespace hc
