/*
 * Loads the placement points of the match from small XML files, each registered with its own
 * reader. A registered callback parses its file, wraps the root element in a PointsNode, and lets
 * that reader copy named points or lists into the matching member. The element names given here
 * must therefore agree with the files, since a missing one throws.
 */
#include "matchcore/config/MatchPointsConfig.h"

#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

// Reads an element of a points file. Throws if a part is missing.
struct PointsNode {
    // The text of the whole file, not of this element; LineOf() needs it to find the element's
    // line.
    std::string_view text;
    pugi::xml_node node;

    // Sets the cursor's row before the parsing, which can throw, so that the cursor already stands
    // at this element. The row is counted only after both parts were read.
    void Point(IM::Transform& point) const {
        TableCursor::SetRow(LineOf(text, node));
        point.position = IM::Vector3::Parse(RequireText(node, "Point"));
        point.rotation = IM::Quaternion::Parse(RequireText(node, "Rotation"));
        TableCursor::CountRow();
    }
    void Point(const char* name, IM::Transform& point) const {
        PointsNode{text, RequireChild(node, name)}.Point(point);
    }

    // Takes each child as a point, whatever its name, and keeps their order. The point is added
    // first and then filled in place, so a child that throws leaves its unfinished point at the
    // end of the list.
    void List(std::vector<IM::Transform>& points) const {
        for (const pugi::xml_node child : node.children()) PointsNode{text, child}.Point(points.emplace_back());
    }
    void List(const char* name, std::vector<IM::Transform>& points) const {
        PointsNode{text, RequireChild(node, name)}.List(points);
    }
};

}  // namespace

MatchPointsConfig::MatchPointsConfig() {
    // The callback keeps its own copy of `read`, because it runs after this constructor has
    // returned. The readers capture `this`, so the config must stay at its address as long as the
    // callbacks can run.
    const auto add = [this](const char* file, auto read) {
        RegisterFile(file, [read](std::string_view text) {
            // The document owns the nodes that PointsNode refers to, so it has to live until
            // `read` returns.
            const pugi::xml_document document = LoadXmlConfig(text);
            read(PointsNode{text, document.last_child()});
        });
    };
    // Here the root element itself is the point, with Point and Rotation directly below it.
    add("ThreePTCenter", [this](const PointsNode& root) { root.Point(ThreePTCenter.transform); });
    add("BeginPos", [this](const PointsNode& root) {
        root.List("DefenseNode", BeginPos.defenses_transform);
        root.List("OffenseNode", BeginPos.offenses_transform);
    });
    // The root's children are the points, without a named group between them.
    add("BlockStorm_Pos", [this](const PointsNode& root) { root.List(BlockStormPos.npc_transforms); });
    add("FreeThrowCenter", [this](const PointsNode& root) { root.Point(FreeThrowCenter.transform); });
    add("GrabPoint_Pos", [this](const PointsNode& root) {
        root.Point("NPC", GrabPointPos.npc_transform);
        root.Point("MainRole", GrabPointPos.mainRole_transform);
    });
    add("GrabZone_Pos", [this](const PointsNode& root) {
        root.List("BallNode", GrabZonePos.balls_transform);
        root.List("ZoneNode", GrabZonePos.zones_transform);
        root.Point("MainRole", GrabZonePos.mainRole_transform);
        root.Point("NPC", GrabZonePos.npc_transform);
    });
    add("MassBall_Pos", [this](const PointsNode& root) {
        root.Point("NPC", MassBallPos.npc_transform);
        root.Point("MainRole", MassBallPos.mainRole_transform);
    });
    add("PractiseMove_Pos", [this](const PointsNode& root) {
        root.Point("Ball", PractiseMovePos.ball_transform);
        root.Point("NPC1", PractiseMovePos.npc1_transform);
        root.Point("NPC2", PractiseMovePos.npc2_transform);
        root.Point("MainRole1", PractiseMovePos.mainRole1_transform);
        root.Point("MainRole2", PractiseMovePos.mainRole2_transform);
        root.Point("move1", PractiseMovePos.move1_transform);
        root.Point("move2", PractiseMovePos.move2_transform);
    });
    add("ReboundStorm_Pos", [this](const PointsNode& root) {
        root.Point("NPC", ReboundStormPos.npc_transform);
        root.Point("MainRole", ReboundStormPos.mainRole_transform);
        root.List("ShootNode", ReboundStormPos.shoots_transform);
    });
    add("TipOffPos", [this](const PointsNode& root) {
        root.List("DefenseNode", TipOffPos.defenses_transform);
        root.List("OffenseNode", TipOffPos.offenses_transform);
    });
    add("TwoDefender_Pos", [this](const PointsNode& root) {
        root.Point("Attacker", TwoDefenderPos.attacker_transform);
        root.Point("Defender0", TwoDefenderPos.defense0_transform);
        root.Point("Defender1", TwoDefenderPos.defense1_transform);
    });
}

}  // namespace hc
