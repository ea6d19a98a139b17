/*
 * Checks the names by which the parts of a data package refer to each other, and adds what is
 * missing to the caller's report. A table of columns says where names stand and what each must
 * lead to; CheckColumn reads the cells, CheckCell cuts the names out of them, and CheckName looks
 * them up. Further passes cover text keys, loading screens, templates, art and the syntax of
 * scripts, followed by the lessons and translations. They all share one Package, which carries the
 * report, and repeated problems are removed at the very end.
 */
#include "tools/datacheck/package/CheckPackage.h"

#include <algorithm>
#include <optional>
#include <pugixml.hpp>
#include <regex>
#include <set>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/common/GlobalConst.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/ui/ScreenParts.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Sprite.h"
#include "tools/datacheck/checks/SourceTable.h"
#include "tools/datacheck/package/CheckLessons.h"
#include "tools/datacheck/package/CheckTranslations.h"
#include "tools/datacheck/package/Package.h"

namespace hc::datacheck {

namespace {

// ---- tables

enum class Target { Template, Sound, Picture, Sprite, Clip, Bone, Words };

// Describes one column whose cells name things in the package. A name travels from the cell
// through the expression in `names` into the pattern in `path`, and `target` decides how the
// result is looked up.
struct ReferenceColumn {
    const char* table;
    // For other tables, the name of the column in the heading.
    const char* column;  // for an XML table: an XPath to elements
    Target target;
    const char* path;            // what the game looks for, with {0} for the name; for a sprite: atlas/name
    // The first group must capture the name, as CheckCell reads only that one. The default takes
    // the whole cell as a single name, and finds none in an empty cell.
    const char* names = "(.+)";  // regular expression that finds the names in a cell
};

// Takes each piece between the marks & and :, so "a&b:c" gives a, b and c.
constexpr const char* kEach = "([^&:]+)";
// Gives Fall_01 and Land_01 for this cell. The part after the group consumes the number, which
// would otherwise be open to the next match.
constexpr const char* kBeforeNumber = "([^&:]+):[^&]*";  // "Fall_01:0&Land_01:0.1"
// Gives hallFist and hallToss for this cell. A name counts only directly after &, so the folder
// before it is skipped.
constexpr const char* kAfterFolder = "&([^&:]+)";        // "animation&hallFist:animation&hallToss"

// For sprites, CheckName cuts the finished path at its last / or @. What stands before is the
// atlas, here "Atlas/icon/iconGoods".
constexpr const char* kGoodsIcon = "Atlas/icon/iconGoods/{0}";
constexpr const char* kGradeIcon = "Atlas/icon/iconGrade/{0}";
constexpr const char* kClothes = "Object/Fashion/{0}";
constexpr const char* kPortrait = "Atlas/icon/{0}";
constexpr const char* kMatchSound = "Audio/Misc/{0}";
constexpr const char* kClip = "animation/{0}";
constexpr const char* kSpecialClip = "SpecialAction/{0}";
constexpr const char* kShotTiming = "SHOT_TIMING_{0}";
// RequireBone uses this pattern, too, to find the body whose bones it searches.
constexpr const char* kBody = "Object/Player/body/{0}";

// All columns that name something in the package. A new one needs a line here.
constexpr ReferenceColumn kReferenceColumns[] = {
    {"Activity", "icon", Target::Sprite, kGoodsIcon},
    {"ArticleStrength", "tipsIcon1", Target::Words, kShotTiming},
    {"ArticleStrength", "tipsIcon2", Target::Words, kShotTiming},
    {"ArticleStrength", "tipsIcon3", Target::Words, kShotTiming},
    {"ArticleStrength", "tipsIcon4", Target::Words, kShotTiming},
    {"ArticleStrength", "tipsIcon5", Target::Words, kShotTiming},
    {"BadgeAttr", "icon", Target::Sprite, kGoodsIcon},
    {"BodyInfoList", "head_id", Target::Template, "Object/Player/head/{0}/{0}"},
    {"BodyInfoList", "type_id", Target::Template, kBody},
    {"CorpsIcon", "icon", Target::Sprite, kGoodsIcon},
    {"Fashion", "bind_point", Target::Bone, "{0}"},
    {"Fashion", "body_type1", Target::Template, kBody},
    {"Fashion", "body_type2", Target::Template, kBody},
    {"Fashion", "body_type3", Target::Template, kBody},
    {"Fashion", "body_type4", Target::Template, kBody},
    {"Fashion", "body_type5", Target::Template, kBody},
    {"Fashion", "shape_id1", Target::Template, kClothes},
    {"Fashion", "shape_id2", Target::Template, kClothes},
    {"Fashion", "shape_id3", Target::Template, kClothes},
    {"Fashion", "shape_id4", Target::Template, kClothes},
    {"Fashion", "shape_id5", Target::Template, kClothes},
    {"GoalShowAnim", "Anim", Target::Clip, kClip, kEach},
    {"Goods", "icon", Target::Sprite, kGoodsIcon},
    {"LadderLevel", "icon", Target::Sprite, kGradeIcon},
    {"LadderLevel", "icon_small", Target::Sprite, kGradeIcon},
    {"MatchMsg", "AudioSrc", Target::Sound, "Audio/MatchMsg/{0}"},
    {"MatchSound", "narrator_sounds", Target::Sound, kMatchSound, kBeforeNumber},
    {"MatchSound", "sounds", Target::Sound, kMatchSound, kBeforeNumber},
    {"NPC", "icon", Target::Sprite, kPortrait},
    {"PlayerIcon", "icon", Target::Sprite, kPortrait},
    {"Plot", "icon", Target::Sprite, kPortrait},
    {"PositionAction", "original_action", Target::Clip, kClip},
    {"PositionAction", "special_action", Target::Clip, kSpecialClip},
    {"Practice", "achieved_mic", Target::Sound, "Audio/{0}"},
    {"Practice", "fail_mic", Target::Sound, "Audio/{0}"},
    {"QualifyingNewer", "icon_small", Target::Sprite, kGradeIcon},
    {"QualifyingNewer", "subsection_name", Target::Sprite, kGradeIcon},
    {"Recharge", "icon", Target::Sprite, kGoodsIcon},
    {"RoleAction", "original_action", Target::Clip, kClip},
    {"RoleAction", "special_action", Target::Clip, kSpecialClip},
    {"RoleBase", "display_action", Target::Clip, kClip, kAfterFolder},
    {"RoleBase", "downStageAni", Target::Clip, kClip, kAfterFolder},
    {"RoleBase", "goal_pose", Target::Clip, kClip, kEach},
    {"RoleBase", "icon", Target::Sprite, kPortrait},
    {"RoleBase", "icon_bust", Target::Sprite, kPortrait},
    {"RoleBase", "mvp_action", Target::Clip, kClip, kAfterFolder},
    {"RoleBase", "onStageAni", Target::Clip, kClip, kAfterFolder},
    {"RoleBase", "paint", Target::Picture, "Atlas/release_icon/{0}"},
    {"RoleGrade", "icon", Target::Sprite, kGradeIcon},
    {"RoleTask", "icon", Target::Sprite, kGoodsIcon},
    {"Scene", "//BgSound/Track[contains(., 'Bg')]", Target::Sound, "Audio/{0}"},
    {"Scene", "//BgSound/Track[not(contains(., 'Bg'))]", Target::Sound, "Audio/Bg/{0}"},
    {"Scene", "//OpeningShow/Anim", Target::Clip, kClip, kEach},
    {"Scene", "//Scene/ResId", Target::Template, "{0}"},
    {"SceneDynamicAD", "adInfos", Target::Picture, "ad/{0}", ":([^:|]+):"},  // "Left:ferry:1|Right:chowder:1"
    {"SceneDynamicAD", "sceneName", Target::Template, "{0}"},
    {"Section", "icon", Target::Sprite, kPortrait},
    {"ShareActivity", "content_icon", Target::Sprite, "{0}"},
    {"ShareActivity", "enterbtn_icon", Target::Sprite, "{0}"},
    {"Shareres", "fontPic", Target::Sprite, "{0}"},
    {"Shareres", "pic", Target::Sprite, "{0}"},
    {"SkillAction", "camera_animation", Target::Template, "Prefab/Camera/{0}"},
    {"SkillEffects", "Effects_Skeleton", Target::Bone, "{0}", "(?:^1:|&)([^&]+)"},  // 1: bones, 2: basket, 3: ball
    {"SkillEffects", "Effects_name", Target::Template, "Prefab/Effect/{0}"},
    {"TaskDaily", "icon", Target::Sprite, kGoodsIcon},
    {"TaskLink", "UIName", Target::Template, "Prefab/GUI/{0}"},
    {"TaskMain", "icon", Target::Sprite, kGoodsIcon},
    {"TaskSeason", "icon", Target::Sprite, kGoodsIcon},
    {"TourNew", "award_icon", Target::Sprite, kGoodsIcon},
    {"TourNew", "icon", Target::Sprite, kGradeIcon},
    {"TourNew", "icon_small", Target::Sprite, kGradeIcon},
    {"Trial", "icon", Target::Sprite, kGoodsIcon},
    {"UIBgm", "path", Target::Sound, "Audio/{0}"},
    {"VipExclusive", "icon", Target::Sprite, kGoodsIcon},
};

// Sets of files that the game doesn't need. But if the package has one file of a set, it must have all others, too.
constexpr std::string_view kOptionalSets[] = {"Audio/Bg/", "Audio/MatchMsg/"};

// Returns whether a path lies in an optional set of which the package has no file at all. As soon
// as one file below "Audio/Bg/" exists, this is false for all paths there, and a missing one is
// reported. Paths outside the sets give false as well.
bool IsInOmittedSet(const Package& package, std::string_view path) {
    return std::ranges::any_of(kOptionalSets, [&](std::string_view set) {
        const auto isInside = [&](const PackagedFile& file) { return file.path.starts_with(set); };
        return path.starts_with(set) && std::ranges::none_of(package.files(), isInside);
    });
}

// Reports a bone that players don't have. Looks at one body only, since all have the same bones.
void RequireBone(Package& package, const SourceLocation& place, std::string_view name) {
    // Without this body there is nothing to compare with, so the bone is then passed over in
    // silence.
    const PackagedFile* const file = package.Find(Format(kBody, "body_slim"), AssetKind::Template);
    const SceneObject* const body = file ? package.Load(*file).As<SceneObject>() : nullptr;
    if (body && !body->FindDeep(name)) package.report.Add(place, "Players have no bone \"{0}\".", name);
}

// Looks up one name in the way that its target needs. The path is built first, because the
// optional sets are recognized by the beginning of the full path and not by the name in the cell.
void CheckName(Package& package, const ReferenceColumn& column, const SourceLocation& place, std::string_view name) {
    const std::string path = Format(column.path, name);
    if (IsInOmittedSet(package, path)) return;
    switch (column.target) {
        case Target::Template:
            return package.Require(place, AssetKind::Template, path);
        case Target::Sound:
            return package.Require(place, AssetKind::AudioClip, path);
        case Target::Picture:
            return package.Require(place, AssetKind::Texture, path);
        case Target::Sprite: {
            // Splits "Atlas/icon/iconGoods/gold" into the atlas "Atlas/icon/iconGoods" and the
            // sprite "gold". Columns with the bare pattern {0} supply the atlas in the cell
            // itself. Without a mark, `end` is npos and npos + 1 wraps to 0, so both parts are the
            // whole path.
            const size_t end = path.find_last_of("/@");
            return package.RequireSprite(place, path.substr(0, end), path.substr(end + 1));
        }
        case Target::Clip:
            // A clip must exist for both body types. "animation/hallFist" is looked up once below
            // the folder of each, and each lookup can report its own problem.
            for (const core::BodyType body : {core::BodyType::BT_NORMAL, core::BodyType::BT_FAT}) {
                const auto folder = GlobalConst::ANIMATION_BODY_TYPE[static_cast<size_t>(body)];
                package.Require(place, AssetKind::Clip, Format("{0}/{1}", folder, path));
            }
            return;
        case Target::Bone:
            return RequireBone(package, place, path);
        case Target::Words:
            return package.RequireText(place, path);
    }
}

// Checks every name that the column's expression finds in a cell. The expressions need at least
// one character for a name, so an empty cell passes.
void CheckCell(Package& package, const ReferenceColumn& column, const SourceLocation& place, std::string_view cell) {
    const std::regex names(column.names);
    // The iterators refer to `names` and to the characters of the cell, so both must outlive the
    // loop. The end is given by a pointer, as a string_view need not be terminated.
    for (std::cregex_iterator name(cell.data(), cell.data() + cell.size(), names), end; name != end; ++name) {
        CheckName(package, column, place, name->str(1));
    }
}

// Runs one line of kReferenceColumns over its table. The source's file name decides how it is
// read: .xml files through XPath, all others as tables with rows and columns.
void CheckColumn(Package& package, const ReferenceColumn& column) {
    // If the table is missing, another check has already reported that.
    const PackagedFile* const file = package.Find(Format("config/{0}", column.table), AssetKind::TextAsset);
    if (!file) return;
    const SourceFile source(*file);
    if (!source.name.ends_with(".xml")) {
        const SourceTable table(source.name, source.text);
        for (const auto& row : table.rows()) CheckCell(package, column, row.At(column.column), row.Cell(column.column));
        return;
    }
    pugi::xml_document document;
    document.load_string(source.text.c_str());
    // Here `column` holds an XPath expression and not a heading. It must select elements, since
    // the name is read from the text inside each.
    for (const pugi::xpath_node& found : document.select_nodes(column.column)) {
        const pugi::xml_node element = found.node();
        // The offset counts from the start of the parsed text. It leads to the right line only
        // because the document was loaded from the same source.text that AtOffset searches.
        CheckCell(package, column, source.AtOffset(static_cast<size_t>(element.offset_debug())), element.child_value());
    }
}

// Returns whether a cell has the form of a text key, such as "GOODS_NAME_7". Other cells contain numbers, names, or the
// text itself.
bool LooksLikeTextKey(std::string_view cell) {
    // The test for an underscore comes first and also rejects empty cells, on which front() would
    // be undefined. The last test rejects a leading digit: "GOODS_NAME_7" passes, but "100_200"
    // doesn't. "Fall_01" fails because of its small letters.
    return cell.find('_') != cell.npos &&
           cell.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_") == cell.npos && cell.front() >= 'A';
}

// Requires a text for each key in the text tables below config/. Unlike CheckColumn, this needs no
// list of columns, since it goes by the form of the cells.
void CheckTextKeys(Package& package, const PackagedFile& file) {
    if (!file.path.starts_with("config/") || !file.fileName.ends_with(".txt")) return;
    const SourceFile source(file);
    const SourceTable table(source.name, source.text);
    for (const auto& row : table.rows()) {
        // In these tables the column "name" holds the keys themselves, so it is checked whatever
        // its form, and the other columns are left alone.
        if (file.name().starts_with("conststring_")) {
            package.RequireText(row.At("name"), row.Cell("name"));
            continue;
        }
        for (const std::string_view column : table.columns()) {
            // The column "note" is exempt, even where a cell has the form of a key.
            if (column != "note" && LooksLikeTextKey(row.Cell(column)))
                package.RequireText(row.At(column), row.Cell(column));
        }
    }
}

// Checks the background images of loading screens. Settings whose names end in "LoadingBg" list the images with their
// weights: "court:3&harbour:2".
void CheckLoadingPictures(Package& package) {
    // As in CheckColumn, a missing table is not reported here.
    const PackagedFile* const file = package.Find("config/Common", AssetKind::TextAsset);
    if (!file) return;
    const SourceFile source(*file);
    const SourceTable settings(source.name, source.text);
    for (const auto& row : settings.rows()) {
        // The column "description" holds the name of the setting. An empty value names no
        // pictures, so it needs none.
        if (!row.Cell("description").ends_with("LoadingBg") || row.Cell("value").empty()) continue;
        for (const std::string_view entry : Split(row.Cell("value"), '&')) {
            // Cuts the entry at the first : or /, so "court:3" gives "court". Without either mark,
            // find_first_of returns npos and the whole entry is the name.
            const std::string_view picture = entry.substr(0, entry.find_first_of(":/"));
            package.Require(row.At("value"), AssetKind::Texture, Format("Texture/bg/{0}", picture));
        }
    }
}

// ---- templates

// Checks the names in a template that its components look up only when they need them: texts, scripts, sounds and
// sprites. Loading the template already reports missing pictures, materials and other templates.
class TemplateCheck {
public:
    // Reads the source of the template once, so that PlaceOf can search it for each name.
    TemplateCheck(Package& package, const PackagedFile& file) : m_package(package), m_source(file) {}

