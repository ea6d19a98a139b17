// Tests what is drawn. The images are small, drawn without a display, and compared as text, with a letter for each cell
// of 10 by 10 pixels.
#include <SDL_events.h>
#include <SDL_version.h>

#include <chrono>

#include "StageTest.h"
#include "base/Files.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/PackTextures.h"
#include "stage/draw/Texture.h"
#include "stage/effects/ImageEffect.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/render/Assets.h"
#include "stage/render/Camera.h"
#include "stage/render/DescribeRendering.h"
#include "stage/render/GlBackend.h"
#include "stage/render/Light.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/Window.h"
#include "stage/touch/TouchInput.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

// Draws small scenes into a hidden window of 80 by 40 pixels, and compares the result as text or
// as raw pixels. Many tests add rectangles, run a frame through Frame and compare 4 lines of 8
// letters. Others count the images drawn, to see when drawing is skipped, or push SDL events and
// look at what reaches the touch input. The world, the assets, the lightmaps and the touch input
// are shared by all tests, so the fixture destroys the first two, and tests that change the others
// clean up themselves.
constexpr int kCell = 10;

struct Named {
    char letter;
    int r, g, b;
};
// The two closest entries differ by 64 in total, far more than the tolerance in LetterOf, so a
// pixel can't match two of them and their order doesn't matter. A new entry must keep such a
// distance.
constexpr Named kColours[] = {{'.', 0, 0, 0},     {'R', 255, 0, 0},     {'G', 0, 255, 0}, {'B', 0, 0, 255},
                              {'Y', 255, 255, 0}, {'W', 255, 255, 255}, {'r', 128, 0, 0}, {'d', 64, 0, 0},
                              {'g', 77, 77, 77},  {'p', 255, 153, 153}};

// Adds up the differences of red, green and blue, and ignores alpha. For example, 76, 76, 76 is 3
// away from 'g' and still matches, which leaves room for rounding. A colour outside the table
// becomes '?', so it shows up in the compared text.
char LetterOf(const uint8_t* pixel) {
    for (const Named& colour : kColours) {
        const int off = std::abs(pixel[0] - colour.r) + std::abs(pixel[1] - colour.g) + std::abs(pixel[2] - colour.b);
        if (off < 12) return colour.letter;
    }
    return '?';
}

std::string ToText(const Picture& picture) {
    std::string text;
    // Reads the middle pixel of each cell, at 5, 15, 25 and so on, so smoothed or rounded edges
    // between cells don't affect the letters.
    for (int y = kCell / 2; y < picture.height; y += kCell) {
        for (int x = kCell / 2; x < picture.width; x += kCell)
            text += LetterOf(&picture.pixels[(static_cast<size_t>(y) * picture.width + x) * 4]);
        text += '\n';
    }
    return text;
}

class RenderScreenTest : public StageTest {
protected:
    RenderScreenTest() : window("Test", 80, 40, Window::Kind::Hidden) {
        DescribeRendering();
        eye = &AddCamera("Eye");
        // So all these tests also check that each change is drawn.
        window.backend().skipsRepeats = true;
    }
    // The body of a destructor runs before the members are destroyed, so the objects and assets go
    // while the window, and with it the OpenGL context, still exists.
    ~RenderScreenTest() override {
        World::Destroy();
        Assets::Destroy();
    }

    // Adds a camera that sees 8 by 4 metres, with 0, 0 in the middle. So a letter of the compared text stands for one
    // square metre.
    Camera& AddCamera(const char* name) {
        Camera& camera = SceneObject::Create(name).AddComponent<Camera>();
        camera.isOrthographic = true;
        // This is half the height of the view: 2 gives 4 metres for 40 pixels, so a metre is 10
        // pixels. The width of 8 metres follows from the window's aspect ratio of 2.
        camera.size = 2;
        // The camera looks along z from -5, so a smaller z is nearer to it.
        camera.transform().set_localPosition({0, 0, -5});
        return camera;
    }
    // Makes a new material on each call. A test that wants several objects to share one must pass
    // the same pointer to AddQuad.
    static std::shared_ptr<Material> MakeMaterial(const Colour& colour, const char* shader = "Unlit/Color") {
        const auto material = std::make_shared<Material>();
        material->shader = shader;
        material->SetValue(Name("_Color"), {colour.r, colour.g, colour.b, colour.a});
        return material;
    }
    // Adds a rectangle, whose lower left corner is at x, y.
    MeshRenderer& AddQuad(const std::shared_ptr<Material>& material, float x, float y, float width, float height,
                          float z = 0) {
        MeshRenderer& quad = SceneObject::Create("Quad").AddComponent<MeshRenderer>();
        quad.mesh = Assets::Instance().mesh("Shape/Quad");
        quad.material = material;
        // The mesh has its origin in its middle, so half the size is added to the corner. With x =
        // -4 and width 3, the middle is at -2.5, and the quad covers the first three letters of a
        // line.
        quad.transform().set_local({x + width / 2, y + height / 2, z}, Quaternion::identity, {width, height, 1});
        return quad;
    }
    // Runs one frame and reads back the window's image. If the back end skips a repeated frame,
    // this is the image from before.
    std::string Frame() {
        world.Frame(0.02);
        return ToText(window.backend().Read());
    }
    void TestEffectOfOneCamera();

    World& world = World::Instance();
    Window window;
    // Belongs to its scene object, so it mustn't be used after the world has been destroyed.
    Camera* eye;
};

// Draws with multisampling, even without a graphics card.
struct HighQuality {
    // The last argument replaces a value that the environment may already have.
    HighQuality() { setenv("HALFCOURT_QUALITY", "high", true); }
    ~HighQuality() { unsetenv("HALFCOURT_QUALITY"); }
};
// Base classes are built in this order, so the variable is set before the fixture opens its
// window, and is removed after the window has closed.
class MultisamplingTest : HighQuality, public RenderScreenTest {};

const Colour kRed = {1, 0, 0, 1};
const Colour kGreen = {0, 1, 0, 1};
const Colour kBlue = {0, 0, 1, 1};

