/*
 * Reads the XML files that describe a match: the measures of the court, two sets of player speeds
 * and clips, and the match setups. The constructor ties each file name to a reader. The readers
 * work alike: LoadOrLog parses the text, ForEachRow visits the elements below the first node, and
 * name comparisons pick what to set, passing over unknown names. match_common fills gameMatchData
 * and two global outline values, while data from the other match files is stored under its match
 * type.
 */
#include "matchcore/config/GameMatchConfig.h"

#include <optional>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/GameMatchData.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

// Returns nullopt, and logs an error, if the text isn't valid XML.
std::optional<pugi::xml_document> LoadOrLog(std::string_view text, std::string_view complaint) {
    // Only FormatError becomes nullopt, on which the readers return early; other exceptions pass
    // through. The complaint is a format string whose {0} takes the error text.
    try {
        return LoadXmlConfig(text);
    } catch (const FormatError& error) {
        Debug::LogErrorFormat(complaint, error.what());
        return std::nullopt;
    }
}

IM::Number ReadNumber(pugi::xml_node element) {
    return IM::Number::Parse(element.text().get());
}

// Both references have the same type, so their order matters: the speed without the ball comes
// first. A missing child leaves its speed unchanged, and of several with the same name the last
// one counts.
void ReadSpeeds(pugi::xml_node element, IM::Number& withoutBall, IM::Number& withBall) {
    for (const pugi::xml_node child : element.children()) {
        const std::string_view name = child.name();
        if (name == "WithoutBall") withoutBall = ReadNumber(child);
        if (name == "WithBall") withBall = ReadNumber(child);
    }
}

// The exception is thrown outside the try block of LoadOrLog, so it isn't logged and swallowed
// there.
void RequireElement(pugi::xml_node node) {
    if (node.type() != pugi::node_element) throw FormatError("Only elements are allowed here.");
}

// Reads the clips of one action family.
AnimFamily ReadFamily(std::string_view text, pugi::xml_node element) {
    AnimFamily clips;
    for (const pugi::xml_node clip : element.children()) {
        TableCursor::SetRow(LineOf(text, clip));
        RequireElement(clip);
        std::unique_ptr<AnimAttr> attr = ReadAnimAttr(clip);
        // Copied before attr is moved. The order in which arguments are evaluated isn't fixed, so
        // reading attr->strAnim inside the call of InsertUnique could go through a pointer that is
        // already empty.
        const Name name = attr->strAnim;
        if (clips.Contains(name)) Debug::LogErrorFormat("AnimInfo same key: {0}", name);
        clips.InsertUnique(name, std::move(attr));
        TableCursor::CountRow();
    }
    return clips;
}

// Reads the members of one side, up to the first of an unknown kind.
void ReadMembers(pugi::xml_node side, TeamSide team, GameMatchData& data) {
    for (const pugi::xml_node node : side.children()) {
        RequireElement(node);
        TeamMember member;
        member.id = XmlGetAttr_String(node, "id");
        member.team = team;
        const std::string_view kind = node.name();
        if (kind == "NPC") {
            data.npcList.push_back(std::move(member));
        } else if (kind == "MainRole") {
            // Both sides share one main role, so the last MainRole read replaces an earlier one,
            // even one of the other team. NPCs and remote players pile up in their lists, where
            // only member.team tells home from away.
            data.mainRole = std::move(member);
        } else if (kind == "RemotePlayer") {
            data.remoteList.push_back(std::move(member));
        } else {
            Debug::LogFormat("{0}: Invalid config.", "GameMatchConfig");
            return;
        }
    }
}

}  // namespace

GameMatchConfig::GameMatchConfig() {
    RegisterFile("playground", [this](std::string_view text) { ReadPlayGround(text); });
    RegisterFile("AnimInfo1", [this](std::string_view text) { ReadPlayerAttributes(text, playerAttributes[0]); });
    RegisterFile("AnimInfo2", [this](std::string_view text) { ReadPlayerAttributes(text, playerAttributes[1]); });
    RegisterFile("match_common", [this](std::string_view text) { ReadMatch(text, true); });
    for (const char* name : {"match_single", "match_ready", "match_freePractice", "match_multiply"}) {
        RegisterFile(name, [this](std::string_view text) { ReadMatch(text, false); });
    }
}

GameMatchConfig::~GameMatchConfig() = default;

