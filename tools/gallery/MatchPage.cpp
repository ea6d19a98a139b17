// The page that shows court and widgets together, as in a match.
#include "Players.h"
#include "stage/objects/Instantiate.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Label.h"

namespace hc {

void FillCourt(SceneObject& page);

namespace {

// Keeps its object over a figure's head.
class FollowHead : public Component {
public:
    // Must be set right after the component is added, since OnLateUpdate uses it unchecked.
    Ref<SceneObject> head;

protected:
    void OnLateUpdate(const StageTime& time) override {
        const SceneObject* const parent = object().parent();
        // The point is 0.35 above the head, converted to the space of the plate's parent. If there
        // is no such place, the plate stays where it was.
        const auto place = PointToUi(head->transform.position() + Vector3::up * 0.35f, parent->transform);
        if (place) transform().set_localPosition(*place);
    }
};

void SetLayer(SceneObject& object, Layer layer) {
    object.layer = layer;
    for (SceneObject* child : object.children()) SetLayer(*child, layer);
}

}  // namespace

void FillMatch(SceneObject& page) {
    SceneObject& court = *page.FindDeep("Court");
    // Must run before the loop, which goes through the children this adds.
    FillCourt(court);
    static constexpr std::string_view names[] = {"Mika", "Jonas", "李强", "Ada", "Tomás", "小雨"};
    size_t next = 0;
    for (SceneObject* player : court.children()) {
        SceneObject* const head = player->FindDeep("Bip001 HeadNub");
        // Skips children without this bone, such as the crowd, and stops handing out plates when
        // the names run out.
        if (!head || next == std::size(names)) continue;
        SceneObject& plate = *Instantiate("ui/nameplate", page.FindDeep("Plates"));
        plate.AddComponent<FollowHead>().head = head;
        plate.Find("Text")->GetComponent<Label>()->set_text(std::string(names[next++]));
    }

    const ShownPlayer best = AddPlayer(*page.FindDeep("Model"), Role::Comet, {}, Vector3::forward);
    best.Play("Winpos1");
    // Changes the whole tree below the player too, so it has to follow AddPlayer, which creates
    // it.
    SetLayer(best.object, Layer("GUI"));
}

}  // namespace hc
