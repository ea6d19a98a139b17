// The text behind archive tables: fields separated by tabs, one record to a line, in a file below CGamePath's cache
// folder. A field holds no tab and no line break. What a line lacks reads as empty, and what is no number as 0.
#pragma once

#include <cstdint>
#include <fstream>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "stage/maths/Vector.h"

namespace GameCore {

inline constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

class CArchiveWriter {
public:
    // Empties a file that is there.
    explicit CArchiveWriter(std::string_view resPath);

    // Open, and nothing has failed so far.
    bool IsOk() const { return m_Writer.is_open() && m_Writer.good(); }
    void Save() { m_Writer.flush(); }
    void Close() { m_Writer.close(); }

    void WritePrefix() {}
    void WriteText(std::string_view text) { m_Line.emplace_back(text); }
    void WriteInt(int32_t value);
    void WriteUint(uint32_t value);
    void WriteFloat(float value);
    void WriteDouble(double value);
    void WriteEndLine();

private:
    std::ofstream m_Writer;
    std::vector<std::string> m_Line;
};

// The fields of one line: by their number, or one after the other.
class CArchiveRecord {
public:
    explicit CArchiveRecord(std::string_view line);

    int GetCount() const { return static_cast<int>(m_Contents.size()); }
    std::string GetText(int index) const;
    int32_t GetInt(int index) const;
    uint32_t GetUint(int index) const;
    // As a spreadsheet may write it: "1,500.5", "2-" and "(2)" are numbers, too.
    float GetFloat(int index) const { return static_cast<float>(GetDouble(index)); }
    double GetDouble(int index) const;
    // "1.5|2"
    hc::Vector2 GetVector2(int index) const;

    void ResetSeek() { m_SeekIndex = -1; }
    bool atEnd() const { return m_SeekIndex + 1 >= GetCount(); }
    std::string ReadText() { return GetText(++m_SeekIndex); }
    int32_t ReadInt() { return GetInt(++m_SeekIndex); }
    uint32_t ReadUint() { return GetUint(++m_SeekIndex); }
    float ReadFloat() { return GetFloat(++m_SeekIndex); }
    double ReadDouble() { return GetDouble(++m_SeekIndex); }
    hc::Vector2 ReadVector2() { return GetVector2(++m_SeekIndex); }

private:
    std::vector<std::string> m_Contents;
    int m_SeekIndex = -1;
};

class CArchiveReader {
public:
    explicit CArchiveReader(std::string_view path) { Open(path); }

    // A file that is missing or empty leaves it closed.
    void Open(std::string_view path);
    bool IsOk() const { return m_text.has_value(); }
    void Close() { m_text.reset(); }
    // Hands out line after line, once.
    void Execute(const std::function<void(CArchiveRecord& record, int line)>& onRecord);

    int LineCount() const { return m_LineCount; }
    int FieldCount() const { return m_FieldCount; }  // of the first line
    int ValueCount() const { return m_LineCount * m_FieldCount; }

private:
    std::optional<std::string> m_text;
    int m_LineCount = 0;
    int m_FieldCount = 0;
};

}  // namespace GameCore