void GameMatchConfig::ReadPlayGround(std::string_view text) {
    const auto document = LoadOrLog(text, "load camera config failed: {0}");
    if (!document) return;
    ForEachRow(text, document->first_child(), [this](pugi::xml_node element) {
        const std::string_view name = element.name();
        // A lambda, so that the attribute is read only for the elements that use it as a single
        // number.
        const auto x = [element] { return XmlGetAttr_Number(element, "x"); };
        if (name == "HalfSize") groundData.mHalfSize = XmlGetAttr_Vec2(element);
        if (name == "Pt3Radius") groundData.m3PointRadius = x();
        if (name == "Pt3BaseLine") groundData.m3PointBaseLine = x();
        if (name == "SpecialArea") groundData.mSpecialAreaHalfSize = XmlGetAttr_Vec3(element);
        if (name == "Pt2PointRadius") groundData.m2PointRadius = x();
        if (name == "FreeThrowLane") groundData.mFreeThrowLane = x();
        if (name == "Center") groundData.mCenter = XmlGetAttr_Vec3(element);
        if (name == "Basket") groundData.mBasketPos = XmlGetAttr_Vec3(element);
        if (name == "Board") groundData.mBoardSize = XmlGetAttr_Vec3(element);
    });
}

void GameMatchConfig::ReadPlayerAttributes(std::string_view text, PlayerAttributes& attributes) {
    const auto document = LoadOrLog(text, "load player config failed: {0}");
    if (!document) return;
    ForEachRow(text, document->first_child(), [&](pugi::xml_node element) {
        const std::string_view name = element.name();
        // Speeds come in three forms: as the children WithoutBall and WithBall, as the element's
        // text, or as its attribute "x".
        if (name == "RunSpeed") ReadSpeeds(element, attributes.initWithOutRunSpeed, attributes.initWithRunSpeed);
        if (name == "RushSpeed") ReadSpeeds(element, attributes.initWithOutRushSpeed, attributes.initWithRushSpeed);
        if (name == "DefenseSpeed") attributes.initDefenseSpeed = ReadNumber(element);
        if (name == "BackToBackRunSpeed") attributes.initBackToBackSpeed = ReadNumber(element);
        if (name == "TurningSpeed") attributes.turningSpeed = XmlGetAttr_Number(element, "x");
        if (name == "PassBallSpeed") attributes.speedPassBall = XmlGetAttr_Number(element, "x");
        if (name != "AnimAttribute") return;
        for (const pugi::xml_node family : element.children()) {
            // Nodes that aren't elements are skipped between families, whereas ReadFamily rejects
            // them between clips.
            if (family.type() != pugi::node_element) continue;
            attributes.animItemAttrs.InsertUnique(Name(family.name()), ReadFamily(text, family));
        }
    });
}

void GameMatchConfig::ReadMatch(std::string_view text, bool isCommon) {
    gameMatchDatas.Clear();
    const auto document = LoadOrLog(text, "load match config failed: {0}");
    if (!document) return;
    const pugi::xml_node root = document->first_child();
    const auto data = std::make_shared<GameMatchData>();
    // The type is the key under which the data is stored at the end. The common data is stored
    // without a key, so no type is read for it.
    if (!isCommon) data->type = static_cast<core::MatchType>(XmlGetAttr_Int(root, "type", 1));
    ForEachRow(text, root, [&](pugi::xml_node element) {
        const std::string_view name = element.name();
        if (name == "Scene") data->sceneId = ReadStrict<uint32_t>(element.text().get());
        if (name == "Time") data->matchTime = XmlGetAttr_Number(element, "x");
        // The element must have exactly this spelling in the file to be found. The outline values
        // are global, so the files for single match types are kept from changing them.
        if (name == "OutlineWitdh" && isCommon) CoreConst::OUTLINE_WIDTH = XmlGetAttr_Float(element, "x");
        if (name == "OutlineThreshold" && isCommon) CoreConst::OUTLINE_THRESHOLD = XmlGetAttr_Float(element, "x");
        if (name != "Team") return;
        for (const pugi::xml_node side : element.children()) {
            const std::string_view sideName = side.name();
            if (sideName == "Home") ReadMembers(side, TeamSide::eHome, *data);
            if (sideName == "Away") ReadMembers(side, TeamSide::eAway, *data);
        }
    });
    // The data is stored only after the last element, so an exception on the way leaves no
    // half-filled match in either member.
    if (isCommon) {
        gameMatchData = data;
    } else {
        gameMatchDatas.InsertOrAssign(data->type, data);
    }
}

}  // namespace hc
