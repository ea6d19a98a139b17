// The text behind archive tables: fields separated by tabs, one record to a line. A field holds no tab and no line
// break. Numbers read as 0 where a line has none.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace GameCore {

class CArchiveWriter {
public:
    void WriteText(std::string_view text);
    void WriteInt(int32_t value);
    void WriteUint(uint32_t value);
    void WriteDouble(double value);
    void WriteEndLine();

    const std::string& text() const { return m_text; }

private:
    std::string m_text;
    bool m_isInLine = false;
};

// The fields of one line, read one after the other.
class CArchiveRecord {
public:
    explicit CArchiveRecord(std::string_view line);

    bool atEnd() const { return m_next == m_contents.size(); }
    // Empty beyond the last.
    std::string ReadText();
    int32_t ReadInt();
    uint32_t ReadUint();
    double ReadDouble();

private:
    std::vector<std::string> m_contents;
    size_t m_next = 0;
};

}  // namespace GameCore
