// Code for the pages with widgets. Everything else is in their templates.
#include "base/Format.h"
#include "client/hallui/widgets/SlotMachine.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

namespace {

// The child must exist and have a Label, as neither is checked.
void SetText(const SceneObject& object, std::string_view child, const std::string& text) {
    object.Find(child)->GetComponent<Label>()->set_text(text);
}

// Makes everything on a page smaller if the screen is narrower than 16:9, as on a tablet. Otherwise the page wouldn't
// fit.
void FitWidth(const SceneObject& page) {
    const Vector2 screen = World::Instance().screenSize;
    // A screen of 1024x768 gives 1920 * 768 / 1024 = 1440, so the design is 1440 high and still
    // 1920 wide. On a wider screen, such as 2560x1080, the result is 810, and the maximum keeps
    // the height at 1080.
    page.GetComponentBelow<UIRoot>()->set_designHeight(std::max(1080, static_cast<int>(1920 * screen.y / screen.x)));
}

}  // namespace

void FillWidgets(SceneObject& page) {
    FitWidth(page);
    // Shows the pressed look without any input.
    page.FindDeep("Pressed")->GetComponent<Button>()->set_isPressed(true);
}

void FillReel(SceneObject& page) {
    SlotMachine& machine = *page.GetComponentBelow<SlotMachine>();
    machine.onCreateItem = SlotMachine::OnCreateItem;
    machine.onEnd = SlotMachine::OnEnd;
    // The handler is stored in the machine itself, so the captured reference lasts as long as the
    // handler does.
    machine.onHandleClick = [&machine](SceneObject*) { machine.OnHandleClickTest(); };
}

// Fills the lists with fixed sample data, so the page looks the same each time.
void FillLists(SceneObject& page) {
    FitWidth(page);
    static constexpr std::string_view names[] = {"Mika", "Jonas", "李强", "Ada",  "Tomás",
                                                 "小雨", "Kofi",  "Nina", "Ravi", "Olga"};
    static constexpr std::string_view places[] = {"Guard", "Forward", "Centre"};
    for (int i = 0; i < 40; ++i) {
        SceneObject& row = *Instantiate("ui/row", page.FindDeep("Rows"));
        SetText(row, "Name", std::string(names[i % 10]));
        // The product is taken before the remainder, so levels run from 3 to 22. Row 3 shows
        // "Guard, level 4": 3 * 7 % 20 is 1. As 7 and 20 have no common factor, a level comes back
        // only after 20 rows.
        SetText(row, "About", Format("{0}, level {1}", places[i % 3], 3 + i * 7 % 20));
        // Falls from 99 to 60, so the rows look sorted by rating.
        SetText(row, "Rating", Format("{0}", 99 - i));
    }
    for (int i = 0; i < 2; ++i)
        SetText(*Instantiate("ui/player", page.FindDeep("Bench")), "Name", std::string(names[i]));
    // Looks for "Held" only below "Forward", and uses a Chinese name.
    SetText(*Instantiate("ui/player", page.FindDeep("Forward")->Find("Held")), "Name", std::string(names[5]));
    for (const std::string_view ball : {"Street", "Classic", "Golden", "Night", "Fire"}) {
        SceneObject& card = *Instantiate("ui/card", page.FindDeep("Balls"));
        SetText(card, "Name", std::string(ball));
        SetText(card, "About", "2,400 coins");
    }
}

}  // namespace hc
