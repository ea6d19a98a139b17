// Registers component classes for reflection. XML templates, clips and scripts can then use them by name, and the copy
// of an object gets the values of the members that templates can set. In stage/ and client/, only World.cpp and the
// Describe….cpp files should include this header. Each Describe….cpp file has one function, which the program calls
// when it starts:
//
//     void DescribeLights() {
//         DescribeComponent<Lamp>("Lamp").Member<&Lamp::brightness>("brightness");
//         DescribeComponent<Torch, Lamp>("Torch");
//     }
#pragma once

#include "base/ClassInfo.h"
#include "stage/maths/TypeTexts.h"
#include "stage/objects/ComponentClass.h"
#include "stage/objects/References.h"

namespace hc {

template <>
struct TypeText<Layer> {
    static std::string Write(const Layer& layer) { return layer.name(); }
    static Layer Read(std::string_view text) { return Layer(text); }
};
template <>
struct TypeText<Tag> {
    static std::string Write(const Tag& tag) { return tag.name(); }
    static Tag Read(std::string_view text) { return Tag(text); }
};

// Registers SceneObject, Transform and Component, on which all other descriptions build. Repeated calls do nothing.
void DescribeObjects();

template <class T, class Base = Component>
ClassInfo::Description<T, Base> DescribeComponent(std::string_view name) {
    DescribeObjects();
    auto description = ClassInfo::Describe<T, Base>(name);
    ComponentClassOf<T>().info = &static_cast<const ClassInfo&>(description);
    ComponentClass::Register(ComponentClassOf<T>());
    return description;
}

}  // namespace hc
