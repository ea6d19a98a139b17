// Functions that an XML template names, to be called when a button is clicked or a bar has moved. "OnClose ../.." calls
// the function OnClose on each component of the object "../.." that has registered it for reflection. Without a path,
// the function is called on the components of the button's or bar's own object. Several calls are separated by ";".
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
    // Accepts only an empty text, and throws FormatError for any other. The paths in a text are relative to an object,
    // which only Extra::Read knows.
    static BoundCalls Read(std::string_view text);

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override;
        void Repoint(void* value, const CopyMap& copies) const override;
    };
    static inline const Extra extra;
};

}  // namespace hc
