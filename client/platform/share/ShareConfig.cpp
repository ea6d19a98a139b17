/*
 * Reads the share tables and links their rows. The constructors register a reader for each table,
 * which fills one struct per row through a list of columns. A ShareBase row holds only ids, which
 * GetShareInfo() and GetShareResRandom() follow into the tables of texts and pictures. An id
 * without a row gives nullptr at either step. The results point into the tables, so callers don't
 * own them.
 */
#include "client/platform/share/ShareConfig.h"

#include <array>

#include "base/Find.h"
#include "client/common/CosmeticRandom.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

// Reads a cell of the form "atlas@sprite".
template <class Row>
CellReader<Row> SpriteCell(std::string Row::*atlas, std::string Row::*sprite) {
    // Copies the two member pointers, because the reader is called long after SpriteCell() has
    // returned. The cell "share@button" sets the atlas to "share" and the sprite to "button". A
    // cell that isn't a pair changes neither.
    return [=](Row& row, std::string_view cell) {
        std::string_view first, second;
        if (!SplitPair(cell, '@', first, second)) return;
        row.*atlas = first;
        row.*sprite = second;
    };
}

void ReadPlace(ShareRes& row, std::string_view cell) {
    std::string_view x, y;
    // "120&-35" becomes the position (120, -35, 0). A cell that isn't a pair leaves the position
    // as it was.
    if (SplitPair(cell, '&', x, y)) row.position = {ParseOr<float>(PlainNumber(x)), ParseOr<float>(PlainNumber(y)), 0};
}

}  // namespace

std::string ShareBase::ToString() const {
    return Format("share {0} of type {1}, with the words {2}, {3}, {4}, {5}", id, type, id0, id1, id2, id3);
}

std::string ShareRes::ToString() const {
    return Format("share picture {0}: {1}@{2} under {3}@{4}", id, picAtlas, pic, fontAtlas, fontPic);
}

std::string ShareInfo::ToString() const {
    return Format("share words {0}: \"{1}\", {2}", id, title, url);
}

ShareConfig::ShareConfig() {
    // The readers keep `this`, so the object must stay at its address for as long as they can be
    // called.
    RegisterFile("Share", [this](std::string_view text) { ReadShares(text); });
    RegisterFile("Shareres", [this](std::string_view text) { ReadPictures(text); });
    RegisterFile("Shareinfo", [this](std::string_view text) { ReadTexts(text); });
}

void ShareConfig::ReadShares(std::string_view text) {
    using Row = ShareBase;
    // Can be static, because it refers to members of Row and to no object. The table to fill comes
    // in with the function passed to Read(). A `res_id` cell holds several ids: "11&12" names two
    // images.
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},   {"type", &Row::type}, {"res_id", ValidList(&Row::res_id, '&')},
        {"id0", &Row::id0}, {"id1", &Row::id1},   {"id2", &Row::id2},
        {"id3", &Row::id3},
    };
    // If an id occurs twice, the first row stays.
    kColumns.Read(text, [this](Row& row) { m_shares.InsertIfAbsent(row.id, row); });
}

void ShareConfig::ReadPictures(std::string_view text) {
    using Row = ShareRes;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"pic", SpriteCell(&Row::picAtlas, &Row::pic)},
        {"fontPic", SpriteCell(&Row::fontAtlas, &Row::fontPic)},
        {"pos", ReadPlace},
    };
    kColumns.Read(text, [this](Row& row) { m_pictures.InsertIfAbsent(row.id, row); });
}

void ShareConfig::ReadTexts(std::string_view text) {
    using Row = ShareInfo;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"type", &Row::type},
        {"flag", &Row::flag},
        {"action", &Row::action},
        {"tag", &Row::tag},
        {"icon", &Row::icon},
        {"preview", LocalisedText(&Row::preview)},
        {"ext", &Row::ext},
        {"url", &Row::url},
        {"title", LocalisedText(&Row::title)},
        {"desc", LocalisedText(&Row::desc)},
    };
    kColumns.Read(text, [this](Row& row) { m_texts.InsertIfAbsent(row.id, row); });
}

const ShareInfo* ShareConfig::GetShareInfo(uint32_t shareId, SDKManager::eSharePlat plat) const {
    const ShareBase* const share = GetShareBase(shareId);
    if (!share) return nullptr;
    const std::array ids = {share->id0, share->id1, share->id2, share->id3};
    const auto place = static_cast<size_t>(plat);
    // The platform's number is the index of the text: MalvoScene_Session is 2 and picks id2. Only
    // four platforms have a column, so Vescor_Facebook_Session, which is 4, gives nullptr. A
    // negative value becomes huge in the cast, and is refused by the same check.
    return place < ids.size() && ids[place] != 0 ? GetShareInfo(ids[place]) : nullptr;
}

const ShareRes* ShareConfig::GetShareResRandom(uint32_t shareID) const {
    const ShareBase* const share = GetShareBase(shareID);
    if (!share || share->res_id.empty()) return nullptr;
    // The size is the upper bound, which must itself never be drawn: three images need an index
    // from 0 to 2. The check for an empty list above keeps this access valid. The result is still
    // nullptr if the drawn id has no row.
    return GetShareRes(share->res_id[CosmeticRandom::Instance().Range(0, static_cast<int32_t>(share->res_id.size()))]);
}

ShareActivityConfig::ShareActivityConfig() {
    RegisterFile("ShareActivity", [this](std::string_view text) { Read(text); });
}

void ShareActivityConfig::Read(std::string_view text) {
    using Row = ShareActivity;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"name", &Row::name},
        {"share_id", &Row::shareID},
        {"link", &Row::link},
        {"enterbtn_icon", SpriteCell(&Row::enterBtnAtlas, &Row::enterBtnIconPath)},
        {"content_icon", SpriteCell(&Row::contentAtlas, &Row::contentIconPath)},
        {"award_pack1", &Row::awardpack1},
    };
    // The rows are appended, so without this a second reading would double them. It also ends the
    // life of all rows that GetShareActivityConfigById() has returned.
    m_activities.clear();
    kColumns.Read(text, [this](Row& row) { m_activities.push_back(row); });
}

const ShareActivity* ShareActivityConfig::GetShareActivityConfigById(uint32_t id) const {
    // Searches in the table's order, so the first of several rows with the same id wins.
    return FindIf(m_activities, [id](const ShareActivity& each) { return each.id == id; });
}

}  // namespace hc
