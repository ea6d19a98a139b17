/*
 * Copies pairs one by one between the two forms. ToList writes them in the map's order of
 * iteration, and ToMap refuses a repeated id instead of overwriting the earlier value.
 */
#include "schema/KeyValues.h"

#include "schema/Namespaces.h"
#include "schema/msg/Items.h"

namespace hc {

OrderedMap<uint32_t, uint32_t> ToMap(const std::vector<msg::KeyValueData>& list) {
    OrderedMap<uint32_t, uint32_t> map;
    for (const msg::KeyValueData& pair : list) map.InsertUnique(pair.id, pair.value);
    return map;
}

std::vector<msg::KeyValueData> ToList(const OrderedMap<uint32_t, uint32_t>& map) {
    std::vector<msg::KeyValueData> list;
    list.reserve(map.size());
    for (const auto& [id, value] : map) list.push_back({.id = id, .value = value});
    return list;
}

}  // namespace hc
