// What a template says should happen: functions that are called by name when a button is clicked or a bar has moved.
// "OnClose ../.." calls the described function OnClose of every component there that has it; without a path it is the
// component's own object. Several are separated by ";".
#pragma once

#include "stage/objects/References.h"

namespace hc {

struct BoundCall {
    std::string function;
    Ref<SceneObject> target;
};

struct BoundCalls : std::vector<BoundCall> {
    // Errors are logged, and so is a function that nobody has.
    void operator()() const;
};

template <>
struct TypeText<BoundCalls> {
    static std::string Write(const BoundCalls& calls);
    static BoundCalls Read(std::string_view text);  // only an empty one: a path needs its template

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override;
        void Repoint(void* value, const CopyMap& copies) const override;
    };
    static inline const Extra extra;
};

}  // namespace hc
