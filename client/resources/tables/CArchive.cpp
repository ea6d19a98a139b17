/*
 * The writer collects fields in m_Line until WriteEndLine() joins them with tabs, so fields
 * without a final WriteEndLine() never reach the file. The reader loads the whole text in Open(),
 * and Execute() splits it into lines and hands each one to the callback as a record.
 */
#include "client/resources/tables/CArchive.h"

#include <utility>

#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/PlainNumber.h"
#include "base/Text.h"
#include "client/resources/paths/CGamePath.h"
#include "client/resources/paths/CSyncLoader.h"

namespace GameCore {

using namespace hc;

CArchiveWriter::CArchiveWriter(std::string_view resPath)
    : m_Writer(CGamePath::MakeFullPath(resPath), std::ios::binary) {
    m_Writer << kByteOrderMark;
}

void CArchiveWriter::WriteInt(int32_t value) {
    WriteText(std::to_string(value));
}

void CArchiveWriter::WriteUint(uint32_t value) {
    WriteText(std::to_string(value));
}

void CArchiveWriter::WriteFloat(float value) {
    WriteText(NumberText(value));
}

void CArchiveWriter::WriteDouble(double value) {
    WriteText(NumberText(value));
}

void CArchiveWriter::WriteEndLine() {
    const char* separator = "";
    // The exchange yields an empty separator for the first field and a tab for later ones, and
    // m_Line is left empty for the next line.
    for (const std::string& field : std::exchange(m_Line, {})) m_Writer << std::exchange(separator, "\t") << field;
    m_Writer << '\n';
}

CArchiveRecord::CArchiveRecord(std::string_view line) {
    for (const std::string_view field : Split(line, '\t')) m_Contents.emplace_back(field);
}

std::string CArchiveRecord::GetText(int index) const {
    return index >= 0 && index < GetCount() ? m_Contents[index] : std::string();
}

int32_t CArchiveRecord::GetInt(int index) const {
    return ParseOr<int32_t>(GetText(index));
}

uint32_t CArchiveRecord::GetUint(int index) const {
    return ParseOr<uint32_t>(GetText(index));
}

double CArchiveRecord::GetDouble(int index) const {
    return ParseOr<double>(PlainNumber(GetText(index)));
}

Vector2 CArchiveRecord::GetVector2(int index) const {
    const std::string field = GetText(index);
    const auto parts = Split(field, '|');
    // A field with a single part gives the zero vector, and parts after the second are ignored:
    // "1.5|2|7" reads as (1.5, 2).
    if (parts.size() < 2) return {};
    return {ParseOr<float>(PlainNumber(parts[0])), ParseOr<float>(PlainNumber(parts[1]))};
}

void CArchiveReader::Open(std::string_view path) {
    m_text = CSyncLoader::LoadString(path);
    if (m_text && m_text->empty()) Close();
}

void CArchiveReader::Execute(const std::function<void(CArchiveRecord&, int)>& onRecord) {
    m_LineCount = 0;
    if (!onRecord || !m_text) return;
    // "\r\n" must be replaced first, or it would turn into two line breaks. The text stays in a
    // local variable because `lines` only holds views into it.
    const std::string text = ReplaceAll(ReplaceAll(std::exchange(*m_text, {}), "\r\n", "\n"), "\r", "\n");
    std::vector<std::string_view> lines = Split(text, '\n');
    // A final line break isn't a record: "a\nb\n" gives two lines. Empty lines before that are
    // kept and counted.
    if (lines.back().empty()) lines.pop_back();
    for (const std::string_view line : lines) {
        CArchiveRecord record(line);
        if (m_LineCount == 0) m_FieldCount = record.GetCount();
        onRecord(record, m_LineCount);
        ++m_LineCount;
    }
}

}  // namespace GameCore
