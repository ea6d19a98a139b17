/*
 * Copies debug settings from an XML file into the shared Debugger. The constructor registers Read
 * for the file "Debug"; Read parses the text, walks the elements one by one and hands each to
 * Apply, which picks the member to set by the element's name. Nothing is stored here: the settings
 * live in Debugger::Instance().
 */
#include "matchcore/config/DebugConfig.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"
#include "matchcore/terms/Debugger.h"

namespace hc {

namespace {

// IsEnabled, ReadScore and ReadRate return false or 0 for an attribute that can't be read.
bool IsEnabled(pugi::xml_node element) {
    return ParseBool(element.attribute("enabled").value()).value_or(false);
}
int32_t ReadScore(pugi::xml_node element, const char* name) {
    return ParseOr<int32_t>(element.attribute(name).value());
}
IM::Number ReadRate(pugi::xml_node element, const char* name) {
    IM::Number rate;
    if (const auto attribute = element.attribute(name)) ReadLenient(attribute.value(), rate);
    return rate;
}

// Unknown element names are ignored. Score and ShootRate set all three of their members together,
// so an attribute that is left out resets its member: Score with home="10" and no away gives
// HomeScore 10 and AwayScore 0.
void Apply(pugi::xml_node setting, Debugger& debugger) {
    const std::string_view name = setting.name();
    if (name == "EnableAI") {
        debugger.EnableAI = ReadBool(setting);
    } else if (name == "EnableDebugMsg") {
        debugger.EnableDebugMsg = ReadBool(setting);
    } else if (name == "EnableDefenders") {
        debugger.SetEnableDefenderAction(ReadBool(setting));
    } else if (name == "EnableTiming") {
        debugger.EnableTimming = ReadBool(setting);
    } else if (name == "MatchTime") {
        debugger.MatchTime = IM::Number::Parse(setting.text().get());
    } else if (name == "Score") {
        debugger.EnableScore = IsEnabled(setting);
        debugger.HomeScore = ReadScore(setting, "home");
        debugger.AwayScore = ReadScore(setting, "away");
    } else if (name == "ShootRate") {
        debugger.EnableShootRate = IsEnabled(setting);
        debugger.HomeRate = ReadRate(setting, "home");
        debugger.AwayRate = ReadRate(setting, "away");
    }
}

}  // namespace

DebugConfig::DebugConfig() {
    RegisterFile("Debug", Read);
}

void DebugConfig::Read(std::string_view text) {
    pugi::xml_document document;
    try {
        document = LoadXmlConfig(text);
    } catch (const FormatError& error) {
        // Nothing has been applied at this point, so a malformed file leaves the Debugger as it
        // was. The try block covers only the parsing, not what Apply may throw.
        Debug::LogFormat("load debug config failed: {0}", error.what());
        return;
    }
    // Reads the children of the document's first node. A comment or a declaration before the root element has no
    // children, so the file then has no effect.
    for (const pugi::xml_node setting : document.first_child().children()) {
        if (setting.type() != pugi::node_element) continue;
        // The cursor is set before Apply so that it already names this element while its value is
        // read.
        TableCursor::SetRow(LineOf(text, setting));
        TableCursor::SetColumn(setting.name());
        Apply(setting, Debugger::Instance());
        TableCursor::CountRow();
    }
}

}  // namespace hc
