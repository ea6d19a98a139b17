// Reads and writes the text files of archive tables, below CGamePath's cache folder. Each line is a record, with tabs
// between its fields. A field can't contain a tab or a line break. A missing field reads as empty, and a field that
// isn't a number as 0.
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
    // Opens the file. An existing file is overwritten.
    explicit CArchiveWriter(std::string_view resPath);

    // Whether the file is open and all writes so far have succeeded.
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

// The fields of one line. The Get functions read a field by its index, the Read functions the next one.
class CArchiveRecord {
public:
    explicit CArchiveRecord(std::string_view line);

    int GetCount() const { return static_cast<int>(m_Contents.size()); }
    std::string GetText(int index) const;
    int32_t GetInt(int index) const;
    uint32_t GetUint(int index) const;
    // These two also accept numbers as a spreadsheet may write them, such as "1,500.5", "2-" and "(2)".
    float GetFloat(int index) const { return static_cast<float>(GetDouble(index)); }
    double GetDouble(int index) const;
    // Reads a field such as "1.5|2".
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

    // Reads the file. If the file is missing or empty, IsOk() then returns false.
    void Open(std::string_view path);
    bool IsOk() const { return m_text.has_value(); }
    void Close() { m_text.reset(); }
    // Calls `onRecord` for each line. Works only once for each Open().
    void Execute(const std::function<void(CArchiveRecord& record, int line)>& onRecord);

    int LineCount() const { return m_LineCount; }
    int FieldCount() const { return m_FieldCount; }  // number of fields in the first line
    int ValueCount() const { return m_LineCount * m_FieldCount; }

private:
    std::optional<std::string> m_text;
    int m_LineCount = 0;
    int m_FieldCount = 0;
};

}  // namespace GameCore
