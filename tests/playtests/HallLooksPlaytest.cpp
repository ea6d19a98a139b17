// Checks every screen and popup of the hall, in both languages and in four aspect ratios.
#include <gtest/gtest.h>

#include <algorithm>
#include <regex>

#include "client/account/Chapter.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Contrast.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Returns the widget's rectangle in the space of its panel. A panel that doesn't clip covers the whole screen.
Rect PlaceInPanel(const Widget& widget) {
    // The target space is the panel's transform and not the world, so the result can be compared
    // directly with the panel's own rect() and with other widgets of the same panel.
    return MapRect(widget.rect(), widget.transform(), &widget.panel()->transform());
}

// Compares the part of the widget that lies inside its panel with the widget's full size, and
// forgives one unit for rounding. A label 200 units wide passes if 199 of them are inside, and
// fails with 198. Widgets of a clipping panel are skipped, because scrolling may rightly move them
// out of view.
void ExpectOnScreen(const Widget& widget) {
    if (widget.panel()->isClipping()) return;
    const Rect place = PlaceInPanel(widget);
    EXPECT_GE(place.Intersection(widget.panel()->rect()).size().x, place.width() - 1) << widget.object().path();
    EXPECT_GE(place.Intersection(widget.panel()->rect()).size().y, place.height() - 1) << widget.object().path();
}

// Checks one label for text that was never looked up or filled in, for English left in the Chinese
// hall, and for size, contrast and place. The caller must pass only visible labels with text,
// since a hidden one may still hold a raw key.
void ExpectReadable(const Label& label, bool isChinese) {
    // The first pattern finds an untranslated key such as "PLOT_12" and an unfilled gap such as
    // "{0}". The second needs two neighbouring runs of at least three small letters, so a name
    // like "Sea Gulls" or a lone "OK" may stand in a Chinese text. Both are static because this
    // runs for every label in four sizes, and building a regex is slow.
    static const std::regex key("[A-Z]{2,}_[A-Za-z0-9]|\\{\\d\\}"), sentence("[a-z]{3,} [a-z]{3,}");
    EXPECT_FALSE(std::regex_search(label.text(), key)) << label.text();
    EXPECT_FALSE(isChinese && std::regex_search(label.text(), sentence)) << label.text();
    EXPECT_GE(label.shownFontSize(), 22) << label.text();
    EXPECT_GE(ContrastOf(label), 4.5) << label.object().path() << ": " << label.text();
    ExpectOnScreen(label);
}

// Returns the button's touch area in the space of its panel.
Rect TouchAreaOf(const Widget& widget) {
    // The touch area is the collider's and may be larger than the picture. A button without a
    // collider of its own is measured by its widget.
    const auto* const collider = widget.object().GetComponent<BoxCollider>();
    return MapRect(collider ? collider->rect() : widget.rect(), widget.transform(), &widget.panel()->transform());
}

// Expects that a tap anywhere on the button reaches it, and not the touch area of another one.
void ExpectInReach(const Widget& button) {
    const Camera& camera = *Camera::Of(Layer("GUI"));
    const Rect& rect = button.rect();
    // The four points lie a tenth of the size inside the middle of each edge. For a button from
    // -100 to 100 and from -40 to 40, the first one is at (-80, 0) and the last one at (0, 32).
    // The corners aren't tried.
    for (const Vector2 part : {Vector2{0.1f, 0.5f}, {0.9f, 0.5f}, {0.5f, 0.1f}, {0.5f, 0.9f}}) {
        const Vector3 local = {rect.left + part.x * rect.width(), rect.bottom + part.y * rect.height(), 0};
        // Two spaces are needed: the panel's, to compare the point with the clip, and the world's,
        // from which the camera computes the pixel to tap.
        const Vector3 world = button.transform().ToWorld(local), inPanel = button.panel()->transform().ToLocal(world);
        const std::optional<Rect> clip = button.panel()->finalClip();
        // A point that the panel clips away can't be tapped, so a button that is half scrolled out
        // is tested only where it can be seen.
        if (clip && !clip->Contains({inPanel.x, inPanel.y})) continue;
        const Vector3 pixel = camera.WorldToScreen(world);
        const std::optional<UICamera::Hit> hit = UICamera::Current()->Pick({pixel.x, pixel.y});
        // The hit is judged by its place in the tree of objects, so a collider on a child of the
        // button counts as the button itself.
        EXPECT_TRUE(hit && hit->collider->object().IsBelow(button.object()))
            << button.object().path() << " is below " << (hit ? hit->collider->object().path() : "nothing");
    }
}

