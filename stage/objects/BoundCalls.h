// Functions that a template names, to be called when a button is clicked or a bar has moved. "OnClose ../.." calls the
// function OnClose on each component of the object "../.." that has registered it for reflection. Without a path, that
// is the component's own object. Several calls are separated by ";".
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
    static BoundCalls Read(std::string_view text);  // only for an empty text; Extra::Read reads all others

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override;
        void Repoint(void* value, const CopyMap& copies) const override;
    };
    static inline const Extra extra;
};

}  // namespace hc
