/*
 * Writes and splits lines of tab-separated fields. The writer's numbers go through WriteText()
 * too, so one place decides about tabs. A record splits its line at the start and hands out fields
 * by position alone, so they must be read in the order they were written.
 */
#include "client/session/tables/CArchive.h"

#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"

namespace GameCore {

void CArchiveWriter::WriteText(std::string_view text) {
    // The tab comes before a field, not after it: "a" and "b" give "a", tab, "b", with nothing at
    // the end.
    if (m_isInLine) m_text += '\t';
    m_text += text;
    m_isInLine = true;
}

void CArchiveWriter::WriteInt(int32_t value) {
    WriteText(std::to_string(value));
}

void CArchiveWriter::WriteUint(uint32_t value) {
    WriteText(std::to_string(value));
}

void CArchiveWriter::WriteDouble(double value) {
    WriteText(hc::NumberText(value));
}

void CArchiveWriter::WriteEndLine() {
    m_text += '\n';
    m_isInLine = false;
}

CArchiveRecord::CArchiveRecord(std::string_view line) {
    for (const std::string_view field : hc::Split(line, '\t')) m_contents.emplace_back(field);
}

std::string CArchiveRecord::ReadText() {
    return m_next < m_contents.size() ? m_contents[m_next++] : std::string();
}

int32_t CArchiveRecord::ReadInt() {
    return hc::ParseOr<int32_t>(ReadText());
}

uint32_t CArchiveRecord::ReadUint() {
    return hc::ParseOr<uint32_t>(ReadText());
}

double CArchiveRecord::ReadDouble() {
    return hc::ParseOr<double>(ReadText());
}

}  // namespace GameCore
