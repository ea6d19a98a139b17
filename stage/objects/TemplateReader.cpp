/*
 * Builds a tree of objects from XML text, below the world's template root. ReadObject, Fill and
 * ReadChild call each other for nested elements, and each element either adds something or changes
 * what came with the copy of another template. Members that are handles are collected on the way
 * and set at the end, when the whole tree exists. A mistake in an attribute or a nested element is
 * logged with its line, and reading goes on with the next one. Read returns nullptr if the XML is
 * invalid, has no object element at the top, or copies a template there that can't be had.
 */
#include "stage/objects/TemplateReader.h"

#include <algorithm>

#include "base/ClassInfo.h"
#include "base/Debug.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"

namespace hc {

SceneObject* TemplateReader::Read() {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(m_text.data(), m_text.size());
    if (!result) {
        LogError("not valid XML", result.offset, result.description());
        return nullptr;
    }
    const pugi::xml_node root = document.child("object");
    if (!root) {
        LogError("not a template", 0, "There is no <object>.");
        return nullptr;
    }
    SceneObject* const object = ReadObject(root, World::Instance().templateRoot());
    // The entries point into `document`, so they must be dealt with before this function returns.
    for (const PendingReference& open : m_references) {
        CatchAndLog(*open.object, open.node, [&] { ReadReference(open); });
    }
    return object;
}

SceneObject* TemplateReader::ReadObject(pugi::xml_node node, SceneObject& parent) {
    const std::string_view name = node.attribute("name").as_string();
    SceneObject* object = nullptr;
    if (const pugi::xml_attribute inner = node.attribute("template")) {
        // If the template doesn't exist or can't be read, Find() has already logged the error.
        const SceneObject* const original = Templates::Instance().Find(inner.value());
        if (!original) return nullptr;
        // InstantiateAs keeps the original's name as it is, where Instantiate would append
        // "(Clone)".
        object = &InstantiateAs(name.empty() ? std::string_view(original->name) : name, *original, &parent);
    } else {
        object = &SceneObject::Create(name, &parent);
    }
    Fill(*object, node);
    return object;
}

void TemplateReader::Fill(SceneObject& object, pugi::xml_node node) {
    ReadObjectAttributes(object, node);
    // Counted before any element is read, to tell what came with a template's copy from what this
    // element adds. With 2 copied children, indexes 0 and 1 are inherited, and an added child gets
    // index 2.
    const size_t children = object.childCount();
    const size_t components = object.componentCount();
    for (const pugi::xml_node child : node.children()) {
        if (child.type() != pugi::node_element) continue;
        CatchAndLog(object, child, [&] {
            if (std::string_view(child.name()) == "object") {
                ReadChild(object, child, children);
            } else {
                ReadComponent(object, child, components);
            }
        });
    }
}

void TemplateReader::ReadObjectAttributes(SceneObject& object, pugi::xml_node node) {
    for (const pugi::xml_attribute attribute : node.attributes()) {
        const std::string_view name = attribute.name();
        // ReadObject has already used both. If Fill changes a known child, the name may be a path
        // such as "Window/Box", which must not become the object's name.
        if (name == "name" || name == "template") continue;
        CatchAndLog(object, node, [&] {
            void* self = &object;
            const bool isOfObject = ClassInfoOf<SceneObject>()->FindMember(name, self) != nullptr;
            // What isn't a member of SceneObject is looked up in its transform, so one element can
            // set members of both.
            const SceneObject::Described target = object.GetDescribed(isOfObject ? "SceneObject" : "Transform");
            target.info->SetText(target.self, name, attribute.value());
        });
    }
}

void TemplateReader::ReadChild(SceneObject& object, pugi::xml_node node, size_t inherited) {
    const std::string_view name = node.attribute("name").as_string();
    const bool isPath = name.find('/') != name.npos;
    SceneObject* const known = object.Find(name);
    // A plain name only matches an inherited child, so a template can add several children of the
    // same name. For a path, the index says nothing, since the object found may have other
    // siblings. An element with a template attribute doesn't change a known child.
    if (known && (isPath || known->siblingIndex() < inherited) && !node.attribute("template")) {
        Fill(*known, node);
    } else if (isPath) {
        throw MissingError(Format("There is no object {0} to change.", name));
    } else if (!ReadObject(node, object)) {
        // Find() has logged why the inner template failed. This adds which child of this template
        // is missing because of it.
        throw MissingError(Format("The child {0} is left out.", name.empty() ? "without a name" : name));
    }
}

void TemplateReader::ReadComponent(SceneObject& object, pugi::xml_node node, size_t inherited) {
    const ComponentClass* const wanted = ComponentClass::Find(node.name());
    if (!wanted) throw MissingError(Format("There is no component class {0}.", node.name()));
    // If a template's copy has several components of this class, the first element changes the first one, the second
    // element the second one, and so on.
    size_t skipped = 0;
    for (auto at = node.previous_sibling(node.name()); at; at = at.previous_sibling(node.name())) ++skipped;
    Component* component = nullptr;
    for (size_t i = 0; i < inherited && !component; ++i) {
        // Compares the exact class, so a component of a derived class isn't taken. With two
        // inherited components, the third element starts with skipped at 2, passes both and adds a
        // new one.
        if (&object.component(i).componentClass() == wanted && skipped-- == 0) component = &object.component(i);
    }
    if (!component) component = &object.AddComponent(*wanted);

    for (const pugi::xml_attribute attribute : node.attributes()) {
        CatchAndLog(object, node, [&] {
            void* self = component->self();
            const MemberInfo* const member = wanted->info->FindMember(attribute.name(), self);
            if (member && member->canBeSet && dynamic_cast<const ReferenceType*>(member->type->extra)) {
                // The path may lead to an object that comes later in the text, so it can't be
                // followed yet.
                m_references.push_back({attribute, node, &object, member, self});
            } else {
                wanted->info->SetText(component->self(), attribute.name(), attribute.value());
            }
        });
    }
}

// Reads the handle into a temporary value and then hands it to the member's setter. If the path
// leads nowhere, Read throws first, and the member keeps the value it had. The cast is valid
// because ReadComponent only collects members whose type passed its dynamic_cast.
void TemplateReader::ReadReference(const PendingReference& open) {
    ValueStorage storage;
    void* const place = storage.Make(*open.member->type);
    static_cast<const ReferenceType*>(open.member->type->extra)->Read(place, open.attribute.value(), *open.object);
    open.member->set(open.self, place);
}

// Runs the step at once, so the lambdas can capture local variables by reference. What the step
// did before it threw isn't undone.
template <class F>
void TemplateReader::CatchAndLog(const SceneObject& object, pugi::xml_node node, F&& step) {
    try {
        step();
    } catch (const std::exception& exception) {
        LogError(object.path(), node.offset_debug(), exception.what());
    }
}

void TemplateReader::LogError(std::string_view where, std::ptrdiff_t offset, std::string_view message) const {
    // The offset counts the text in UTF-8. If the file has another encoding, it may be larger than the file.
    const std::ptrdiff_t end = std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(m_text));
    const auto line = std::count(m_text.begin(), m_text.begin() + end, '\n') + 1;
    Debug::LogErrorFormat("Template {0}, line {1}, {2}: {3}", m_name, line, where, message);
}

}  // namespace hc
