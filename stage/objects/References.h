// Lets XML templates set members that are handles to objects or components. The text is a path that starts at the
// member's own object: "Icon/Glow", "..", "../Door", or "." for that object itself. Several paths are separated by ";".
// "@GUI/Row" refers to the template "GUI/Row". In a copied tree of objects, handles that pointed into the original tree
// point into the copy.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Text.h"
#include "base/TypeText.h"
#include "stage/objects/SceneObject.h"

namespace hc {

// Maps the objects and components of a tree to those of its copy.
using CopyMap = std::unordered_map<const Referable*, Referable*>;

// Reads and copies values that point to scene objects. For each type T of such values, `TypeText<T>::extra` is a
// ReferenceType.
class ReferenceType : public TypeExtra {
public:
    virtual void Read(void* value, std::string_view text, const SceneObject& from) const = 0;
    virtual void Repoint(void* value, const CopyMap& copies) const = 0;
};

// Finds the object at `path`, relative to `from`. After an "@", the path is the name of a template instead. Throws
// MissingError if there is no such object or template.
SceneObject& FindReferred(std::string_view path, const SceneObject& from);

template <class T>
Ref<T> ReadRef(std::string_view path, const SceneObject& from) {
    if (path.empty()) return {};
    SceneObject& object = FindReferred(path, from);
    if constexpr (std::is_same_v<T, SceneObject>) {
        return object;
    } else {
        T* const component = object.GetComponent<T>();
        if (!component) throw MissingError(Format("\"{0}\" has no component of the required class.", path));
        return component;
    }
}

template <class T>
void RepointRef(Ref<T>& ref, const CopyMap& copies) {
    const auto copy = copies.find(ref.get());
    if (copy != copies.end()) ref = static_cast<T*>(copy->second);
}

template <class T>
concept InScene = std::same_as<T, SceneObject> || std::derived_from<T, Component>;

template <InScene T>
struct TypeText<Ref<T>> {
    static std::string Write(const Ref<T>& ref) { return ref ? ref->ToString() : std::string(); }
    static Ref<T> Read(std::string_view text) {
        if (!text.empty()) throw FormatError("A handle can only be set in a template.");
        return {};
    }

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override {
            *static_cast<Ref<T>*>(value) = ReadRef<T>(text, from);
        }
        void Repoint(void* value, const CopyMap& copies) const override {
            RepointRef(*static_cast<Ref<T>*>(value), copies);
        }
    };
    static inline const Extra extra;
};

template <InScene T>
struct TypeText<std::vector<Ref<T>>> {
    static std::string Write(const std::vector<Ref<T>>& refs) {
        std::string text;
        for (const Ref<T>& ref : refs) text += (text.empty() ? "" : ";") + TypeText<Ref<T>>::Write(ref);
        return text;
    }
    static std::vector<Ref<T>> Read(std::string_view text) {
        TypeText<Ref<T>>::Read(text);
        return {};
    }

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override {
            auto& refs = *static_cast<std::vector<Ref<T>>*>(value);
            refs.clear();
            if (text.empty()) return;
            for (const std::string_view path : Split(text, ';')) refs.push_back(ReadRef<T>(Trim(path), from));
        }
        void Repoint(void* value, const CopyMap& copies) const override {
            for (Ref<T>& ref : *static_cast<std::vector<Ref<T>>*>(value)) RepointRef(ref, copies);
        }
    };
    static inline const Extra extra;
};

}  // namespace hc