// Compares each visible button with those before it, so every pair is tested once. Buttons that
// are hidden or have no widget are left out, and don't count as neighbours either.
void ExpectApart(const std::vector<Button*>& buttons) {
    std::vector<const Widget*> seen;
    for (const Button* button : buttons) {
        const Widget* const widget = button->object().GetComponent<Widget>();
        if (!widget || !widget->isVisible()) continue;
        ExpectOnScreen(*widget);
        ExpectInReach(*widget);
        for (const Widget* other : seen) {
            // Touch areas are measured in the space of a panel, so they can be compared only if
            // both buttons share it. If a button of another panel lies on top, ExpectInReach
            // notices that with a real pick.
            EXPECT_FALSE(other->panel() == widget->panel() && TouchAreaOf(*other).Overlaps(TouchAreaOf(*widget)))
                << widget->object().path() << " and " << other->object().path();
        }
        // Added after the loop, or the widget would be compared with itself and overlap.
        seen.push_back(widget);
    }
}

// Leads one client through the hall. Look holds all the checks, while Visit, Peek and Open differ
// in how they reach a screen and whether they leave it again. The client is shared by all steps,
// so each step begins where the one before has ended.
class Tour {
public:
    explicit Tour(TestSetup setup) : client(std::move(setup)) {}

    // Waits until the screen is shown, lets it settle for the given seconds, and then checks its
    // labels and buttons in each shape. It neither opens nor closes anything.
    void Look(std::string_view name, double after = 0.5) {
        client.RunUntilShown(In(name), 30);
        client.Run(after);
        // In this mode the size stays as the setup gives it, and the checks of labels and buttons
        // are left out.
        if (client.setup.checksImages) return client.Run(0.5);  // a still screen would keep an old image by now
        // These are the ratios 4:3, 20:9, 21:9 and 16:9. The last one stays in force after Look,
        // so the next taps happen in 1280 x 720.
        for (const Vector2 shape : {Vector2{1024, 768}, Vector2{1600, 720}, Vector2{1680, 720}, Vector2{1280, 720}}) {
            SCOPED_TRACE(Format("{0} at {1}", name, shape.x));
            client.Resize(shape);
            // The screen is awaited and looked up again after each change of size, so the loops
            // below walk through what is shown in the new shape.
            const SceneObject& screen = client.RunUntilShown(In(name));
            for (const Label* label : screen.GetComponentsBelow<Label>()) {
                if (label->isVisible() && !label->text().empty()) ExpectReadable(*label, client.setup.language == "cn");
            }
            ExpectApart(screen.GetComponentsBelow<Button>());
            // The occasion keeps pictures of the same screen apart. Without it, the visits to
            // UICareerSection for 301 and 304 would overwrite each other.
            client.Picture(Format("{0}_{1}_{2}{3}", client.setup.language, shape.x, name, occasion));
        }
    }
    // Searches for the line within the text rather than comparing the two, since a label may say
    // more than this one line.
    void ExpectSaid(const std::string& path, std::string_view line) const {
        const std::string text = client.TextOf(path);
        EXPECT_NE(text.find(CommonFunction::GetConstString(line)), text.npos) << text;
    }
    // Leaves the screen open, so the caller has to go back to the hall before the next Visit.
    void Visit(std::string_view way, std::string_view screen) {
        OpenFromHall(client, way, screen);
        Look(screen);
    }
    // The button's path is used as it stands, but the way out is looked up inside the popup. A
    // popup that plays a scene first needs a longer wait: the lottery gets 3 seconds, so that its
    // prize is there when the checks begin.
    void Peek(std::string_view button, std::string_view popup, std::string_view wayOut, double after = 0.5) {
        client.Tap(button);
        Look(popup, after);
        client.Tap(In(popup, wayOut));
    }
    // Opens, checks and closes a popup that has no button in the hall. In the game, it opens after an event, such as a
    // purchase, or in a guide.
    void Open(std::string_view popup, std::string_view fill, std::string_view wayOut) {
        // The fill is appended to the same piece of script, so it can use the local variable
        // popup, as in "popup:SetGoodsData(2, 200)". An empty fill shows the popup as it opens.
        RunScript(Format("local popup = TopPanelManager:Open('{0}') {1}", popup, fill));
        Look(popup);
        client.Tap(In(popup, wayOut));
        client.RunUntilGone(In(popup));
    }

