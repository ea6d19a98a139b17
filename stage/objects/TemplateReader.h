// Makes the object of one template out of its text; Templates.h shows the form. Every error is logged with the line
// and the object, and ends only what it stands in.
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

    // The object stands below World::templateRoot(). None when the text is no template at all.
    SceneObject* Read();

private:
    // Attributes that point to objects are read last, when all objects are there.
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
    // The first `inherited` children or components came with another template, and can be changed.
    void ReadChild(SceneObject& object, pugi::xml_node node, size_t inherited);
    void ReadComponent(SceneObject& object, pugi::xml_node node, size_t inherited);
    void ReadReference(const PendingReference& open);
    template <class F>
    void Fence(const SceneObject& object, pugi::xml_node node, F&& step);
    void LogError(std::string_view where, std::ptrdiff_t offset, std::string_view message) const;

    std::string m_name;
    const std::string& m_text;
    std::vector<PendingReference> m_references;
};

}  // namespace hc
