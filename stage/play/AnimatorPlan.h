// An animator's state machine: states that play clips, and the transitions between them. Its file, "Popup/Sign.states"
// for example, reads:
//
//     <states first="Idle">
//         <parameter name="Open" type="Trigger"/>
//         <parameter name="level" type="Int" value="1"/>
//         <state name="Idle" clip="Popup/Idle" speed="0.5">
//             <next state="Shine" when="Open; level > 2" fade="0.1"/>
//         </state>
//         <state name="Shine" clip="Popup/Shine"><next state="Idle" after="1"/></state>
//         <any><next state="Gone" when="Close"/></any>
//     </states>
//
// `when` lists conditions that must all hold: "Open", "!isOpen", "level > 2", "level = 2", "level &lt; 2". `after` is
// how many times the current state's clip must have played before the transition is taken: 1 waits for the clip's end.
// A transition that has neither `when` nor `after` is never taken.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"

namespace hc {

class Clip;

enum class ParameterType { Float, Int, Bool, Trigger };
HC_ENUM_NAMES(ParameterType, Float, Int, Bool, Trigger)

class AnimatorPlan {
public:
    static constexpr const char* kExtension = ".states";
    // Throws FormatError, or MissingError for an unknown name.
    static std::shared_ptr<const AnimatorPlan> Read(std::string_view path, const std::string& content);

    struct Parameter {
        std::string name;
        ParameterType type = ParameterType::Float;
        float value = 0;
    };
    struct Condition {
        size_t parameter = 0;
        char relation = '!';  // one of < = > !, where ! means that the parameter is 0
        float value = 0;

        bool Holds(float now) const;
    };
    struct Transition {
        size_t state = 0;
        std::vector<Condition> conditions;
        std::optional<float> after;  // how many times the current clip must have played before this transition is taken
        float fade = 0;              // length of the cross-fade, in seconds
    };
    struct State {
        std::string name;
        std::shared_ptr<const Clip> clip;
        float speed = 1;
        std::vector<Transition> transitions;
    };

    std::string path;
    size_t first = 0;
    std::vector<Parameter> parameters;
    std::vector<State> states;
    std::vector<Transition> transitionsFromAny;
};

}  // namespace hc