    TestClient client;
    std::string occasion;  // suffix of the screenshots' names, for screens that are shown more than once
};

// Must come first, because it begins with a new account at the welcome screen. It ends in the
// hall, where the next steps of the tour start.
void SeeTheHall(Tour& tour) {
    TestClient& client = tour.client;
    SkipToWelcome(client);
    client.Type("Form/Name", "Gulls");
    tour.Look("UIWelcome");
    client.Tap("Form/Suggest");
    const std::string name = client.TextOf("Form/Name");
    // Both sides are truth values, so the line tests two things: an English suggestion has small
    // letters, and a Chinese one has none.
    EXPECT_EQ(std::ranges::any_of(name, [](char letter) { return letter >= 'a' && letter <= 'z'; }),
              client.setup.language == "en")
        << name;
    // One key press empties the field only if the whole suggestion is selected. The label then
    // falls back to its hint.
    client.Press(Key::Backspace);
    EXPECT_EQ(client.TextOf("Form/Name"), CommonFunction::GetConstString("WELCOME_NAME_HINT")) << "All is selected.";
    // The field is empty after the Backspace, so a new name is needed before Start.
    client.Tap("Form/Suggest");
    client.Tap("Form/Start");
    tour.Look("UIHall");
    tour.Peek("Corner/Notices", "HallNotices", "Window/Close");

    tour.Visit("Solo/Tour", "UIPracticeCourt");
    client.Tap(In("UIPracticeCourt", "Back"));
    tour.Visit("Solo/Career", "UICareer");
    client.Tap("Section101");
    tour.Look("UICareerSection");
    tour.ExpectSaid(In("UICareerSection", "Window/Talk"), "PLOT_12");
    client.Tap(In("UICareerSection", "Window/Close"));
    // The last chapter's matches have the most kinds of awards.
    for (const int section : {301, 304}) {
        tour.occasion = Format("_{0}", section);
        // The account has won nothing yet and can't tap its way to these sections, so a script
        // adds their window to the career screen that is already open.
        RunScript(
            Format("TopPanelManager:Current():Add('.', 'UICareerSection'):Show(3, "
                   "GameSystem.Instance.CareerConfigData:GetSectionData({0}))",
                   section));
        tour.Look("UICareerSection");
        client.Tap(In("UICareerSection", "Window/Close"));
        // The next round adds a window of the same name, and a lookup could still find the old one
        // if it weren't gone.
        client.RunUntilGone(In("UICareerSection"));
    }
    // Otherwise the pictures of all later screens would end in "_304".
    tour.occasion.clear();
    client.Tap(In("UICareer", "Back"));
    tour.Visit("Squad", "UISquad");
    tour.Peek("Places/1Player", "RoleDetail", "Back");
    client.Tap(In("UISquad", "Back"));
}

void SeeTheShops(Tour& tour) {
    TestClient& client = tour.client;
    tour.Visit("Lottery", "UILottery");
    tour.Peek("Draw1/Go", "GoodsLotteryPopup", "Won/OK", 3);
    client.Tap(In("UILottery", "Back"));

    // Opened without a look, because the shop is checked only after two pieces have been tried on.
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap("Offer5023");
    client.Tap("Offer5003");
    tour.Look("UIFashion");
    tour.Peek(In("UIFashion", "Act"), "FashionBuy", "PopupFrame/TitleBar/Close");
    tour.Peek(In("UIFashion", "More"), "FashionBasket", "Window/Close");
    tour.Peek(In("UIFashion", "Recharge"), "RechargePopup", "Window/Close");
    client.Tap(In("UIFashion", "Back"));

    tour.Open("GoodsAcquirePopup", "popup:SetGoodsData(2, 200)", "Window/OK");
    tour.Open("RoleAcquirePopupNew", "popup:SetData(1010)", "Window/OK");
    tour.Open("RewardPreview", "", "Window/OK");
    tour.Open("GuideIsKnowPanel", "", "Window/ButtonClose");
}

