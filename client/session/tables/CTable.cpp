/*
 * Saves a table as text and loads it again line by line. The fields themselves are left to the
 * virtual title and record methods, so a subclass must read them in the order it writes them.
 * Loading appends to the records that the table already has.
 */
#include "client/session/tables/CTable.h"

#include <sstream>

#include "base/Errors.h"
#include "base/Files.h"
#include "client/session/tables/CArchive.h"

namespace GameCore {

namespace {

constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

}  // namespace

bool CTable::SaveArchiveTxt(const std::filesystem::path& path) const {
    CArchiveWriter ar;
    OnTitleWriteTxt(ar);
    ar.WriteEndLine();
    ar.WriteInt(static_cast<int32_t>(Count()));
    ar.WriteEndLine();
    for (const auto& record : m_RecordSet) {
        record->OnWriteTxt(ar);
        ar.WriteEndLine();
    }
    try {
        hc::WriteFile(path, std::string(kByteOrderMark) + ar.text());
    } catch (const hc::Error&) {
        return false;
    }
    return true;
}

bool CTable::LoadArchiveTxt(const std::filesystem::path& path) {
    const std::optional<std::string> text = hc::ReadFile(path);
    if (!text || text->empty()) return false;
    // A mark left in place would become part of the title's first field.
    std::istringstream lines(text->starts_with(kByteOrderMark) ? text->substr(kByteOrderMark.size()) : *text);
    std::string line;
    for (int index = 0; std::getline(lines, line); ++index) {
        // getline() splits at the line feed only, so a carriage return would end up in the last
        // field.
        if (line.ends_with('\r')) line.pop_back();
        CArchiveRecord ar(line);
        if (index == 0) OnTitleReadTxt(ar);
        // The second line only says how many follow.
        if (index < 2) continue;
        // An empty line in between also becomes a record; the final line break adds none.
        std::unique_ptr<CTableRecord> record = NewRecord();
        record->OnReadTxt(ar);
        AddRecord(std::move(record));
    }
    return true;
}

}  // namespace GameCore