TEST_F(RenderScreenTest, NearThingsHideFarOnesAndBlendedOnesMix) {
    AddQuad(MakeMaterial(kRed), -4, 0, 3, 2);
    // Lies a metre behind the red quad, and is added later. Where both overlap, red must win, so
    // green shows in the second line only at the fourth letter.
    AddQuad(MakeMaterial(kGreen), -3, -1, 3, 2, 1);
    // Black at half opacity halves the red behind it: 255 becomes about 128, the letter 'r'.
    const auto veil = MakeMaterial({0, 0, 0, 0.5f});
    veil->renderQueue = Material::kBlendedQueue;
    veil->isBlended = true;
    AddQuad(veil, -4, 1, 2, 1, -1);
    // This shader adds its colour to what is there: red plus green gives yellow.
    const auto glow = MakeMaterial(kGreen, "Unlit/Add");
    glow->renderQueue = Material::kBlendedQueue;
    glow->isBlended = true;
    AddQuad(glow, -2, 1, 1, 1, -1);
    // The grey variant turns pure red into 77 in each channel, the letter 'g'.
    AddQuad(MakeMaterial(kRed, "Unlit/Color-Grey"), 2, 0, 2, 1);
    EXPECT_EQ(Frame(),
              "rrY.....\n"
              "RRRG..gg\n"
              ".GGG....\n"
              "........\n");
}

// The nearest objects are added first. An object that is drawn first must not hide what is drawn later.
TEST_F(RenderScreenTest, FadedObjectShowsObjectsBehindButNotItsOwnBack) {
    const auto fade = [&](const Colour& colour) {
        auto fading = MakeMaterial(colour);
        fading->SetValue(Name("_Faded"), {0.5f, 0, 0, 0});
        return fading;
    };
    // Over the red quad behind it, half black gives 'r'. Over the other faded quad, which is
    // already at half strength against the background, it gives a quarter of red: 64, the letter
    // 'd'.
    AddQuad(fade({0, 0, 0, 1}), -3, -1, 3, 2, -2);
    AddQuad(fade(kRed), -1, -1, 2, 1, -1);
    AddQuad(MakeMaterial(kRed), -4, 0, 4, 2);
    // Two parts of one body, the far one first.
    const auto quad = Assets::Instance().mesh("Shape/Quad");
    for (const float depth : {1.0f, 0.0f}) {
        const auto part = std::make_shared<Mesh>();
        part->vertices = quad->vertices;
        part->indices = quad->indices;
        // The distance is put into the vertices, so both renderers stand at the same place
        // although their parts are a metre apart.
        for (Vertex& corner : part->vertices) corner.position.z += depth;
        AddQuad(fade(kRed), 2, 0, 2, 2).mesh = part;
    }
    // The two parts at the right must give 'r', as one faded layer does. If the far part showed
    // through the near one, red would be 128 + 64 = 192, which has no letter.
    EXPECT_EQ(Frame(),
              "RRRR..rr\n"
              "Rrrr..rr\n"
              "...dr...\n"
              "........\n");
}

TEST_F(RenderScreenTest, PlainColourIsMixedWithTexture) {
    const auto red = std::make_shared<Texture>("Red", 1, 1);
    red->EditPixels() = {255, 0, 0, 255};
    const auto flash = MakeMaterial({1, 1, 1, 1});
    AddQuad(flash, -4, 0, 2, 2);
    // The quad gets a copy of the material, because a texture set on the shared one would change
    // the first quad, too. White without a texture stays white. Mixed with red, it lifts green and
    // blue to 0.6 * 255 = 153, the letter 'p'.
    AddQuad(std::make_shared<Material>(*flash), 0, 0, 2, 2).material->SetTexture(Name("_MainTex"), red);
    EXPECT_EQ(Frame(),
              "WW..pp..\n"
              "WW..pp..\n"
              "........\n"
              "........\n");
}

TEST_F(RenderScreenTest, OutlineIsEquallyWideOnBothSides) {
    const auto picture = std::make_shared<Texture>("Picture", 1280, 720);
    eye->isOrthographic = false;
    eye->target = picture;
    const auto outlined = MakeMaterial(kRed);
    outlined->SetValue(Name("_Outline"), {0, 1, 0, 0.006f});
    MeshRenderer& ball = SceneObject::Create("Ball").AddComponent<MeshRenderer>();
    ball.mesh = Assets::Instance().mesh("Shape/Sphere");
    ball.material = outlined;
    // Far from the middle of the image, where the line of sight isn't parallel to the camera's axis.
    ball.transform().set_localPosition({2.5f, 0, 0});
    world.Frame(0.02);
    const Picture seen = window.backend().Read(picture.get());
    std::string row;
    // Turns the middle row of the image into text, with one letter per pixel instead of one per
    // cell.
    for (int x = 0; x < seen.width; ++x)
        row += LetterOf(&seen.pixels[(static_cast<size_t>(seen.height / 2) * seen.width + x) * 4]);
    // Must stop the test here: without an 'R', the subtractions below would use npos.
    ASSERT_NE(row.find('R'), row.npos);
    // Counts the pixels between the background and the ball on each side. In "..GGRRRGG.", the
    // left side gives 4 - 2 = 2, and the right side 8 - 6 = 2. Edge pixels with no letter of their
    // own count as outline.
    const auto left = static_cast<int>(row.find('R') - row.find_first_not_of('.'));
    const auto right = static_cast<int>(row.find_last_not_of('.') - row.rfind('R'));
    EXPECT_GE(std::min(left, right), 1) << row;
    // One pixel of difference is allowed, because the edges are rounded to whole pixels.
    EXPECT_LE(std::abs(left - right), 1) << row;
}

TEST_F(RenderScreenTest, DrawnTextureFreesPixelsThatCanBeDecodedAgain) {
    const auto glass = std::make_shared<Texture>("Glass", 1, 1);
    // With an alpha of 128, red over the black background is about 128, the letter 'r'.
    const Texture::Pixels pixels = {255, 0, 0, 128};
    int decoded = 0;
    // Counts how often the pixels are requested from their source. The checks below rest on this
    // number.
    glass->SetLazyPixels([&] {
        ++decoded;
        return pixels;
    });
    const auto material = std::make_shared<Material>();
    material->SetTexture(Name("_MainTex"), glass);
    material->isBlended = true;
    AddQuad(material, -4, 0, 2, 2);
    const std::string shown =
        "rr......\n"
        "rr......\n"
        "........\n"
        "........\n";
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Frame(), shown) << i;
    // The pixels were decoded for the first frame, and the later ones needed them no more.
    EXPECT_EQ(decoded, 1);

    // Packing needs the pixels in memory again. They were freed after drawing, so they are decoded
    // a second time.
    const PackedTextures packed = PackTextures("Packed", {glass}, 1);
    EXPECT_EQ(decoded, 2) << "Packing mustn't wait for the frame that shows the texture.";
    EXPECT_EQ(packed.texture->pixels(), pixels);
    // The new context has no copy of the texture, so its first frame needs the pixels a third
    // time.
    Window next("Next", 80, 40, Window::Kind::Hidden);  // with an OpenGL context of its own
    world.Frame(0.02);
    EXPECT_EQ(ToText(next.backend().Read()), shown);
    EXPECT_EQ(decoded, 3);
}