void SeeRankedPlay(Tour& tour) {
    TestClient& client = tour.client;
    // The change is made on the server, and the client answers it with the popup for a new level.
    // The level also opens ranked play, which a new club is refused.
    client.servers().Change([](standin::Account& account) { account.info.level = 4; });
    tour.Look("TeamUpgradePopup");
    CloseLevelUp(client);
    tour.Visit("Room", "UIRoom");
    tour.Peek("Away/Seat1", "RoomInvite", "Window/Cancel");
    client.Tap(In("UIRoom", "Back"));

    tour.Visit("Ranked", "UIQualifyingNewer");
    // A new season is announced by script with made-up results of the last one, so the test
    // doesn't depend on the calendar.
    RunScript("TopPanelManager:Current():BeginSeason{race_times = 12, win_times = 7, max_grades_score = 440}");
    tour.Look("UINewSeason");
    client.Tap(In("UINewSeason", "Middle/Middle/ButtonOK"));
    client.Tap(In("UIQualifyingNewer", "Play"));
    tour.Look("UISelectRole");
    client.Tap("Ready");
    RunUntilBegun(client);
    RunUntilOver(client);
    tour.Look("UIChallengeResult");
    client.Tap(In("UIChallengeResult", "Continue"));
    tour.Look("UIMatchResult");
    client.Tap(In("UIMatchResult", "Window/Continue"));
    tour.Look("UIQualifyingNewerResultPanel", 4);
}

// Checks the screens again with the longest lists and the widest numbers.
void SeeAGreatClub(Tour& tour) {
    // Must come last, since it overwrites much of the account. The change is made on the server,
    // and the client is restarted to load it.
    TestClient& client = tour.client;
    tour.occasion = "_great";
    client.servers().Change([](standin::Account& account) {
        for (uint32_t role = 1001; role <= 1012; ++role) account.GiveRole(role).quality = 1;
        // The time is in seconds, so the piece lasts for 50 hours.
        account.GiveClothing(5021, 3600 * 50);
        account.info.name = "Harbour Wanderer";
        account.info.gold = account.info.diamond_free = 9'999'999;
        account.info.qualifying_newer_score = 600;
        // The chapters that the tour has begun are removed first, or the list would hold chapter 1
        // twice.
        account.extra().chapters.clear();
        for (uint32_t chapter = 1; chapter <= 3; ++chapter) {
            msg::ChapterProto& won = account.extra().chapters.emplace_back(msg::ChapterProto{.id = chapter});
            for (uint32_t section = 1; section <= 4; ++section) {
                // The number of a section joins its chapter and its place: chapter 3 and section 4
                // give 304. All twelve sections get three stars, 36 in all.
                won.sections.push_back({.id = chapter * 100 + section, .is_complete = 1, .medal_rank = 3});
            }
        }
    });
    client.Restart();
    EnterHall(client);
    tour.Look("GoodsAcquirePopup", 1);  // the awards for all stars
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));
    tour.Look("UIHall");
    EXPECT_EQ(client.TextOf(In("UIHall", "Ways/Solo/Career/About")), CommonFunction::GetConstString("HALL_CAREER_WON"));
    // Takes two stars from one section, in the client only. The hall should then count 36 - 2 = 34
    // stars, which is checked at its next look.
    MainPlayer::Instance().GetSection(3, 304)->medal_rank = 1;
    tour.Visit("Ranked", "UIQualifyingNewer");
    client.Tap(In("UIQualifyingNewer", "Back"));
    // W and M are among the widest letters, so these names show whether the longest ones fit. They
    // all differ, as the list of friends tells guests apart by name.
    for (const char* name : {"WWWWWWWWWWWWWWWW", "WWWWWWWWWWWWWWWM", "MWWWWWWWWWWWWWWW",
                             "海鸥队海鸥队海鸥队海鸥队海鸥队海", "鸥队海鸥队海鸥队海鸥队海鸥队海鸥"}) {
        RunScript(Format("Rooms.AddGuest{{acc_id = '7', name = '{0}'}}", name));
    }
    OpenFromHall(client, "Room", "UIRoom");
    tour.Peek("Away/Seat1", "RoomInvite", "Window/Cancel");
    client.Tap(In("UIRoom", "Back"));
    // The hall already has a picture with the suffix "_great", so this look gets one of its own.
    tour.occasion = "_stars";
    tour.Look("UIHall");
    EXPECT_NE(client.TextOf(In("UIHall", "Ways/Solo/Career/About")).find("34"), std::string::npos);
    tour.occasion = "_great";
    tour.Visit("Squad", "UISquad");
    tour.Peek("Bench/Role1012", "RoleDetail", "Back");
    client.Tap(In("UISquad", "Back"));

    OpenFromHall(client, "Fashion", "UIFashion");
    // Tries on everything that the shop offers, which makes the basket as long as it can be.
    RunScript("for _, offer in ipairs(TopPanelManager:Current().offers) do TopPanelManager:Current():Try(offer) end");
    tour.Peek(In("UIFashion", "More"), "FashionBasket", "Window/Close");
    // The global CurSectionID tells the result which section was played, and so which goals to
    // name. The awards mix money, goods and a role, five rows in all.
    RunScript(
        R"(CurSectionID = 304 TopPanelManager:Open("UIMatchResult"):Show({career = {star_value = 2}, awards = {
        {id = 2, value = 500}, {id = 5, value = 110}, {id = 4012, value = 1}, {id = 4501, value = 1}, {id = 1002, value = 1}}}, true))");
    tour.Look("UIMatchResult", 1);
    tour.ExpectSaid(In("UIMatchResult", "Window/Title"), "GOODS_CUP");
    tour.ExpectSaid(In("UIMatchResult", "Window/Goals"), "PLOT_81");
}

