// Builds a template's object from its XML text; Templates.h shows the format. Each error is logged with its line and
// object, and only the attribute or element that caused it is left out.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "stage/objects/References.h"

namespace hc {

struct MemberInfo;

class TemplateReader {
public:
    TemplateReader(std::string_view name, const std::string& text) : m_name(name), m_text(text) {}

    // Returns the object, which is below World::templateRoot(), or nullptr if the text can't be read.
    SceneObject* Read();

private:
    // An attribute that points to an object. Such attributes are read last, when all objects exist.
    struct PendingReference {
        pugi::xml_attribute attribute;
        pugi::xml_node node;
        SceneObject* object;
        const MemberInfo* member;
        void* self;
    };

    SceneObject* ReadObject(pugi::xml_node node, SceneObject& parent);
    void Fill(SceneObject& object, pugi::xml_node node);
    void ReadObjectAttributes(SceneObject& object, pugi::xml_node node);
    // ReadChild() and ReadComponent() read the XML element of a child or component of `object`. The object's first
    // `inherited` children or components were copied from another template. If the element matches one of them, these
    // functions change that copy instead of adding a new child or component.
    void ReadChild(SceneObject& object, pugi::xml_node node, size_t inherited);
    void ReadComponent(SceneObject& object, pugi::xml_node node, size_t inherited);
    // Sets a member to the object or component to which its attribute points.
    void ReadReference(const PendingReference& open);
    // Calls `step`. If it throws, logs the error with the object's path and the line of `node`.
    template <class F>
    void CatchAndLog(const SceneObject& object, pugi::xml_node node, F&& step);
    void LogError(std::string_view where, std::ptrdiff_t offset, std::string_view message) const;

    std::string m_name;
    const std::string& m_text;
    std::vector<PendingReference> m_references;
};

}  // namespace hc