TEST_F(RenderScreenTest, TextureIsDecodedAgainFromTheFileThatWasLoaded) {
    const TemporaryFolder folder;
    const Picture red = {1, 1, {255, 0, 0, 255}}, blue = {1, 1, {0, 0, 255, 255}};
    WriteFile(folder / "Flag.png", red.ToPng());
    WriteFile(folder / "Flag.material", R"(<material _MainTex="Flag"/>)");
    Assets& assets = Assets::Instance();
    assets.AddFolder(folder.path());
    // Reads the red picture before the file is replaced by the blue one.
    ASSERT_TRUE(assets.ReadAhead("Flag"));
    WriteFile(folder / "Flag.png", blue.ToPng());
    AddQuad(assets.material("Flag"), -4, 0, 1, 1);
    // Drawing lets the texture free its pixels, so the next line has to decode them again. It must
    // do so from what was read at first, not from the file as it is now.
    Frame();
    EXPECT_EQ(assets.texture("Flag")->pixels(), red.pixels);
}

TEST_F(RenderScreenTest, ACameraDrawsIntoATexture) {
    // The inner camera sees red on the left and blue at the lower right, on a transparent background.
    const auto picture = std::make_shared<Texture>("Picture", 40, 20);
    Camera& inner = AddCamera("Inner");
    inner.target = picture;
    inner.size = 1;
    inner.background = {0, 0, 0, 0};
    // The main camera sees x from -4 to 4, so the quads near 100 appear in its image only through
    // the texture. With size 1 and a texture of 40 by 20 pixels, this camera sees x from 98 to
    // 102.
    inner.transform().set_localPosition({100, 0, -5});
    AddQuad(MakeMaterial(kRed), 98, -1, 1, 2);
    AddQuad(MakeMaterial(kBlue), 101, -1, 1, 1);

    // Lies behind the quad with the texture, and shows through where the inner camera saw nothing.
    AddQuad(MakeMaterial(kGreen), -3, -1, 6, 2, 2);
    const auto shown = std::make_shared<Material>();
    shown->SetTexture(Name("_MainTex"), picture);
    shown->renderQueue = Material::kBlendedQueue;
    shown->isBlended = true;
    AddQuad(shown, -2, -1, 4, 2);
    EXPECT_EQ(Frame(),
              "........\n"
              ".GRGGGG.\n"
              ".GRGGBG.\n"
              "........\n");
    // A texture keeps its image as long as something refers to the texture, even if no camera draws into it any more.
    inner.set_enabled(false);
    world.FindComponents<MeshRenderer>().back()->set_enabled(false);
    // The local pointer still holds the texture during all these frames, so its image mustn't be
    // given up as unused.
    for (int i = 0; i < 130; ++i) world.Frame(0.02);
    EXPECT_EQ(ToText(window.backend().Read(picture.get())), "R...\nR..B\n");
}

TEST_F(RenderScreenTest, ACameraTakesAPictureAtAnyTime) {
    AddQuad(MakeMaterial(kRed), -4, 1, 1, 1);
    AddQuad(MakeMaterial(kBlue), 99, -1, 1, 2);
    const std::string usual = Frame();
    Camera& camera = AddCamera("Photographer");
    // A disabled camera takes no part in the frames, but can still take a picture.
    camera.set_enabled(false);
    camera.size = 1;
    camera.transform().set_localPosition({100, 0, -5});
    AddQuad(MakeMaterial(kGreen), 100, 0, 1, 1);  // no frame has shown it yet
    const Picture picture = camera.TakePicture(40, 20);
    EXPECT_EQ(ToText(picture), ".BG.\n.B..\n");
    // The part reaches beyond the picture and is cut to it: x from 10 to 40 and y from 0 to 10
    // remain, which makes three letters in one line.
    EXPECT_EQ(ToText(picture.Part(10, -10, 100, 20)), "BG.\n");
    // Taking a picture must leave the window's image as it was, both right afterwards and in the
    // next frame.
    EXPECT_EQ(ToText(window.backend().Read()), usual);
    EXPECT_EQ(Frame(), usual);
}

TEST_F(RenderScreenTest, WindowFollowsResolutionFrameRateAndAspectSettings) {
    AddQuad(MakeMaterial(kRed), -4, 0, 4, 2);
    // With half the resolution, a letter stands for two metres each way, so the red quad of 4 by 2
    // metres becomes "RR".
    world.resolution = {40, 20};
    world.framesPerSecond = 50;
    const auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(window.BeginFrame());
        EXPECT_EQ(Frame(), "RR..\n....\n");
        window.Present();
    }
    // At 50 frames a second, a frame takes 20 ms. Three calls of Present contain at least two full
    // waits, or 40 ms, and the limit leaves some room for imprecise timers.
    EXPECT_GE(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(35));
    world.resolution = {};
    world.wantsToQuit = true;
    // The result only says whether to go on. The call still applies the cleared resolution, so the
    // size is that of the window again.
    EXPECT_FALSE(window.BeginFrame());
    EXPECT_EQ(world.screenSize, (Vector2{80, 40}));
    // At least 4 times as wide as high: 80 / 4 = 20 pixels of height remain, and the other 20
    // become two bars of 10.
    window.minAspect = 4;
    window.BeginFrame();
    EXPECT_EQ(world.screenSize, (Vector2{80, 20}));
    EXPECT_EQ(window.backend().letterbox, (Vector2{0, 10}));
    window.minAspect = 100;  // with this aspect ratio, the image would be less than a pixel high
    window.BeginFrame();
    EXPECT_GT(world.screenSize.y, 0);
    window.minAspect = 0;
    // At most 1.5 times as wide as high: 40 * 1.5 = 60 pixels of width remain, and a bar of 10 is
    // left at each side. The minimum is cleared first, because the two limits would contradict
    // each other.
    window.maxAspect = 1.5f;
    window.BeginFrame();
    EXPECT_EQ(world.screenSize, (Vector2{60, 40}));
    EXPECT_EQ(window.backend().letterbox, (Vector2{10, 0}));
}