// Replaces whatever servers the caller's setup names. The fixed seed makes the suggested names and
// the draws repeatable, and a match of five seconds keeps the tour short. The order of the four
// parts matters: each needs the account as the one before leaves it.
void SeeAll(TestSetup setup) {
    setup.servers = {.hashRounds = 10, .seed = 1, .matchSeconds = 5};
    Tour tour(std::move(setup));
    SeeTheHall(tour);
    SeeTheShops(tour);
    SeeRankedPlay(tour);
    SeeAGreatClub(tour);
}

TEST(looks, HallScreensInEnglish) {
    SeeAll({.language = "en"});
}

TEST(looks, HallScreensInChinese) {
    SeeAll({.language = "cn"});
}

// Compares the image that a window would show in each frame with one that is drawn anew.
TEST(looks, NoHallScreenKeepsAnOldImage) {
    // Small images at a low frame rate keep the comparison affordable, since it is made for every
    // frame of the whole tour.
    SeeAll({.screen = {640, 360}, .framesPerSecond = 15, .checksImages = true});
}

// The advice is in "Advice". If there are awards, it replaces the goals, which move to "Purpose".
TEST(looks, AdviceAfterALostCareerMatchFitsItsMode) {
    const std::pair<uint32_t, const char*> kAdvice[] = {{101, "RESULT_ADVICE_MT_NORMAL"},
                                                        {102, "RESULT_ADVICE_MT_BULLFIGHT"},
                                                        {103, "RESULT_ADVICE"},
                                                        {201, "RESULT_ADVICE_MT_REBOUND_STORM"},
                                                        {202, "RESULT_ADVICE_MT_GRABZONE"},
                                                        {203, "RESULT_ADVICE_MT_BLOCK_STORM"}};
    const Colour kInk = Colour32{0x12, 0x38, 0x4A, 255};
    for (const char* language : {"en", "cn"}) {
        TestClient client({.language = language});
        EnterHall(client);
        // Opens a result for a match that was never played, compares advice and goals, and removes
        // the window. Doubled braces are literal ones for Format. Section 101 without awards gives
        // "Show({career = {star_value = 0}, awards = {}}, false, false)".
        const auto expectAdvice = [&](uint32_t section, bool isDraw, bool hasAwards, std::string_view advice) {
            RunScript(
                Format("CurSectionID = {0} TopPanelManager:Open('UIMatchResult'):Show("
                       "{{career = {{star_value = 0}}, awards = {{{1}}}}}, false, {2})",
                       section, hasAwards ? "{id = 5, value = 10}" : "", isDraw ? "true" : "false"));
            const auto labelOf = [&](std::string_view part) {
                return client.RunUntilShown(In("UIMatchResult", part)).GetComponent<Label>();
            };
            const Label& label = *labelOf(hasAwards ? "Window/Goals" : "Window/Advice");
            const Label& goals = *labelOf(hasAwards ? "Window/Purpose" : "Window/Goals");
            EXPECT_EQ(label.text(), CommonFunction::GetConstString(advice));
            EXPECT_EQ(label.colour(), kInk);
            // The dot stands between two goals, so finding it shows that the label holds a list of
            // goals and not the advice.
            EXPECT_NE(goals.text().find("  ·  "), std::string::npos) << goals.text();
            for (const Label* const words : {&label, &goals}) EXPECT_GE(words->shownFontSize(), 24) << words->text();
            // Removed at once, without its closing animation, so that the next call can't find the
            // old window under the same path.
            World::Instance().Find(In("UIMatchResult"))->DestroyNow();
        };
        for (const auto& [section, advice] : kAdvice) {
            for (const bool hasAwards : {false, true}) expectAdvice(section, false, hasAwards, advice);
        }
        // A draw isn't answered with the advice for the mode. Without awards the general advice is
        // shown, and with awards there is a line for draws.
        expectAdvice(101, true, false, "RESULT_ADVICE");
        expectAdvice(101, true, true, "RESULT_DRAW_ADVICE");
    }
}

