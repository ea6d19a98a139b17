// Checks the roles and the computer players: everything that their rows name must exist, and their attributes must be
// usable.
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/TalentConfig.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

namespace {

using Row = SourceTable::Row;

// The highest attribute value with which the match can calculate, because rates are 32-bit numbers with 20 fractional
// bits.
constexpr uint32_t kMaxAttribute = 2047;

// Gives a cell the type that the ids have in the parsed tables, so that callers can look it up
// there or compare it with a range.
uint32_t Number(const Row& row, std::string_view column) {
    return ParseOr<uint32_t>(row.Cell(column));
}

// Works in two passes: it first collects the pairs from the row, then goes through the attributes
// that AttrNameConfig names and judges their values. The second pass is needed to notice
// attributes that the row leaves out.
void CheckAttributes(Content& content, const Row& row) {
    std::map<uint32_t, uint32_t> values;
    for (const std::string_view piece : Split(row.Cell("attrs"), '&')) {
        std::string_view id, value;
        // Both halves must be numbers. Since other pieces are skipped below, the conversions that
        // fill the map always succeed. A needed attribute with a mistyped value gets two reports:
        // one for the piece and one because it is missing.
        const bool isPair =
            SplitPair(piece, ':', id, value) && ParseNumber<uint32_t>(id) && ParseNumber<uint32_t>(value);
        if (!isPair) {
            content.report.Add(row.At("attrs"), "\"{0}\" isn't an attribute with its value, such as 1:300.", piece);
            continue;
        }
        // If an id occurs twice, the last value counts: "1:300&1:0" leaves 0 for attribute 1.
        values[ParseOr<uint32_t>(id)] = ParseOr<uint32_t>(value);
    }
    for (const AttrNameData& attribute : Content::Table<AttrNameConfig>().AttrNameDatas) {
        const auto at = values.find(attribute.id);
        // The limit itself is allowed: 2047 passes and 2048 is reported.
        if (at != values.end() && at->second > kMaxAttribute) {
            content.report.Add(row.At("attrs"), "{0} is {1}, but must not be more than {2}.", attribute.name,
                               at->second, kMaxAttribute);
        }
        // Attributes of these two types must be in the row with a value above 0, so "1:0" is
        // treated like a missing entry. The other types may be absent.
        const bool isNeeded = attribute.type == AttributeType::HEDGING || attribute.type == AttributeType::BASIC;
        if (isNeeded && (at == values.end() || at->second == 0)) {
            content.report.Add(row.At("attrs"), "The attribute {0} ({1}) is missing.", attribute.id, attribute.name);
        }
    }
}

// The id of a skill with which a player recovers sooner when a crossover beats him. It works only if the player has
// learnt it, and not if a table gives it to him.
constexpr uint32_t kQuickFeet = 3209;

// Checks a list of skills with their levels, such as "7210:1&7230:1".
void CheckSkillList(Content& content, const Row& row, const char* column) {
    // A player without skills in this column is allowed.
    if (row.Cell(column).empty()) return;
    for (const std::string_view piece : Split(row.Cell(column), '&')) {
        // Takes the part before the colon, so "7210:1" gives 7210. Without a colon, find() returns
        // npos and substr() takes the whole piece, so a plain id works too. The level plays no
        // part in this check.
        const auto id = ParseOr<uint32_t>(piece.substr(0, piece.find(':')));
        if (!Content::Table<SkillConfig>().skills.Contains(id)) {
            content.report.Add(row.At(column), "There is no skill \"{0}\".", piece);
        }
        if (id == kQuickFeet) {
            content.report.Add(row.At(column), "Skill {0} has no effect here: a player must learn it.", id);
        }
    }
}

void CheckMessages(Content& content, const Row& row) {
    constexpr const char* kColumn = "match_msg_id";
    // Messages are optional, so an empty cell ends the check before Split().
    if (row.Cell(kColumn).empty()) return;
    for (const std::string_view id : Split(row.Cell(kColumn), '&')) {
        if (!content.Source("MatchMsg").Find("ID", id)) {
            content.report.Add(row.At(kColumn), "MatchMsg has no message \"{0}\".", id);
        }
    }
}

// Takes the id already parsed, because both callers read it from their own row's column "shape",
// one for roles and one for computer players.
void CheckShape(Content& content, const Row& row, uint32_t shapeId) {
    const RoleShape* shape = Content::Table<RoleShapeConfig>().configs.Find(shapeId);
    if (!shape) content.report.Add(row.At("shape"), "RoleShape has no shape {0}.", shapeId);
}

void CheckRoleRows(Content& content) {
    const SourceTable& roles = content.Source("RoleBase");
    if (!roles.Find("ID", "1002")) {
        content.report.Add(roles.WholeFile(), "Role 1002 is missing. The game shows it in place of unknown roles.");
    }
    for (const Row& row : roles.rows()) {
        const uint32_t id = Number(row, "ID");
        // These limits and the one in CheckComputerPlayers() keep the ids of the two tables apart:
        // roles end at 9999 and computer players start at 10001. That matters because game modes
        // name opponents from either table by the id alone.
        if (id == 0 || id > 9999) content.report.Add(row.At("ID"), "A role's ID must be from 1 to 9999.");
        const uint32_t position = Number(row, "position");
        if (position < 1 || position > 5) {
            content.report.Add(row.At("position"),
                               "The position must be 1 (power forward), 2 (small forward), 3 (center), 4 (point guard) "
                               "or 5 (shooting guard).");
        }
        const uint32_t body = Number(row, "somatotype");
        if (body != 1 && body != 2) {
            content.report.Add(row.At("somatotype"), "The body type must be 1 or 2, since others have no clips.");
        }
        const uint32_t talent = Number(row, "special_attr");
        // 0 stands for no talent, so it isn't looked up.
        if (talent != 0 && !Content::Table<TalentConfig>().TalentItems.Contains(talent)) {
            content.report.Add(row.At("special_attr"), "There is no talent {0}.", talent);
        }
        CheckShape(content, row, Number(row, "shape"));
        CheckAttributes(content, row);
        for (const char* column : {"training_skill", "role_skill"}) CheckSkillList(content, row, column);
        CheckMessages(content, row);
    }
}

void CheckComputerPlayers(Content& content) {
    const SourceTable& roles = content.Source("RoleBase");
    for (const Row& row : content.Source("NPC").rows()) {
        if (Number(row, "NPC_ID") <= 10000) {
            content.report.Add(row.At("NPC_ID"), "A computer player's ID must be above 10000.");
        }
        // The column "shape" is used twice for a computer player. Here it must be the ID of a
        // role, and CheckShape() below looks up the same number as a shape in RoleShape. A value
        // that is in just one of these tables is reported for the other.
        if (!roles.Find("ID", row.Cell("shape"))) {
            content.report.Add(row.At("shape"), "There is no role {0}, whose appearance this player would have.",
                               row.Cell("shape"));
        }
        if (!Content::Table<AIConfig>().configs.Contains(Number(row, "AIID"))) {
            content.report.Add(row.At("AIID"), "The AI table has no profile {0}.", row.Cell("AIID"));
        }
        CheckShape(content, row, Number(row, "shape"));
        CheckAttributes(content, row);
        CheckSkillList(content, row, "skill");
    }
}

// Checks that the clothes of a shape fit its body, as the player's model does when it puts them on.
void CheckClothes(Content& content, const Row& row) {
    const RoleShape* shape = Content::Table<RoleShapeConfig>().configs.Find(Number(row, "role_shape_id"));
    // Without a parsed shape there are no clothes to compare. The same happens below with an
    // unknown body, which CheckNames() has reported before it calls this.
    if (!shape) return;
    const BodyInfo* body = Content::Table<BodyInfoListConfig>().configs.Find(shape->GetBodyPart(eBodyPartName::Body));
    for (const auto& [part, id] : shape->BodyData) {
        const FashionItem* item = Content::Table<FashionConfig>().configs.Find(id);
        // Skips what can't be judged or is right: the body itself, a part with id 0, an item that
        // Fashion lacks, an unknown body, and clothes that have a model for this body type. The
        // null tests must stay before the last condition, which follows both pointers.
        if (part == eBodyPartName::Body || id == 0 || !item || !body || item->fashion_matchs.Contains(body->type_id))
            continue;
        // The columns of RoleShape bear the names of the body parts, so the part's name also finds
        // the cell to report.
        content.report.Add(row.At(EnumText(part)),
                           "The clothing {0} has no model for the body type {1} in Fashion, so the player doesn't "
                           "wear it.",
                           id, body->type_id);
    }
}

void CheckNames(Content& content) {
    for (const Row& row : content.Source("AttrName").rows()) {
        // Only attributes of this type are tied to a skill parameter by their symbol, which must
        // therefore be the name of a value in SkillSpecParam. Symbols of other types aren't
        // restricted here.
        const bool addsToSkills = Number(row, "type") == static_cast<uint32_t>(AttributeType::SKILLSPECADD);
        if (addsToSkills && !EnumValue<SkillSpecParam>(row.Cell("symbol"))) {
            content.report.Add(row.At("symbol"), "No skill has a special parameter \"{0}\".", row.Cell("symbol"));
        }
    }
    for (const Row& row : content.Source("RoleShape").rows()) {
        if (!Content::Table<BodyInfoListConfig>().configs.Contains(Number(row, "Body"))) {
            content.report.Add(row.At("Body"), "BodyInfoList has no body {0}.", row.Cell("Body"));
        }
        CheckClothes(content, row);
    }
}

}  // namespace

// No part uses the result of another, so a new check can go anywhere in this list.
void CheckRoles(Content& content) {
    CheckNames(content);
    CheckRoleRows(content);
    CheckComputerPlayers(content);
}

}  // namespace hc::datacheck