TEST_F(RenderScreenTest, UncappedFramesDontWaitAndAreMostlyNotDrawn) {
    constexpr int kFrames = 60;
    // The limit of one frame a second must have no effect while `isUncapped` is set. Otherwise this test would take a
    // minute.
    world.framesPerSecond = 1;
    world.isUncapped = true;
    int seen = 0;
    for (int i = 0; i < kFrames; ++i) {
        window.BeginFrame();
        world.Frame(0.001);
        window.Present();
        // In a skipped frame, the world still runs, but no camera adds itself to the draw list.
        EXPECT_EQ(world.drawList().cameras().empty(), world.skipsDrawing);
        seen += !world.skipsDrawing;
    }
    EXPECT_GT(seen, 0);
    EXPECT_LT(seen, kFrames / 2);
    // The scene never changes, and the fixture has switched on the skipping of repeats. Even so,
    // each frame that isn't skipped by the window must count as an image.
    EXPECT_EQ(window.backend().imageCount(), seen) << "Equal images are drawn, too.";
    world.isUncapped = false;
    window.BeginFrame();
    EXPECT_FALSE(world.skipsDrawing);
}

TEST_F(RenderScreenTest, WindowKeepsAnUnchangedImageUntilItsNextEvent) {
    world.framesPerSecond = 500;
    // Runs a whole frame, and tells whether it added to the number of images.
    const auto isDrawn = [&] {
        const uint32_t images = window.backend().imageCount();
        window.BeginFrame();
        world.Frame(0.002);
        window.Present();
        return window.backend().imageCount() != images;
    };
    // A new window has events, too, so it takes a moment.
    int frames = 0;
    while (isDrawn() && frames < 5000) ++frames;
    EXPECT_LT(frames, 5000);
    // The system sends this event when a part of the window has to be shown again, so the window
    // needs an image although the scene is the same.
    SDL_Event uncovered{};
    uncovered.type = SDL_WINDOWEVENT;
    uncovered.window.event = SDL_WINDOWEVENT_EXPOSED;
    SDL_PushEvent(&uncovered);
    EXPECT_TRUE(isDrawn());
}

TEST_F(RenderScreenTest, InputDuringWaitForNextFrameIsntLost) {
    world.framesPerSecond = 1;
    // Starts the interval of one second, so that the second call has something to wait for.
    window.Present();
    for (const uint32_t type : {SDL_KEYDOWN, SDL_KEYUP}) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = SDLK_j;
        SDL_PushEvent(&event);
    }
    window.Present();  // waits for the next frame, but returns at the first event
    window.BeginFrame();
    // Both events arrived within one wait, and a single frame must report the press as well as the
    // release.
    EXPECT_TRUE(TouchInput::Instance().WentDown(Key::J));
    EXPECT_TRUE(TouchInput::Instance().WentUp(Key::J));
    TouchInput::Destroy();  // otherwise the next test would get these keys, too
}

TEST_F(RenderScreenTest, CompositionTextIsIgnoredOnceFieldHasTakenIt) {
    if (SDL_PATCHLEVEL >= 50) GTEST_SKIP() << "sdl2-compat can't take text that a program sends to itself.";
    TouchInput& input = TouchInput::Instance();
    input.wantsText = true;
    // SDL copies the pushed event, so the parameter may end with this function.
    const auto hear = [&](SDL_Event event) {
        SDL_PushEvent(&event);
        window.BeginFrame();
        return input.compositionText;
    };
    SDL_Event letter{}, sentence{};
    letter.type = SDL_TEXTEDITING;
    // The rest of the event is zero, which also ends the text.
    letter.edit.text[0] = 'n';
    EXPECT_EQ(hear(letter), "n");
    // The ordinary event holds at most 31 bytes of text and a final zero. Longer text, such as
    // these 39 characters, comes in this extended event.
    sentence.type = SDL_TEXTEDITING_EXT;
    // The text of this event must be allocated by SDL, because whoever handles the event frees it
    // with SDL_free.
    sentence.editExt.text = SDL_strdup("ni men jin tian wan shang da lan qiu ma");
    EXPECT_EQ(hear(sentence), "ni men jin tian wan shang da lan qiu ma");
    // A text field has inserted the word that the input method is still composing. Further letters of this word are
    // ignored.
    input.compositionText.clear();
    EXPECT_EQ(hear(letter), "");
    // The input method also sends the word as typed text. This is dropped, because the text field already has the word.
    // After that, typed text is accepted again.
    SDL_Event word{};
    word.type = SDL_TEXTINPUT;
    word.text.text[0] = 'n';
    // The first typed text after the field took the word is dropped. The same event sent again
    // counts as new typing and gives one stroke.
    hear(word);
    EXPECT_TRUE(input.strokes().empty());
    hear(word);
    EXPECT_EQ(input.strokes().size(), 1u);

    // The screen with the text field closes, but the player goes on typing.
    hear(letter);
    input.wantsText = false;
    // Gives Present up to 50 ms to wait, so it can meet the pushed event during the wait and not
    // only in BeginFrame.
    world.framesPerSecond = 20;
    window.Present();
    SDL_PushEvent(&letter);
    window.Present();
    window.BeginFrame();
    EXPECT_EQ(input.compositionText, "");
    // The instance is shared, so the strokes and the state of the composition would otherwise
    // reach the next test.
    TouchInput::Destroy();
}

// The player may release the button over another window, and then this window gets no event for it.
TEST_F(RenderScreenTest, LosingFocusCancelsMousePress) {
    const auto send = [this](SDL_Event event) {
        SDL_PushEvent(&event);
        window.BeginFrame();
        // Uses at(), which throws if there is no touch, so a lost press fails the test instead of
        // reading beyond the end.
        return TouchInput::Instance().touches().at(0).phase;
    };
    SDL_Event press{}, leave{};
    press.type = SDL_MOUSEBUTTONDOWN;
    press.button.button = SDL_BUTTON_LEFT;
    leave.type = SDL_WINDOWEVENT;
    leave.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    EXPECT_EQ(send(press), TouchPhase::Began);
    // No release was sent. The press must still end, and as cancelled, so that it doesn't count as
    // a click.
    EXPECT_EQ(send(leave), TouchPhase::Cancelled);
    TouchInput::Destroy();
}

