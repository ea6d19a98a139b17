#include "GalleryPage.h"

#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"

namespace hc {

void FillCourt(SceneObject& page);
void FillEffects(SceneObject& page);
void FillFlight(SceneObject& page);
void FillGame(SceneObject& page);
void FillLists(SceneObject& page);
void FillMatch(SceneObject& page);
void FillMoves(SceneObject& page);
void FillPlayers(SceneObject& page);
void FillSound(SceneObject& page);
void FillTools(SceneObject& page);
void FillWidgets(SceneObject& page);

const std::vector<GalleryPage>& GalleryPages() {
    static const std::vector<GalleryPage> pages = {
        {"court", "light, shadows, figures with bones, and a camera whose picture hangs in the hall", FillCourt},
        {"match", "widgets before, between and behind what stands in the court", FillMatch},
        {"players", "the game's players, in two builds and their clothes", FillPlayers},
        {"game", "a moment of a match on the harbour court", FillGame},
        {"moves", "two dozen clips of the match side by side", FillMoves},
        {"widgets", "buttons, switches, bars and texts in all their states", FillWidgets},
        {"lists", "scrolling, drag and drop, pages that come to rest", FillLists},
        {"motion", "tweens of each kind and pace, a clip, and an animator"},
        {"effects", "particles that fall, fly, trail, puff and rise, and a glow over the picture", FillEffects},
        {"flight", "a camera that flies around the court", FillFlight},
        {"sound", "every sound of the game behind a button", FillSound},
        {"tools", "a window for developers", FillTools},
    };
    return pages;
}

void ShowPage(const GalleryPage& page) {
    for (SceneObject* object : World::Instance().objects()) object->Destroy();
    SceneObject& root = SceneObject::Create(page.name);
    if (SceneObject* const scene = Instantiate(page.name, &root)) scene->name = page.name;
    if (page.fill) page.fill(root);
}

}  // namespace hc
