/*
 * Checks that the members of an object can be read, set and called by name, with values given as
 * text or as typed values. LampInfo describes Fitting and the class Lamp derived from it, and both
 * tests start from that description. One test makes valid accesses, the other those that must
 * throw.
 */
#include "base/ClassInfo.h"

#include <gtest/gtest.h>

namespace hc {
namespace {

enum class Colour { White, Red };
HC_ENUM_NAMES(Colour, White, Red)

struct Fitting {
    int place = 3;
};
struct Other {
    double before = 0;  // so that the bases don't begin at the same address
};
// Fitting is the second base, so reaching `place` from a Lamp pointer needs an adjusted address.
struct Lamp : Other, Fitting {
    float brightness = 0.5f;
    Colour colour = Colour::White;

    bool isOn() const { return m_isOn; }
    // Counts its calls, which shows whether a value was set through the setter or written
    // directly.
    void set_isOn(bool isOn) { m_isOn = isOn, ++switched; }
    int Blink(int times, const std::string& text) { return place += times * static_cast<int>(text.size()); }

    int switched = 0;

private:
    bool m_isOn = false;
};

// The statics describe each class once, although both tests call this function.
const ClassInfo& LampInfo() {
    static const ClassInfo& fitting = ClassInfo::Describe<Fitting>("Test.Fitting").Member<&Fitting::place>("place");
    static const ClassInfo& lamp = ClassInfo::Describe<Lamp, Fitting>("Test.Lamp")
                                       .Member<&Lamp::brightness>("brightness")
                                       .Member<&Lamp::colour>("colour")
                                       .Property<&Lamp::isOn, &Lamp::set_isOn>("isOn")
                                       .Property<&Lamp::isOn>("wasOn")
                                       .Function<&Lamp::Blink>("Blink", {"times", "text"});
    EXPECT_TRUE(lamp.Is(fitting));
    EXPECT_FALSE(fitting.Is(lamp));
    return lamp;
}

TEST(ClassInfo, ReachesMembersByNameAlsoThoseOfTheBase) {
    const ClassInfo& info = LampInfo();
    EXPECT_EQ(ClassInfo::Find("Test.Lamp"), &info);
    EXPECT_EQ(ClassInfo::Find("Test.Torch"), nullptr);

    Lamp lamp;
    info.SetText(&lamp, "colour", "Red");
    info.SetText(&lamp, "isOn", "true");
    info.SetText(&lamp, "place", "7");
    info.Set(&lamp, "brightness", 0.25f);
    EXPECT_EQ(lamp.colour, Colour::Red);
    EXPECT_EQ(lamp.switched, 1);  // isOn was set through its setter
    EXPECT_EQ(lamp.place, 7);
    EXPECT_EQ(info.GetText(&lamp, "brightness"), "0.25");
    EXPECT_EQ(info.Get<int>(&lamp, "place"), 7);
    // Two times the three letters of "abc" is 6, added to the place 7 set above.
    EXPECT_EQ(info.CallText(&lamp, "Blink", {"2", "abc"}), "13");
}

TEST(ClassInfo, InvalidMemberAccessThrows) {
    const ClassInfo& info = LampInfo();
    Lamp lamp;
    EXPECT_THROW(info.GetText(&lamp, "weight"), MissingError);
    EXPECT_THROW(info.CallText(&lamp, "Fly", {}), MissingError);
    // The type must match exactly: a float member isn't converted to double.
    EXPECT_THROW(info.Get<double>(&lamp, "brightness"), ArgumentError);
    // "wasOn" was described with a getter only.
    EXPECT_THROW(info.SetText(&lamp, "wasOn", "true"), ArgumentError);
    EXPECT_THROW(info.CallText(&lamp, "Blink", {"2"}), ArgumentError);
    EXPECT_THROW(info.SetText(&lamp, "place", "here"), FormatError);
    EXPECT_THROW(info.SetText(&lamp, "colour", "Green"), FormatError);
    // The failed SetText left the default.
    EXPECT_EQ(lamp.place, 3);
}

}  // namespace
}  // namespace hc