// A strip of two squares, one on each bone.
std::shared_ptr<Mesh> MakeStrip() {
    auto strip = std::make_shared<Mesh>();
    for (int square = 0; square < 2; ++square) {
        Mesh quad;
        // Indices count from the start of the whole mesh. The second square begins at vertex 4, so
        // its triangles are 4, 5, 6 and 4, 6, 7.
        const auto first = static_cast<uint32_t>(strip->vertices.size());
        for (const auto& [x, y] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
            Vertex vertex;
            vertex.position = {static_cast<float>(square + x), static_cast<float>(y), 0};
            vertex.bones[0] = static_cast<uint8_t>(square);
            // Weights are bytes, so 255 means that the vertex follows its first bone completely.
            vertex.weights[0] = 255;
            strip->vertices.push_back(vertex);
        }
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) strip->indices.push_back(first + corner);
    }
    // The matrix leads from the mesh to the bone. Lower rests at x = 1, so its square, from 1 to 2
    // in the mesh, runs from 0 to 1 as seen from the bone. Without the matrix, the square would be
    // moved twice.
    strip->bones = {{"Upper", {}}, {"Lower", Matrix4::Compose({-1, 0, 0}, {}, Vector3::one)}};
    return strip;
}

TEST_F(RenderScreenTest, MeshesBendWithTheirBones) {
    SceneObject& figure = SceneObject::Create("Figure");
    SceneObject& upper = SceneObject::Create("Upper", &figure);
    SceneObject& lower = SceneObject::Create("Lower", &upper);
    lower.transform.set_localPosition({1, 0, 0});
    MeshRenderer& strip = figure.AddComponent<MeshRenderer>();
    strip.mesh = MakeStrip();
    strip.material = MakeMaterial(kRed);
    // Returns the names of the bones that weren't found under the figure, so the list must be
    // empty.
    EXPECT_EQ(strip.BindBones(figure), std::vector<std::string>());
    EXPECT_EQ(Frame(),
              "........\n"
              "....RR..\n"
              "........\n"
              "........\n");
    upper.transform.set_localPosition({-3, 0, 0});
    // Lower now sits at x = -3 + 1 = -2. A turn by -90 degrees moves its square from above the x
    // axis to below it, so the square covers x from -2 to -1 and y from -1 to 0: the third letter
    // of the third line.
    lower.transform.set_localEulerAngles({0, 0, -90});
    // Another renderer shares the mesh, but has no bones.
    MeshRenderer& stiff = SceneObject::Create("Stiff").AddComponent<MeshRenderer>();
    // The bones' positions must not be stored in the shared mesh: this renderer has to show the
    // strip straight, at its own place.
    stiff.mesh = strip.mesh;
    stiff.material = MakeMaterial(kGreen);
    EXPECT_EQ(Frame(),
              "........\n"
              ".R..GG..\n"
              "..R.....\n"
              "........\n");
}

TEST_F(RenderScreenTest, ClosedMeshHasNoBackEvenIfMirrored) {
    const auto open = MakeMaterial(kRed), closed = MakeMaterial(kRed), outlined = MakeMaterial(kRed);
    closed->SetValue(Name("_Closed"), {1, 0, 0, 0});
    outlined->SetValue(Name("_Outline"), {0, 1, 0, 0.001f});
    // In each of these rows: the front of a quad, then of a mirrored copy, then the backs of both.
    float y = 1;
    for (const auto& material : {open, closed, outlined}) {
        // A negative scale reverses the order in which the corners of a triangle appear, and so
        // swaps front and back. The renderer must allow for this, or the second quad of a closed
        // row would vanish and the fourth would appear.
        for (const auto& [x, turn, scale] : {std::tuple(-4, 0, 1), {-3, 0, -1}, {-2, 180, 1}, {-1, 180, -1}}) {
            Transform& quad = AddQuad(material, static_cast<float>(x), y, 1, 1).transform();
            quad.set_localEulerAngles({0, static_cast<float>(turn), 0});
            quad.set_localScale({static_cast<float>(scale), 1, 1});
        }
        --y;
    }
    // A mesh with bones is mirrored with them, wherever its renderer is.
    SceneObject& figure = SceneObject::Create("Figure");
    SceneObject& lower = SceneObject::Create("Lower", &SceneObject::Create("Upper", &figure));
    lower.transform.set_localPosition({1, 0, 0});
    // The scale turns the strip's x range from 0 to 2 into one from -2 to -4, so it fills the
    // first two letters of the last line.
    figure.transform.set_local({-2, -2, 0}, Quaternion::identity, {-1, 1, 1});
    MeshRenderer& clothes = SceneObject::Create("Clothes").AddComponent<MeshRenderer>();
    clothes.mesh = MakeStrip();
    // The material hides backs, so the strip would vanish if the mirroring were taken from the
    // renderer, which isn't mirrored itself.
    clothes.material = closed;
    clothes.BindBones(figure);
    // The open material shows all four quads, and the closed one only the two fronts. With an
    // outline, the backs appear in the outline's green.
    EXPECT_EQ(Frame(),
              "RRRR....\n"
              "RR......\n"
              "RRGG....\n"
              "RR......\n");
}

TEST_F(RenderScreenTest, OverlappingShadowsDarkenGroundOnce) {
    // The camera looks straight down. The light comes from above, too, but slanted from the left.
    eye->transform().set_local({0, 5, 0}, Quaternion::Euler(90, 0, 0), Vector3::one);
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    // The light moves one metre to the right for each metre that it falls, so a body's height is
    // also the distance to its shadow.
    sun.transform().set_forward({1, -1, 0});
    sun.shadowColour = {0, 0, 0, 0.5f};
    const auto add = [&](const Colour& colour, const Vector3& place, const Vector3& size) {
        MeshRenderer& body = SceneObject::Create("Body").AddComponent<MeshRenderer>();
        body.mesh = Assets::Instance().mesh("Shape/Plane");
        body.material = MakeMaterial(colour);
        body.transform().set_local(place, Quaternion::identity, size);
    };
    add(kRed, {0, 0, 0}, {8, 1, 4});
    add(kGreen, {-2.5f, 2, 0.5f}, {1, 1, 1});
    // Covers the body below it as seen from above, but its shadow falls 3 metres to the right, at
    // x = 0.5, and not 2 metres, at -0.5.
    add(kGreen, {-2.5f, 3, 0.5f}, {1, 1, 1});
    add(kGreen, {-1.5f, 2, 0.5f}, {1, 1, 1});  // its shadow falls where another's is
    // The third body's shadow also lands at x = 0.5. Ground that is darkened once has 128, the
    // letter 'r'. Darkened twice, it would have 64, the letter 'd'.
    EXPECT_EQ(Frame(),
              "RRRRRRRR\n"
              "RGGrrRRR\n"
              "RRRRRRRR\n"
              "RRRRRRRR\n");
}