    // Visits an object and then its children, down to the leaves. Each name is checked only if
    // PlaceOf finds it in this template's own source, which also gives the place to report.
    void Walk(const SceneObject& object) {
        if (const auto* const text = object.GetComponent<TextKey>()) {
            if (const auto place = PlaceOf(text->key)) m_package.RequireText(*place, text->key);
        }
        if (const auto* const script = object.GetComponent<LuaComponent>()) {
            if (const auto place = PlaceOf(script->scriptFile)) CheckScript(*place, script->scriptFile);
        }
        if (const auto* const sound = object.GetComponent<ButtonSound>()) {
            if (const auto place = PlaceOf(sound->clip))
                m_package.Require(*place, AssetKind::AudioClip, "Audio/" + sound->clip);
        }
        // A sprite's name means something only within its atlas, so objects without an atlas are
        // skipped.
        if (const auto* const sprite = object.GetComponent<Sprite>(); sprite && sprite->atlas()) {
            CheckSprite(*sprite->atlas(), sprite->spriteName());
            // The sprites for a button's states are looked up in the atlas of the Sprite on the
            // same object. States without a sprite have an empty name, for which PlaceOf returns
            // nullopt.
            if (const auto* const button = object.GetComponent<Button>()) {
                CheckSprite(*sprite->atlas(), button->pressedSprite);
                CheckSprite(*sprite->atlas(), button->disabledSprite);
            }
        }
        for (const SceneObject* const child : object.children()) Walk(*child);
    }

private:
    // Returns the position of a name in the template's file. Returns nullopt if the name comes from another template,
    // which is checked by itself.
    std::optional<SourceLocation> PlaceOf(std::string_view name) const {
        // Searches for the name as a complete attribute value, such as ="GOODS_NAME_7", so a
        // longer name that contains it doesn't match. If several objects share a name, all get the
        // place of the first. Their problems are then identical, and CheckPackage keeps one.
        const size_t offset = name.empty() ? name.npos : m_source.text.find(Format("=\"{0}\"", name));
        return offset == name.npos ? std::nullopt : std::optional(m_source.AtOffset(offset));
    }