TEST(looks, AdviceAfterRankedDefeatsIsShownWithAndWithoutAwards) {
    TestClient client;
    EnterHall(client);
    for (const bool hasAwards : {false, true}) {
        // The fourth argument asks for the advice after ranked defeats. No career data is passed,
        // so there are no goals to make room for, and the advice has a place of its own beside the
        // awards.
        RunScript(Format("TopPanelManager:Open('UIMatchResult'):Show({{awards = {{{0}}}}}, false, false, true)",
                         hasAwards ? "{id = 5, value = 10}" : ""));
        const std::string place = In("UIMatchResult", hasAwards ? "Window/Words" : "Window/Advice");
        EXPECT_EQ(client.TextOf(place), CommonFunction::GetConstString("RESULT_ADVICE_MT_NORMAL"));
        World::Instance().Find(In("UIMatchResult"))->DestroyNow();
    }
}

TEST(looks, WonAndOpenStarsDifferWithoutTheirColours) {
    TestClient client;
    EnterHall(client);
    // One star of three is won, so the first differs from the second, while the second and third
    // are both open.
    RunScript("TopPanelManager:Open('UIMatchResult'):Show({career = {star_value = 1}, awards = {}}, true, false)");
    client.RunUntilShown(In("UIMatchResult", "Window/Stars"));
    // Gives the stars time to finish their entrance, since a half-faded sprite would give a wrong
    // grey.
    client.Run(1.5);
    const auto star = [](int place) -> const Sprite& {
        return *World::Instance().Find(In("UIMatchResult", Format("Window/Stars/{0}", place)))->GetComponent<Sprite>();
    };
    EXPECT_GE(GreyDifference(star(1), star(2)), 0.2f);
    EXPECT_EQ(GreyDifference(star(2), star(3)), 0);
}

