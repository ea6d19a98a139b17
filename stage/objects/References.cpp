/*
 * Passes a path to the templates without its "@", or else to SceneObject::Find, and turns a
 * nullptr from either into a MissingError.
 */
#include "stage/objects/References.h"

#include "stage/objects/Templates.h"

namespace hc {

SceneObject& FindReferred(std::string_view path, const SceneObject& from) {
    const bool isTemplate = path.starts_with('@');
    SceneObject* const found = isTemplate ? Templates::Instance().Find(path.substr(1)) : from.Find(path);
    if (!found) throw MissingError(Format("There is no object \"{0}\".", path));
    return *found;
}

}  // namespace hc
