// The texts of the shot-flight files.
#include <pugixml.hpp>
#include <sstream>

#include "base/Format.h"
#include "tools/dataforge/flights/FlightForge.h"
#include "tools/dataforge/flights/FlightSet.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// Writes all digits, so that reading the text gives exactly the same number.
std::string Text(Number number) {
    // One step of the fraction equals this many units of the tenth decimal place. The text is
    // exact only as long as FRACTION_RANGE divides 10,000,000,000 without a remainder.
    constexpr int64_t kUnitsPerStep = 10'000'000'000 / Number::FRACTION_RANGE;
    // The sign is written separately, because the whole part of -0.5 is 0 and would lose it.
    // Widening before the negation keeps the lowest 32-bit value from overflowing.
    const int64_t size = number.raw < 0 ? -int64_t{number.raw} : number.raw;
    std::string text = Format("{0}{1}.{2:D10}", number.raw < 0 ? "-" : "", size / Number::FRACTION_RANGE,
                              size % Number::FRACTION_RANGE * kUnitsPerStep);
    // The point stops the trimming, so zeros of the whole part survive: "20.0000000000" becomes
    // "20." and then "20", while "2.5000000000" becomes "2.5".
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text;
}
std::string Text(const Vector3& v) {
    return Format("({0},{1},{2})", Text(v.x), Text(v.y), Text(v.z));
}
std::string Text(int32_t number) {
    return std::to_string(number);
}
std::string Text(bool value) {
    return value ? "True" : "False";
}

// Joins values with slashes from left to right, so Items(2, true) gives "2/True". The Text()
// overloads for int32_t and bool must stay above this template, which wouldn't find later ones.
template <class First, class... T>
std::string Items(const First& first, const T&... others) {
    std::string text = Text(first);
    ((text += '/', text += Text(others)), ...);
    return text;
}

template <class T>
void Add(pugi::xml_node parent, const char* name, const T& value) {
    parent.append_child(name).text().set(Text(value).c_str());
}

// The first item tells the kind of curve, 1 for a parabola and 2 for a circle, and so what the
// others mean. A curve must hold one of the two, as circle() is used without a check.
std::string CurveText(const ShootSolution::Curve& curve) {
    if (const auto* c = curve.para()) {
        return Items(1, c->fTime, c->fX_a, c->fX_b, c->fX_c, c->fY_a, c->fY_b, c->fY_c, c->fZ_a, c->fZ_b, c->fZ_c);
    }
    const auto* c = curve.circle();
    return Items(2, c->startPos, c->center, c->radius, c->Vec, c->fTime, c->dir, c->isVecReduce, c->isCircleIn,
                 c->isInCircle);
}

// The element's name comes from the solution's own m_bSuccess, not from the list that holds it.
// The curves stay in the order of the flight.
void AddSolution(pugi::xml_node root, const ShootSolution& s) {
    pugi::xml_node node = root.append_child(s.m_bSuccess ? "success" : "fail");
    pugi::xml_node init = node.append_child("init");
    Add(init, "position", s.m_vInitPos);
    Add(init, "Vec", s.m_vInitVel);
    Add(init, "H0", s.m_H0);
    // These twelve values have no names in the file, so a reader can tell them apart only by their
    // position.
    const std::string settings =
        Items(s.m_bCleanShot, s.m_BounceIn, s.m_Forward, s.m_addMiddleState, s.m_refuceFixed, s.m_addUpForce,
              s.m_vertiCount, s.m_horiCount, s.m_FBxzFixed, s.m_Ccount, s.m_cOnVecFixed, s.m_fMaxHeight);
    init.append_child("Para").text().set(settings.c_str());
    Add(node, "time", s.m_fTime);
    // The file holds the enum's number, so renumbering the enum would change the meaning of files
    // already written.
    Add(node, "type", static_cast<int32_t>(s.m_type));
    for (const auto& curve : s.m_ShootCurveList) node.append_child("curve").text().set(CurveText(curve).c_str());
    pugi::xml_node fin = node.append_child("fin");
    Add(fin, "position", s.m_vFinPos);
    Add(fin, "velocity", s.m_vFinVel);
    Add(fin, "outVecFixed", s.m_outVecFixed);
}

void AddRange(pugi::xml_node parent, const char* name, Number min, Number max) {
    pugi::xml_node range = parent.append_child(name);
    Add(range, "min", min);
    Add(range, "max", max);
}

std::string Written(const pugi::xml_document& document) {
    std::ostringstream text;
    document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
    return text.str();
}

}  // namespace

std::string SectorText(const SectorFlights& flights) {
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("root");
    // Successes come before fails, each in list order. Two empty lists give just an empty root.
    for (const auto* list : {&flights.success, &flights.fail}) {
        for (const ShootSolution& solution : *list) AddSolution(root, solution);
    }
    return Written(document);
}

std::string FlightSetText() {
    constexpr Number kHighest = Number::FromInt(20);
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("root");
    AddRange(root, "cleanRate", Number::Parts(0, 200), Number::Parts(0, 850));
    pugi::xml_node distances = root.append_child("distance_range");
    for (const Number distance : FlightSet::DISTANCES) Add(distances, "distance", distance);
    pugi::xml_node angles = root.append_child("angle_range");
    for (const Number angle : FlightSet::ANGLES) Add(angles, "angle", angle);

    // Neighbouring ranges share their limit, so there is no gap between them: low ends at 3.3 m,
    // where middle starts, and middle ends at 3.5 m.
    pugi::xml_node heights = root.append_child("reBoundH");
    AddRange(heights, "high", FlightSet::HIGH, kHighest);
    AddRange(heights, "middle", FlightSet::MIDDLE, FlightSet::HIGH);
    AddRange(heights, "low", Number::zero, FlightSet::MIDDLE);

    // Shares of high, middle and low rebounds. The farther the shot, the more rebounds are high. The share of
    // middle ones must not exceed that of high ones, because the engine would then make some middle rebounds low.
    pugi::xml_node rates = root.append_child("reboundHRate");
    // A rate doesn't name its band. Its position does, with the nearest band first.
    for (int32_t band = 0; band < FlightSet::BANDS; ++band) {
        const Number high = Number::Parts(0, 300 + 40 * band);
        const Number middle = Number::Parts(0, 300);
        pugi::xml_node rate = rates.append_child("rate");
        Add(rate, "high", high);
        Add(rate, "middle", middle);
        // Taking the rest makes the three shares add up to exactly one, whatever the rounding of
        // the others. Band 0 gets 0.3, 0.3 and about 0.4, and band 5 gets 0.5, 0.3 and about 0.2.
        Add(rate, "low", Number::one - high - middle);
    }
    return Written(document);
}

}  // namespace hc
