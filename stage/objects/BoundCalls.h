// Functions that an XML template names, and that a component calls on an event, such as the click of a button.
// "OnClose ../.." calls the function OnClose on each component of the object "../.." that has registered it for
// reflection. Without a path, the function is called on the components of the button's own object. Several calls are
// separated by ";".
#pragma once

#include "stage/objects/References.h"

namespace hc {

struct BoundCall {
    std::string function;
    Ref<SceneObject> target;
};

struct BoundCalls : std::vector<BoundCall> {
    // Calls all functions. Logs an error if a function throws, or if no component has it.
    void operator()() const;
};

template <>
struct TypeText<BoundCalls> {
    static std::string Write(const BoundCalls& calls);
    // Throws FormatError unless the text is empty. Any other text has paths that start at an object, and only
    // Extra::Read knows this object.
    static BoundCalls Read(std::string_view text);

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override;
        void Repoint(void* value, const CopyMap& copies) const override;
    };
    static inline const Extra extra;
};

}  // namespace hc