TEST_F(RenderScreenTest, LightFromBehindStillShowsFiguresInItsColour) {
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    // The light travels towards the camera, so it comes from behind the quad.
    sun.transform().set_forward({0, -0.3f, -1});
    sun.colour = {0.5f, 0, 0, 1};
    // Green and blue get the ambient light alone: 0.6 * 255 = 153. Red gets the sun's 0.5 as well,
    // which takes it to the limit of 255. Without the sun's share, the quad would be plain grey.
    sun.ambient = {0.6f, 0.6f, 0.6f, 1};
    // It leans towards the camera, as the front of a leg does.
    AddQuad(MakeMaterial({1, 1, 1, 1}, "Toon/Basic"), -2, -2, 4, 4).transform().set_localEulerAngles({-20, 0, 0});
    EXPECT_EQ(Frame(),
              "..pppp..\n"
              "..pppp..\n"
              "..pppp..\n"
              "..pppp..\n");
}

// Draws a mesh as widgets do: three rectangles with a texture each, and a clip rectangle that cuts off their edges.
class Strip : public Component {
public:
    // The draw call points to this, so a test can change the clip between frames without building
    // the mesh again.
    ClipRegion clip;

    Strip() {
        const Colour32 colours[] = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}};
        for (const Colour32& colour : colours) {
            Texture& page = *m_pages.emplace_back(std::make_unique<Texture>("Page", 1, 1));
            page.EditPixels() = {colour.r, colour.g, colour.b, colour.a};
        }
        for (uint8_t square = 0; square < 3; ++square) {
            for (const auto& [x, y] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
                Vertex vertex;
                // Each rectangle is 2 wide and 4 high. Together they cover x from -3 to 3 and y
                // from -2 to 2, which is more than the clip rectangle on every side.
                vertex.position = {static_cast<float>(square * 2 + x * 2 - 3), static_cast<float>(y * 4 - 2), 0};
                // Selects the texture: an index into the pages of the draw call, in which OnDraw
                // lists the textures in the same order.
                vertex.page = square;
                m_mesh.vertices.push_back(vertex);
            }
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) m_mesh.indices.push_back(square * 4 + corner);
        }
        m_material.shader = "UI/Widget";
        m_material.renderQueue = Material::kBlendedQueue;
        m_material.isBlended = true;
        // The clip rectangle is 4 wide and 2 high. The matrix maps it to the range from -1 to 1.
        clip.toRegion = Matrix4::Compose({}, {}, {1 / 2.0f, 1, 1});
    }

protected:
    void OnDraw(DrawList& list) override {
        DrawCall call;
        // The call holds plain pointers. They lead to members of this component or to its object,
        // and not to locals, so they still hold when OnDraw has returned.
        call.object = &object();
        call.material = &m_material;
        call.mesh = &m_mesh;
        call.isWidget = true;
        call.clip = &clip;
        for (size_t i = 0; i < m_pages.size(); ++i) call.pages[i] = m_pages[i].get();
        list.Add(call);
    }

private:
    std::vector<std::unique_ptr<Texture>> m_pages;
    Mesh m_mesh;
    Material m_material;
};

TEST_F(RenderScreenTest, OneDrawCallShowsSeveralTexturesInClipRectangle) {
    SceneObject::Create("Strip").AddComponent<Strip>();
    // The clip leaves x from -2 to 2: one metre of red, both metres of green, and one metre of
    // blue.
    EXPECT_EQ(Frame(),
              "........\n"
              "..RGGB..\n"
              "..RGGB..\n"
              "........\n");
}

// A column of this picture is as wide as a pixel of the image. Four of its rows share a pixel.
TEST_F(RenderScreenTest, PictureThatIsSqueezedInOneDirectionStaysSharp) {
    for (const int maxMipLevel : {2, Texture::kAllMipmaps}) {  // a sprite of an atlas, and a texture of its own
        const auto stripes = std::make_shared<Texture>("Stripes", 80, 160);
        for (int i = 0; i < 80 * 160; ++i) {
            // The width is even, so odd and even i are also odd and even columns. ToText reads
            // columns 5, 15 and so on, which are all red. A mipmap chosen for the squeezed rows
            // would mix neighbouring columns into a colour with no letter.
            const Texture::Pixels column = {uint8_t(i % 2 ? 255 : 0), uint8_t(i % 2 ? 0 : 255), 0, 255};
            stripes->EditPixels().insert(stripes->EditPixels().end(), column.begin(), column.end());
        }
        stripes->hasMipmaps = true;
        stripes->maxMipLevel = maxMipLevel;
        const auto picture = MakeMaterial({1, 1, 1, 1}, "UI/Widget");
        picture->SetTexture(Name("_MainTex"), stripes);
        MeshRenderer& quad = AddQuad(picture, -4, -2, 8, 4);
        EXPECT_EQ(Frame(),
                  "RRRRRRRR\n"
                  "RRRRRRRR\n"
                  "RRRRRRRR\n"
                  "RRRRRRRR\n")
            << maxMipLevel;
        // Otherwise the next round would draw its quad at the same place as this one.
        quad.object().DestroyNow();
    }
}

TEST_F(RenderScreenTest, BrokenShaderAffectsOnlyObjectsThatUseIt) {
    // The name isn't declared in the shader, so it can't compile. Its object is left out of the
    // image, while an object with an unknown shader name still shows its colour.
    Shaders::Instance().Define("Test/Broken", {.surface = "return nonsense;"});
    AddQuad(MakeMaterial(kRed, "Test/Broken"), -4, 0, 1, 1);
    AddQuad(MakeMaterial(kRed, "Test/Unknown"), -2, 0, 1, 1);
    AddQuad(MakeMaterial(kRed), 0, 0, 1, 1);
    EXPECT_EQ(Frame(),
              "........\n"
              "..R.R...\n"
              "........\n"
              "........\n");
    const std::string log = TakeLog();
    EXPECT_NE(log.find("The shader Test/Broken can't be built"), std::string::npos) << log;
    EXPECT_NE(log.find("There is no shader \"Test/Unknown\"."), std::string::npos) << log;
}

