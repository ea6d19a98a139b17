/*
 * Holds the list of the gallery's pages and switches between them. An entry's name is also the
 * name of the template that ShowPage loads, and its function, if it has one, then completes the
 * loaded objects. A new page therefore needs an entry here and a template, a function or both.
 */
#include "GalleryPage.h"

#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"

namespace hc {

// These are defined in the files of the pages. Name and parameter must match there, or the program
// doesn't link.
void FillAudience(SceneObject& page);
void FillCourt(SceneObject& page);
void FillEffects(SceneObject& page);
void FillFlight(SceneObject& page);
void FillGame(SceneObject& page);
void FillHud(SceneObject& page);
void FillLists(SceneObject& page);
void FillMatch(SceneObject& page);
void FillMoves(SceneObject& page);
void FillPlayers(SceneObject& page);
void FillReel(SceneObject& page);
void FillSound(SceneObject& page);
void FillTeams(SceneObject& page);
void FillTools(SceneObject& page);
void FillWidgets(SceneObject& page);

const std::vector<GalleryPage>& GalleryPages() {
    // Built in the first call; later calls return the same list. Two pages may share a function,
    // like "pier" and "roof". "motion" and "scenery" have none and consist of their templates
    // alone.
    static const std::vector<GalleryPage> pages = {
        {"court", "light, shadows, figures with bones, and a camera whose picture hangs in the hall", FillCourt},
        {"match", "widgets in front of, between and behind the objects on the court", FillMatch},
        {"players", "the game's twelve players", FillPlayers},
        {"teams", "the twelve players as teammates and as opponents, seen by the match's camera", FillTeams},
        {"pier", "the harbour court from four sides", FillAudience},
        {"roof", "the rooftop court from four sides", FillAudience},
        {"game", "a moment of a match on the harbour court", FillGame},
        {"moves", "two dozen clips of the match side by side", FillMoves},
        {"shows", "poses for openings, goals, endings and the hall", FillMoves},
        {"hud", "sparks at the score, a number that springs away, and the best player's badge", FillHud},
        {"widgets", "buttons, switches, bars and texts in all their states", FillWidgets},
        {"lists", "scrolling, drag and drop, pages that snap into place", FillLists},
        {"reel", "a slot machine; pull its lever", FillReel},
        {"motion", "tweens of each kind and easing, a clip, and an animator"},
        {"effects", "particles that fall, fly, trail, puff and rise, and a glow over the picture", FillEffects},
        {"flight", "a camera that flies around the court", FillFlight},
        {"scenery",
         "bloom, baked light, clipped and scaled particles; Alt and the mouse turn the camera, the wheel zooms"},
        {"sound", "the sounds of a match and all music, behind buttons", FillSound},
        {"tools", "a window for developers", FillTools},
    };
    return pages;
}

void ShowPage(const GalleryPage& page) {
    for (SceneObject* object : World::Instance().objects()) object->Destroy();
    SceneObject& root = SceneObject::Create(page.name);
    // The result may be null, in which case the page starts with an empty root.
    if (SceneObject* const scene = Instantiate(page.name, &root)) scene->name = page.name;
    // Comes after the template, because the functions search it for objects by name.
    if (page.fill) page.fill(root);
}

}  // namespace hc
