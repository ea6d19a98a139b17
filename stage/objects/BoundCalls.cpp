/*
 * Calls the functions that are bound to an event, and converts their list to and from text.
 * Extra::Read resolves each path from the object that it is given, and Extra::Repoint adapts the
 * targets when that object is copied.
 */
#include "stage/objects/BoundCalls.h"

#include "base/Debug.h"

namespace hc {

void BoundCalls::operator()() const {
    // Copies the list, because a called function may change it.
    const BoundCalls now = *this;
    for (const BoundCall& call : now) {
        // A call whose target is empty is skipped without a log.
        if (call.target && call.target->CallAll(call.function) == 0) {
            Debug::LogErrorFormat("{0}: no component has a function \"{1}\".", *call.target, call.function);
        }
    }
}

std::string TypeText<BoundCalls>::Write(const BoundCalls& calls) {
    std::string text;
    for (const BoundCall& call : calls) {
        text += (text.empty() ? "" : "; ") + call.function + " " + TypeText<Ref<SceneObject>>::Write(call.target);
    }
    return text;
}

BoundCalls TypeText<BoundCalls>::Read(std::string_view text) {
    if (!text.empty()) throw FormatError("Bound calls can only be set in a template.");
    return {};
}

void TypeText<BoundCalls>::Extra::Read(void* value, std::string_view text, const SceneObject& from) const {
    BoundCalls& calls = *static_cast<BoundCalls*>(value);
    calls.clear();
    if (Trim(text).empty()) return;
    for (const std::string_view part : Split(text, ';')) {
        const std::string_view call = Trim(part);
        // Without a space, find returns npos, which substr would reject with an exception; min
        // turns it into the size. "OnClose" then has an empty path, which becomes ".", and
        // "OnClose ../.." has the path "../..".
        const size_t space = std::min(call.find(' '), call.size());
        const std::string_view path = Trim(call.substr(space));
        calls.push_back({std::string(call.substr(0, space)), FindReferred(path.empty() ? "." : path, from)});
    }
}

void TypeText<BoundCalls>::Extra::Repoint(void* value, const CopyMap& copies) const {
    for (BoundCall& call : *static_cast<BoundCalls*>(value)) RepointRef(call.target, copies);
}

}  // namespace hc