TEST_F(RenderScreenTest, LightmapReplacesSceneLight) {
    const auto baked = std::make_shared<Texture>("Baked", 2, 1);
    baked->EditPixels() = {128, 0, 0, 255, 0, 128, 0, 255};
    baked->isSmooth = false;
    // The list is shared by all renderers, and its first entry is empty, so an index of 1 must
    // lead to the second entry.
    Renderer::lightmaps = {nullptr, baked};
    const auto white = MakeMaterial({1, 1, 1, 1}, "Lit/Texture");
    AddQuad(white, -4, 0, 2, 1).lightmapIndex = 1;
    MeshRenderer& half = AddQuad(white, 0, 0, 2, 1);
    half.lightmapIndex = 1;
    // The first two numbers scale the lightmap's coordinates, and the others shift them. Here, 0
    // to 1 becomes 0.5 to 1, so the quad sees just the green half.
    half.lightmapScaleOffset = {0.5f, 1, 0.5f, 0};
    // A lightmap's value counts twice: the baked 128 becomes full red or green on the white
    // material.
    EXPECT_EQ(Frame(),
              "........\n"
              "RG..GG..\n"
              "........\n"
              "........\n");
    // The list doesn't belong to the world, so destroying the world wouldn't empty it for the next
    // test.
    Renderer::lightmaps.clear();
}

// Exchanges red and blue, and mirrors the image, through a temporary texture.
class Swap : public ImageEffect {
protected:
    void OnPostProcess() override {
        // The first step writes here and the second reads from here, so neither reads the image
        // that it writes. Half the size is enough for cells of a single colour.
        const auto aside = Temporary(width() / 2, height() / 2);
        Material material;
        material.shader = "Test/Swap";
        Draw(picture, aside, material);
        material.shader = "Unlit/Texture";
        // Each horizontal coordinate u becomes 1 - u, which mirrors the image: 0 reads from the
        // right edge, and 1 from the left.
        material.textureScale = {-1, 1};
        material.textureOffset = {1, 0};
        Draw(aside, picture, material);
    }
};

void RenderScreenTest::TestEffectOfOneCamera() {
    Shaders::Instance().Define("Test/Swap",
                               {.surface = "return MainTexture().bgra;", .defaults = {{Name("_Color"), {1, 1, 1, 1}}}});
    AddQuad(MakeMaterial(kRed), -4, 1, 2, 1);
    AddQuad(MakeMaterial(kGreen), -4, -2, 1, 1);
    eye->object().AddComponent<Swap>();
    // A second camera draws into the same image afterwards. The first camera's image effect must not change what the
    // second one draws.
    Layer::Define("GUI");
    // Sees everything except the GUI layer, so the quad in that layer appears only through the
    // second camera.
    eye->layers = ~LayerMask(Layer("GUI"));
    Camera& later = AddCamera("Later");
    later.depth = 1;
    // Keeps the first camera's image, on which this one draws. Its greater depth puts it second.
    later.clearsColour = false;
    later.layers = Layer("GUI");
    AddQuad(MakeMaterial(kRed), -4, 1, 1, 1).object().layer = Layer("GUI");
    // The effect turned the red pair into blue at the right, and moved the green square to the
    // other corner. The red square of the second camera is neither mirrored nor recoloured.
    const std::string expected =
        "R.....BB\n"
        "........\n"
        "........\n"
        ".......G\n";
    EXPECT_EQ(Frame(), expected);
    // A second frame must begin afresh. If the effect got the last image again, it would swap the
    // sides and the colours back.
    EXPECT_EQ(Frame(), expected);
}

TEST_F(RenderScreenTest, ImageEffectAppliesOnlyToItsCamera) {
    TestEffectOfOneCamera();
}

// Two cameras draw into one multisampled image. It must be resolved before the effect reads it, and after the second
// camera.
TEST_F(MultisamplingTest, ImageIsResolvedBeforeItIsRead) {
    TestEffectOfOneCamera();
}

// The background is drawn after the figure, as on a screen with widgets.
TEST_F(RenderScreenTest, FiguresAreSmoothlyMixedWithTheirBackground) {
    const auto green = MakeMaterial(kGreen);
    green->renderQueue = Material::kBlendedQueue;
    green->isBlended = true;
    MeshRenderer& panel = AddQuad(green, -4, -2, 8, 4);
    const auto red = MakeMaterial(kRed);
    red->SetValue(Name("_Smooth"), {1, 0, 0, 0});
    MeshRenderer& figure = AddQuad(red, -1.5f, -1.5f, 3, 3, -2);
    figure.mesh = Assets::Instance().mesh("Shape/Sphere");
    // The figure becomes a child of the panel, but stays where it is. So its edges belong with a
    // background that is drawn after it.
    figure.object().SetParent(&panel.object(), Keep::World);
    world.Frame(0.02);

    const Picture picture = window.backend().Read();
    int mixed = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
        const int r = picture.pixels[i], g = picture.pixels[i + 1];
        // Where a share a of a pixel is red, red is 255 * a and green is 255 * (1 - a), so the sum
        // stays 255. An edge mixed with black instead would give less, such as 128 at one half.
        EXPECT_NEAR(r + g, 255, 3);
        mixed += std::min(r, g) > 20;
    }
    // The ball is 30 pixels wide, so its edge is about 94 pixels long. Hard edges would give no
    // mixed pixels at all.
    EXPECT_GT(mixed, 40);
}

// Moves the image, as its material says.
class Shift : public ImageEffect {
public:
    Material material;

protected:
    void OnPostProcess() override { Draw(picture, picture, material); }
};

