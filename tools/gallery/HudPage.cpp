#include "Players.h"
#include "client/hud/boards/MvpBadge.h"
#include "client/hud/numbers/UIMatchNumber.h"
#include "client/hud/numbers/UIMatchScoreEffect.h"
#include "client/ui/Screens.h"

namespace hc {

namespace {

// Repeats the HUD's effects for a score: the best player's badge, a burst of sparks, and his points above his head.
class Cheering : public Component {
public:
    Ref<SceneObject> player;

protected:
    void OnStarted() override { StartRoutine(Cheer()); }

private:
    Routine Cheer() {
        auto& sparks = object().AddComponent<UIMatchScoreEffect>();
        for (int points = 12;; points += 9) {
            PartOf<MvpBadge>(object(), "Mvp").Show(player.get(), {});
            co_await WaitSeconds(0.7f);
            sparks.Burst({-400, 380, 0});
            PartOf<UIMatchNumber>(object(), ".")
                .DrawUINumberSpring(player->transform.position() + Vector3{0, 2, 0}, points, points % 2 ? -1 : 1);
            co_await WaitSeconds(2);
        }
    }
};

}  // namespace

void FillHud(SceneObject& page) {
    const ShownPlayer best = AddPlayer(page, Role::Sparrow, {2.4f, 0, 0}, {0, 0, -8});
    best.Play("defenseStand");
    page.FindDeep("Hud")->AddComponent<Cheering>().player = best.object;
}

}  // namespace hc
