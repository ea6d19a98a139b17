/*
 * Copies templates into screens, looks up their parts and ties click handlers to them. Creating a
 * screen by path loads its template, then goes through the overload that takes an original, which
 * places the copy, sets its depth and tells its script the path. A part that a screen can't do
 * without raises MissingError, while several of the CommonFunction helpers tolerate null.
 */
#include "client/ui/Screens.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "client/common/Hierarchy.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/script/LuaComponent.h"
#include "client/ui/CatchAndLog.h"
#include "stage/objects/Instantiate.h"
#include "stage/touch/EventListener.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

// Keeps the subscriptions of click handlers for as long as its object exists.
class ClickSubscriptions : public Component {
public:
    std::vector<Subscription> held;
};

}  // namespace

SceneObject& PartOf(const SceneObject& screen, std::string_view path) {
    SceneObject* const part = screen.Find(path);
    if (!part) throw MissingError(Format("{0} has no part \"{1}\".", screen, path));
    return *part;
}

void ThrowWrongPart(const SceneObject& part) {
    throw MissingError(Format("{0} lacks the component that its screen needs.", part));
}

void AddClick(SceneObject& object, std::function<void(SceneObject&)> handler) {
    if (!handler) return;
    Button* const button = object.GetComponent<Button>();
    // A Button's own event is preferred, because a disabled button doesn't raise it; other objects
    // get an EventListener.
    Event<SceneObject&>& clicks = button ? button->onClick : EventListener::Get(object).onClick;
    object.GetOrAdd<ClickSubscriptions>().held.push_back(clicks.Add(std::move(handler)));
}

namespace CommonFunction {

SceneObject* InstantiateObject(const SceneObject* original, SceneObject* parent, std::string_view resPath) {
    if (!original) return nullptr;
    SceneObject& copy = Instantiate(*original, parent);
    if (parent) {
        // Position and rotation are reset relative to the parent, but the template's own scale is
        // kept.
        copy.transform.set_local({}, Quaternion::identity, original->transform.localScale());
        const Widget* const ground = parent->GetComponentAbove<Widget>();
        // If the nearest widget at or above the parent has depth 4, the copy is adjusted by 5. A
        // copy with its own Panel keeps its depths.
        if (ground && !copy.GetComponent<Panel>()) AdjustDepth(copy, ground->depth() + 1);
    }
    LuaComponent* const script = copy.GetComponent<LuaComponent>();
    if (script && !resPath.empty()) script->SetResPath(std::string(resPath));
    return &copy;
}

SceneObject* InstantiateObject(std::string_view templatePath, SceneObject* parent) {
    return CatchAndLog([&] {
        // Nearly every screen uses these three templates, so they stay loaded.
        const bool isKept = templatePath == "Prefab/GUI/ButtonWifi" || templatePath == "Prefab/GUI/ButtonBack" ||
                            templatePath == "Prefab/GUI/PlayerProperty";
        const ResourceTag tag = isKept ? ResourceTag::etNeverRelease : ResourceTag::etDefault;
        return InstantiateObject(Loader::CLoaderHelper::Instance().LoadGameObject(templatePath, tag, isKept), parent,
                                 templatePath);
    });
}

void ClearGridChild(SceneObject* node) {
    if (node && node->GetComponent<Grid>()) ClearChild(node);
}

void ClearTableChild(SceneObject* node) {
    const Table* const table = node ? node->GetComponent<Table>() : nullptr;
    if (!table) return;
    for (SceneObject* child : table->Children()) {
        // Destroy() takes effect later, so detaching first keeps the old children out of the table
        // when new ones are added in the same frame.
        child->SetParent(nullptr);
        child->Destroy();
    }
}

uint32_t GetObjectID(const SceneObject* go) {
    const Label* const label = GameUtils::GetComponentInChild<Label>(go, "ID");
    // Zero stands for a missing label as well as for text that isn't a number, so callers can't
    // tell these cases apart.
    return label ? ParseOr<uint32_t>(label->text()) : 0;
}

void ClickInputer(Input* input) {
    Debug::Log("ClickInputer");
    if (!input) return;
    Debug::Log("SendMessage");
    input->Select();
}

}  // namespace CommonFunction

}  // namespace hc