// A thumb that holds the phone rests on the left edge of the screen. A thumb that taps needs a target of 9 mm.
TEST(looks, ButtonsInTheHallsCornerKeepClearOfTheScreensEdge) {
    TestClient client;
    EnterHall(client);
    for (const Vector2 shape : {Vector2{1024, 768}, {800, 480}, {1280, 720}, {1600, 720}, {1680, 720}}) {
        SCOPED_TRACE(shape.x);
        client.Resize(shape);
        // Pixels per millimetre, from the height of the screen. The tablet has 768 / 120 = 6.4 and
        // a phone with 720 lines has about 11.6.
        const float mm = shape.y / (shape.x == 1024 ? 120 : 62);  // on a small tablet, and on a phone of 5 inches
        // Returns the name of the button under this pixel. It is empty if nothing is hit, or if
        // the hit collider's object has no button.
        const auto buttonAt = [](Vector2 place) -> std::string {
            const std::optional<UICamera::Hit> hit = UICamera::Current()->Pick(place);
            return hit && hit->collider->object().GetComponent<Button>() ? hit->collider->object().name : "";
        };
        for (float y = 0; y < shape.y; y += mm) EXPECT_EQ(buttonAt({2 * mm, y}), "") << y;
        for (const char* name : {"Notices", "Sound", "Logout"}) {
            const Widget& icon = *client.RunUntilShown(Format("Corner/{0}", name)).GetComponent<Widget>();
            const Vector3 side =
                Camera::Of(Layer("GUI"))->WorldToScreen(icon.transform().ToWorld({icon.rect().left, 0, 0}));
            // Two pixels on either side of the left border prove that the touch area begins where
            // the icon does. The last point is 8.9 mm further right, just short of 9 mm, so that
            // rounding at the far border doesn't matter.
            EXPECT_EQ(buttonAt({side.x - 2, side.y}), "");
            EXPECT_EQ(buttonAt({side.x + 2, side.y}), name);
            EXPECT_EQ(buttonAt({side.x + 8.9f * mm, side.y}), name);
        }
    }
}

TEST(looks, TapDuringADrawShowsOnlyThePrize) {
    TestClient client;
    EnterHall(client);
    client.Run(1);
    const std::string popup = In("GoodsLotteryPopup"), slot = In("GoodsLotteryPopup", "Slot");
    // The ball flies from 1 to 2 s.
    for (const double tappedAfter : {0.6, 1.3, 1.8, 2.3}) {
        SCOPED_TRACE(tappedAfter);
        RunScript("TopPanelManager:Open('GoodsLotteryPopup'):Show('chest', {id = 2, value = 5})");
        client.Run(tappedAfter);
        // A drag that ends where it began is a tap at a fixed place. It is used because no button
        // is meant here.
        client.Drag({200, 200}, {200, 200}, 0.1);
        client.RunUntilShown(In("GoodsLotteryPopup", "Won/Prize"), 0.1);
        // A ball that has already landed bursts undisturbed.
        EXPECT_EQ(client.IsShown(slot), tappedAfter > 2);
        client.Picture(Format("draw_{0}", tappedAfter));
        // The skipped animation must not resume later and bring the ball back over the prize.
        client.Run(1.5);
        EXPECT_EQ(client.IsShown(slot), tappedAfter > 2);
        client.Tap(In("GoodsLotteryPopup", "Won/OK"));
        client.RunUntilGone(popup);
    }
}

// A quick player aims at the place where a button was the last time, while its window still springs open.
TEST(looks, ButtonsAreInPlaceAsSoonAsTheirWindowOpens) {
    TestClient client;
    EnterHall(client);
    const std::pair<const char*, const char*> kButtons[] = {
        {"HallNotices", "Window/Close"}, {"RechargePopup", "Window/Close"}, {"UIMatchResult", "Window/Continue"}};
    for (const auto& [popup, button] : kButtons) {
        RunScript(Format("TopPanelManager:Open('{0}')", popup));
        // One frame is enough for the window to exist, but its opening animation has hardly begun.
        client.Frame();
        const SceneObject& object = client.RunUntilShown(In(popup, button));
        const Vector2 first = client.PlaceOf(object);
        client.Run(0.5);
        const auto& widget = *object.GetComponent<Widget>();
        // Half of the shorter side, rounded down. A button of 60 x 40 units gives 20, and with 1.5
        // pixels per unit it may drift by less than 30 pixels. A tap at its final centre would
        // then still hit it at the start.
        const int radius = std::min(widget.width(), widget.height()) / 2;
        EXPECT_LT(Length(client.PlaceOf(object) - first), radius * widget.panel()->pixelsPerUnit()) << popup;
        World::Instance().Find(In(popup))->DestroyNow();
    }
}

}  // namespace
}  // namespace hc