// Applies changes one after the other, and checks for each that a still scene isn't drawn before
// it, and that the next frame shows it. The image is compared with one that is drawn without
// skipping. So a kind of change that the back end doesn't notice fails here under its name.
TEST_F(RenderScreenTest, FrameIsDrawnOnlyIfItsImageHasChanged) {
    const auto flag = std::make_shared<Texture>("Flag", 2, 1);
    flag->EditPixels() = {255, 0, 0, 255, 0, 255, 0, 255};
    flag->isSmooth = false;
    const auto cloth = std::make_shared<Material>();
    cloth->SetTexture(Name("_MainTex"), flag);
    MeshRenderer& waving = AddQuad(cloth, -4, 1, 2, 1);

    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    sun.transform().set_forward({0, -1, 1});
    MeshRenderer& wall = AddQuad(MakeMaterial({1, 1, 1, 1}, "Lit/Texture"), 1, 1, 3, 1);
    const auto baked = std::make_shared<Texture>("Baked", 2, 1);
    baked->EditPixels() = {128, 0, 0, 255, 0, 128, 0, 255};
    Renderer::lightmaps = {baked};

    SceneObject& figure = SceneObject::Create("Figure");
    figure.transform.set_localPosition({-4, -2, 0});
    SceneObject& upper = SceneObject::Create("Upper", &figure);
    SceneObject& lower = SceneObject::Create("Lower", &upper);
    lower.transform.set_localPosition({1, 0, 0});
    MeshRenderer& body = figure.AddComponent<MeshRenderer>();
    const auto strip = MakeStrip();
    body.mesh = strip;
    body.material = MakeMaterial(kRed);
    body.BindBones(figure);

    Strip& widget = SceneObject::Create("Strip").AddComponent<Strip>();
    Shift& shift = eye->object().AddComponent<Shift>();

    // A ball whose edges are smoothed only after the objects above it have been drawn.
    const auto sea = MakeMaterial(kGreen);
    sea->renderQueue = Material::kBlendedQueue;
    sea->isBlended = true;
    MeshRenderer& panel = AddQuad(sea, 1, -2, 2, 1);
    const auto smooth = MakeMaterial(kRed);
    smooth->SetValue(Name("_Smooth"), {1, 0, 0, 0});
    MeshRenderer& ball = AddQuad(smooth, 1.5f, -2, 1, 1, -2);
    ball.mesh = Assets::Instance().mesh("Shape/Sphere");

    // The changes add up, so their order matters. Those to the cloth and its texture come before
    // the quad gets another material, the lightmap is assigned before its part is chosen, and the
    // quad is switched off last.
    const std::pair<const char*, std::function<void()>> kChanges[] = {
        {"a value of a material",
         [&] {
             body.material->SetValue(Name("_Color"), {0, 0, 1, 1});
         }},
        {"a material's shader", [&] { body.material->shader = "Unlit/Color-Grey"; }},
        {"the part of a texture",
         [&] {
             cloth->textureScale = {-1, 1};
         }},
        {"the pixels of a texture",
         [&] {
             flag->EditPixels()[2] = 255;
             // The pixels were written in place, through a reference. This call reports the change
             // to whoever keeps a copy of the texture.
             flag->MarkChanged();
         }},
        {"another material", [&] { waving.material = MakeMaterial(kGreen); }},
        {"the vertices of a mesh",
         [&] {
             for (Vertex& vertex : strip->vertices) vertex.position.y /= 2;
             strip->MarkChanged();
         }},
        {"another mesh", [&] { waving.mesh = Assets::Instance().mesh("Shape/Sphere"); }},
        {"a place",
         [&] {
             waving.transform().set_localPosition({-2, 1.5f, 0});
         }},
        {"a bone",
         [&] {
             lower.transform.set_localPosition({2, 0, 0});
         }},
        {"a clip rectangle",
         [&] {
             widget.clip.softness = {0.5f, 0.5f};
         }},
        {"the light",
         [&] {
             sun.colour = {0.1f, 0, 0, 1};
         }},
        {"a lightmap", [&] { wall.lightmapIndex = 0; }},
        {"the part of a lightmap",
         [&] {
             wall.lightmapScaleOffset = {0.1f, 1, 0, 0};
         }},
        {"an image effect",
         [&] {
             shift.material.textureOffset = {0.25f, 0};
         }},
        {"the background", [&] { eye->background = kBlue; }},
        {"the camera's view", [&] { eye->size = 2.1f; }},
        {"a figure's parent", [&] { ball.object().SetParent(&panel.object(), Keep::World); }},
        {"an object less", [&] { waving.set_enabled(false); }},
    };
    GlBackend& backend = window.backend();
    for (const auto& [what, change] : kChanges) {
        // Of several equal frames, the third isn't drawn any more.
        for (int i = 0; i < 2; ++i) world.Frame(0.02);
        const uint32_t images = backend.imageCount();
        world.Frame(0.02);
        EXPECT_EQ(backend.imageCount(), images) << "before " << what;
        // Read after the skipped frame, so this is the image that was kept.
        const Picture before = backend.Read();
        change();
        world.Frame(0.02);
        const Picture shown = backend.Read();
        // Draws the same state once more, whether or not it seems to repeat. An overlooked change
        // would have left the old image in the first picture, and the two would differ.
        backend.skipsRepeats = false;
        world.Frame(0.02);
        backend.skipsRepeats = true;
        EXPECT_EQ(shown.pixels, backend.Read().pixels) << what;
        // The change must also be visible. Otherwise the old image would pass the comparison above
        // without having been drawn again.
        EXPECT_NE(shown.pixels, before.pixels) << what;
    }
    for (int i = 0; i < 2; ++i) world.Frame(0.02);
    const uint32_t images = backend.imageCount();
    backend.letterbox = {0, 10};
    world.Frame(0.02);
    // The bars lie outside the image that Read returns, so this change can be seen only in the
    // number of images.
    EXPECT_EQ(backend.imageCount(), images + 1);
    Renderer::lightmaps.clear();
}

// Each frame adds another veil to the last image.
TEST_F(RenderScreenTest, CameraThatDoesNotClearDrawsEachFrame) {
    eye->clearsColour = false;
    const auto veil = MakeMaterial({1, 0, 0, 0.1f});
    veil->isBlended = true;
    AddQuad(veil, -4, -2, 8, 4);
    for (int i = 0; i < 5; ++i) world.Frame(0.02);
    // Nothing in the scene changes, but each frame builds on the last image and so gives another
    // result. All five must be drawn, although the fixture lets the back end skip repeats.
    EXPECT_EQ(window.backend().imageCount(), 5u);
}

TEST_F(RenderScreenTest, ParticlesFaceEveryCamera) {
    ParticleSystem& dot = SceneObject::Create("Dot").AddComponent<ParticleSystem>();
    dot.material = MakeMaterial(kRed);
    dot.burst = 1;
    // Without speed, the particle stays in the middle, where both cameras look.
    dot.startSpeed = {0, 0};
    dot.startSize = {2, 2};
    dot.aspect = 2;
    world.Frame(0.02);
    // One camera looks from the front, and draws the left half. The other looks from above, and draws the right half.
    eye->area = {0, 0, 0.5f, 1};
    Camera& above = AddCamera("Above");
    above.area = {0.5f, 0, 0.5f, 1};
    // Looks along the vertical axis. A particle that was turned once for the front camera would be
    // seen from its edge here, and would nearly vanish.
    above.transform().set_local({0, 5, 0}, Quaternion::Euler(90, 0, 0), Vector3::one);
    // The particle is 2 high and, with its aspect of 2, 4 wide. So it fills the width of both
    // halves, and the middle two of the four lines.
    EXPECT_EQ(Frame(),
              "........\n"
              "RRRRRRRR\n"
              "RRRRRRRR\n"
              "........\n");
}

}  // namespace
}  // namespace hc
