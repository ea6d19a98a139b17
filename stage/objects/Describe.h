// Makes a class of components known by name, to templates, clips, copies and scripts. Include it only in files of
// descriptions, which hold one function that the program calls when it starts:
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

// Describes SceneObject, Transform and Component, once. All others build on them.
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
