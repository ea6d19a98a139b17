/*
 * Turns the text of a state machine into an AnimatorPlan in which transitions and conditions refer
 * to states and parameters by index, so that no names have to be compared when they are tested.
 * Read() must go through parameters, then states, then transitions, because transitions look up
 * names in the first two lists. A name that isn't found ends the reading with an exception.
 * Condition::Holds() is the part that runs later, on a parameter's current value.
 */
#include "stage/play/AnimatorPlan.h"

#include <pugixml.hpp>

#include "base/Text.h"
#include "base/TypeText.h"
#include "stage/play/Clip.h"
#include "stage/render/Assets.h"

namespace hc {

namespace {

template <class T>
size_t IndexOf(const std::vector<T>& list, std::string_view name) {
    for (size_t i = 0; i < list.size(); ++i) {
        if (list[i].name == name) return i;
    }
    throw MissingError(Format("The plan refers to \"{0}\", which doesn't exist.", name));
}

// Splits "level > 2" at the relation into the name "level" and the value 2. "!isOpen" keeps the
// default relation, which tests for 0.
AnimatorPlan::Condition ReadCondition(std::string_view text, const AnimatorPlan& plan) {
    AnimatorPlan::Condition condition;
    if (const size_t relation = text.find_first_of("<=>"); relation != text.npos) {
        condition.relation = text[relation];
        condition.value = ParseStrict<float>(text.substr(relation + 1));
        text = text.substr(0, relation);
    } else if (text.starts_with('!')) {
        text.remove_prefix(1);
    } else {
        // A name alone means "greater than 0": the value stays 0, so the 1 of a set trigger or a
        // true bool fulfils it.
        condition.relation = '>';
    }
    condition.parameter = IndexOf(plan.parameters, Trim(text));
    return condition;
}

std::vector<AnimatorPlan::Transition> ReadTransitions(pugi::xml_node node, const AnimatorPlan& plan) {
    std::vector<AnimatorPlan::Transition> transitions;
    for (const pugi::xml_node child : node.children("next")) {
        AnimatorPlan::Transition& transition = transitions.emplace_back();
        transition.state = IndexOf(plan.states, child.attribute("state").as_string());
        transition.fade = ParseStrict<float>(child.attribute("fade").as_string("0"));
        // Without the attribute, `after` stays unset. That differs from after="0", which lets a
        // transition without conditions be taken.
        if (const pugi::xml_attribute after = child.attribute("after"))
            transition.after = ParseStrict<float>(after.value());
        if (const pugi::xml_attribute when = child.attribute("when")) {
            for (const std::string_view text : Split(when.value(), ';')) {
                transition.conditions.push_back(ReadCondition(Trim(text), plan));
            }
        }
    }
    return transitions;
}

}  // namespace

bool AnimatorPlan::Condition::Holds(float now) const {
    switch (relation) {
        case '<':
            return now < value;
        case '>':
            return now > value;
        case '=':
            return now == value;
        default:
            return now == 0;
    }
}

std::shared_ptr<const AnimatorPlan> AnimatorPlan::Read(std::string_view path, const std::string& content) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_string(content.c_str());
    const pugi::xml_node root = document.child("states");
    if (!result || !root) throw FormatError(Format("Plan {0} can't be read: {1}", path, result.description()));

    auto plan = std::make_shared<AnimatorPlan>();
    plan->path = path;
    for (const pugi::xml_node node : root.children("parameter")) {
        Parameter& parameter = plan->parameters.emplace_back();
        parameter.name = node.attribute("name").as_string();
        parameter.type = TypeText<ParameterType>::Read(node.attribute("type").as_string("Float"));
        parameter.value = ParseStrict<float>(node.attribute("value").as_string("0"));
    }
    for (const pugi::xml_node node : root.children("state")) {
        State& state = plan->states.emplace_back();
        state.name = node.attribute("name").as_string();
        state.clip = Assets::Instance().file<Clip>(node.attribute("clip").as_string());
        state.speed = ParseStrict<float>(node.attribute("speed").as_string("1"));
    }
    // Transitions are read last, when the names of all states are known.
    size_t next = 0;
    // Visits the same nodes in the same order as the loop above, so the counter matches each node
    // with its state.
    for (const pugi::xml_node node : root.children("state"))
        plan->states[next++].transitions = ReadTransitions(node, *plan);
    // If the file has no "any" element, the node is null and has no children, which gives an empty
    // list.
    plan->transitionsFromAny = ReadTransitions(root.child("any"), *plan);
    // Animator enters states[first] without checking the index, so there must be at least one
    // state.
    if (plan->states.empty()) throw FormatError(Format("Plan {0} has no states.", path));
    if (const pugi::xml_attribute first = root.attribute("first")) plan->first = IndexOf(plan->states, first.value());
    return plan;
}

}  // namespace hc
