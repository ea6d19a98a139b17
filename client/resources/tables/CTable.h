// Tables of records that developers store in files. There are two file formats. The archive text has a line for the
// title, one for the number of records, and one for each record. The reference form is an XML text with an element for
// each record.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Routine.h"
#include "base/Singleton.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

namespace GameCore {

class CArchiveRecord;
class CArchiveWriter;

class CTableRecord {
public:
    virtual ~CTableRecord() = default;
    virtual void OnReadTxt(CArchiveRecord& ar) {}
    virtual void OnWriteTxt(CArchiveWriter& ar) const {}
    virtual void OnReadXml(const pugi::xml_node& element) {}
    virtual void OnWriteXml(pugi::xml_node& element) const {}

    int Version = 0;
};

class CTable {
public:
    explicit CTable(std::string name) : m_Name(std::move(name)) {}
    virtual ~CTable() = default;

    virtual std::unique_ptr<CTableRecord> NewRecord() const = 0;
    virtual void OnTitleReadTxt(CArchiveRecord& ar) {}
    virtual void OnTitleWriteTxt(CArchiveWriter& ar) const {}

    const std::string& Name() const { return m_Name; }

    // --- the records
    void AddRecord(std::unique_ptr<CTableRecord> record) { m_RecordSet.push_back(std::move(record)); }
    void SetRecord(size_t index, std::unique_ptr<CTableRecord> record) { m_RecordSet.at(index) = std::move(record); }
    void ClearEmpty() { m_RecordSet.clear(); }
    size_t Count() const { return m_RecordSet.size(); }
    CTableRecord& operator[](size_t index) const { return *m_RecordSet.at(index); }
    auto begin() const { return m_RecordSet.begin(); }
    auto end() const { return m_RecordSet.end(); }
    // These return nullptr if there is no such record.
    CTableRecord* GetReference(int index) const;
    CTableRecord* GetMinReference() const { return GetReference(0); }
    CTableRecord* GetMaxReference() const { return GetReference(static_cast<int>(Count()) - 1); }
    CTableRecord* Find(const std::function<bool(const CTableRecord&)>& isWanted) const;
    // Also visits records that the callback adds.
    void ForEach(const std::function<void(int index, CTableRecord& record)>& callback) const;

    // --- the archive text. The table's name is also the file's path below the cache folder.
    template <class T>
    static std::unique_ptr<T> LoadArchiveTxt(const std::string& path) {
        auto table = std::make_unique<T>(path);
        return table->ReadArchive() ? std::move(table) : nullptr;
    }
    static bool SaveArchiveTxt(const CTable* table);

    // --- the reference form, which is XML. Loading throws FormatError if the file is missing or isn't XML.
    void ParseXml(const pugi::xml_document& document);
    hc::Routine LoadReferenceXml(std::string path);
    void LoadReferenceXmlByFileName(std::string_view fileName);
    // The elements are named after the class of the table: ItemReference writes elements "Item".
    void SaveReferenceXml(const std::filesystem::path& path) const;

private:
    bool ReadArchive();
    void ParseXmlText(std::string_view origin, const std::string& text);

    std::string m_Name;
    std::vector<std::unique_ptr<CTableRecord>> m_RecordSet;
};

// All tables, by name.
class CTableManager : public hc::Singleton<CTableManager> {
public:
    using Tables = hc::OrderedMap<std::string, std::shared_ptr<CTable>>;

    const Tables& tables() const { return m_TableList; }
    size_t Count() const { return m_TableList.size(); }
    void Set(std::string name, std::shared_ptr<CTable> table) {
        m_TableList.InsertOrAssign(std::move(name), std::move(table));
    }
    CTable* GetReference(std::string_view name) const;
    // Throws MissingError if there is no such table.
    CTable& operator[](std::string_view name) const;
    void Clear() { m_TableList.Clear(); }

private:
    Tables m_TableList;
};

}  // namespace GameCore
