/*
 * Builds an Asset from a template and returns that template, or nullptr once it is destroyed.
 */
#include "client/resources/Asset.h"

#include "stage/objects/SceneObject.h"

namespace hc {

Asset::Asset(std::string name, const SceneObject& original)
    : m_name(std::move(name)), m_kind(AssetKind::Template), m_original(original) {}

SceneObject* Asset::original() const {
    return m_original.get();
}

}  // namespace hc
