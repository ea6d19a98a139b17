// Named lists of records that developers keep as text files: a line for the title, one for the number of records, and
// then a line for each record.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace GameCore {

class CArchiveRecord;
class CArchiveWriter;

class CTableRecord {
public:
    virtual ~CTableRecord() = default;
    virtual void OnReadTxt(CArchiveRecord& ar) {}
    virtual void OnWriteTxt(CArchiveWriter& ar) const {}
};

class CTable {
public:
    explicit CTable(std::string name) : m_Name(std::move(name)) {}
    virtual ~CTable() = default;

    virtual std::unique_ptr<CTableRecord> NewRecord() const = 0;
    virtual void OnTitleReadTxt(CArchiveRecord& ar) {}
    virtual void OnTitleWriteTxt(CArchiveWriter& ar) const {}

    void AddRecord(std::unique_ptr<CTableRecord> record) { m_RecordSet.push_back(std::move(record)); }
    size_t Count() const { return m_RecordSet.size(); }
    CTableRecord& operator[](size_t index) const { return *m_RecordSet.at(index); }
    const std::string& Name() const { return m_Name; }

    // False when there is no such file, or it can't be written.
    bool LoadArchiveTxt(const std::filesystem::path& path);
    bool SaveArchiveTxt(const std::filesystem::path& path) const;

private:
    std::string m_Name;  // of its file
    std::vector<std::unique_ptr<CTableRecord>> m_RecordSet;
};

}  // namespace GameCore