    // Accepts names with and without the extension. Both "Shop" and "Shop.lua" lead to
    // "Custom/Shop.lua", which the package keeps below lua/.
    void CheckScript(const SourceLocation& place, std::string_view name) {
        const std::string_view extension = name.ends_with(".lua") ? "" : ".lua";
        const std::string path = Format("Custom/{0}{1}", name, extension);
        if (!m_package.Find("lua/" + path, AssetKind::TextAsset))
            m_package.report.Add(place, "There is no script \"{0}\".", path);
    }

    // The place is sought by the sprite's name alone; the atlas matters only for the lookup.
    void CheckSprite(const Atlas& atlas, const std::string& name) {
        if (const auto place = PlaceOf(name)) m_package.RequireSprite(*place, atlas.name, name);
    }

    Package& m_package;
    // Holds the text that PlaceOf searches, and turns offsets in it into locations.
    const SourceFile m_source;
};

// Loads art so that problems in it come to light. Only templates are examined further, since their
// components hold names that loading doesn't follow.
void CheckArt(Package& package, const PackagedFile& file) {
    constexpr AssetKind kWhole[] = {AssetKind::Texture, AssetKind::Material, AssetKind::AnimatorPlan};
    // The loaded object isn't used; the call is here for what loading reports.
    if (std::ranges::count(kWhole, file.kind) > 0) package.Load(file);
    if (file.kind != AssetKind::Template) return;
    // If the template yields no object, there is nothing to walk through.
    if (const SceneObject* const original = package.Load(file).As<SceneObject>())
        TemplateCheck(package, file).Walk(*original);
}

// ---- scripts

// Compiles a script without running it. The message of a syntax error is "FILE.lua:LINE: TEXT", and a traceback.
void CheckSyntax(Package& package, const PackagedFile& file) {
    // The script loader expects paths without this folder: "lua/Custom/Shop.lua" is passed on as
    // "Custom/Shop.lua".
    constexpr std::string_view kScripts = "lua/";
    if (!file.path.starts_with(kScripts)) return;
    try {
        // loadfile only compiles the file and doesn't call the resulting function, so a script has
        // no effects here.
        QXChunkDefine::scripts().CallLuaFunction("loadfile", file.path.substr(kScripts.size()));
    } catch (const ScriptError& error) {
        std::cmatch parts;
        std::regex_search(error.what(), parts, std::regex(R"(\.lua:(\d+): (.*))"));
        package.report.Add({SourceFile(file).name, ParseOr<uint32_t>(parts.str(1)), {}}, "{0}", parts.str(2));
    }
}

}  // namespace

// Adds the problems of the package to a report that may already hold those of the tables. The
// Package is given this report, and the checks write to it through package.report.
void CheckPackage(const std::filesystem::path& folder, Report& report) {
    Package package(folder, report);
    for (const PackagedFile& file : package.files()) CheckTextKeys(package, file);
    for (const ReferenceColumn& column : kReferenceColumns) CheckColumn(package, column);
    CheckLoadingPictures(package);
    // Loading a template happens here for its own sake, whereas RequireBone loads one only to look
    // something up.
    for (const PackagedFile& file : package.files()) CheckArt(package, file);
    for (const PackagedFile& file : package.files()) CheckSyntax(package, file);
    CheckLessons(package);
    CheckTranslations(package);

    // Reports a problem only once, even if many objects of a template have it.
    std::set<std::string> told;
    // insert() returns false in `second` if the same line was there before, so the first of equal
    // problems stays and the order is kept. The line is compared as printed, so equal messages at
    // different places both remain. This must follow all checks, and it also covers problems that
    // were in the report before.
    std::erase_if(report.problems, [&](const Problem& one) { return !told.insert(one.ToString()).second; });
}

}  // namespace hc::datacheck
