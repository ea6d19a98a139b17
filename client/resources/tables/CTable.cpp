/*
 * Holds records in order and moves them between memory, tab-separated text and XML. The table
 * handles the frame around the records, while virtual functions do the part that depends on the
 * type: NewRecord() creates an empty record, which then reads its own fields or element.
 * CTableManager finds tables by name.
 */
#include "client/resources/tables/CTable.h"

#include <pugixml.hpp>

#include "base/Files.h"
#include "base/TypeName.h"
#include "client/resources/paths/CCommonPath.h"
#include "client/resources/paths/CSyncLoader.h"
#include "client/resources/tables/CArchive.h"
#include "client/resources/tools/XmlText.h"

namespace GameCore {

using namespace hc;

CTableRecord* CTable::GetReference(int index) const {
    return index >= 0 && index < std::ssize(m_RecordSet) ? m_RecordSet[index].get() : nullptr;
}

CTableRecord* CTable::Find(const std::function<bool(const CTableRecord&)>& isWanted) const {
    for (const auto& record : m_RecordSet) {
        if (isWanted && isWanted(*record)) return record.get();
    }
    return nullptr;
}

void CTable::ForEach(const std::function<void(int, CTableRecord&)>& callback) const {
    // The size is read again in each round, so records that the callback appends are visited too.
    for (int index = 0; callback && index < std::ssize(m_RecordSet); ++index) callback(index, *m_RecordSet[index]);
}

bool CTable::SaveArchiveTxt(const CTable* table) {
    if (!table) return false;
    CArchiveWriter ar(table->m_Name);
    ar.WritePrefix();
    table->OnTitleWriteTxt(ar);
    ar.WriteEndLine();
    // The number of records has a line of its own, which ReadArchive() skips. With one line for
    // each record, three records give five lines.
    ar.WriteInt(static_cast<int32_t>(table->Count()));
    ar.WriteEndLine();
    for (const auto& record : *table) {
        record->OnWriteTxt(ar);
        ar.WriteEndLine();
    }
    ar.Save();
    return ar.IsOk();
}

bool CTable::ReadArchive() {
    CArchiveReader reader(m_Name);
    reader.Execute([this](CArchiveRecord& ar, int line) {
        if (line == 0) OnTitleReadTxt(ar);
        // The records begin in the third line, after the title and the number of records.
        if (line < 2) return;
        std::unique_ptr<CTableRecord> record = NewRecord();
        record->OnReadTxt(ar);
        AddRecord(std::move(record));
    });
    // Still true after Execute(), which empties the text but doesn't close the reader. False means
    // that the file was missing or empty.
    return reader.IsOk();
}

void CTable::ParseXml(const pugi::xml_document& document) {
    for (const pugi::xml_node element : document.child("Reference").children()) {
        // Skips comments and text between the elements. If the root "Reference" is missing,
        // pugixml returns an empty node and the loop doesn't run.
        if (element.type() != pugi::node_element) continue;
        std::unique_ptr<CTableRecord> record = NewRecord();
        record->OnReadXml(element);
        AddRecord(std::move(record));
    }
}

void CTable::ParseXmlText(std::string_view origin, const std::string& text) {
    ParseXml(ReadXml(text, origin));
}

Routine CTable::LoadReferenceXml(std::string path) {
    ParseXmlText(path, CSyncLoader::LoadString(path).value_or(""));
    co_await NextFrame();
}

void CTable::LoadReferenceXmlByFileName(std::string_view fileName) {
    ParseXmlText(fileName, ReadFile(CCommonPath::GetFullPath(EResPos::Local, fileName)).value_or(""));
}

void CTable::SaveReferenceXml(const std::filesystem::path& path) const {
    // typeid of `*this` names the derived class, because the type has virtual functions.
    const std::string className = BareTypeName(typeid(*this));
    // The class name ItemReference gives elements called "Item". If the name lacks "Reference",
    // rfind() returns npos and substr() keeps the whole name.
    const std::string recordName = className.substr(0, className.rfind("Reference"));
    pugi::xml_document document;
    Declare(document, "utf-8").append_attribute("standalone") = "yes";
    pugi::xml_node root = document.append_child("Reference");
    for (const auto& record : m_RecordSet) {
        pugi::xml_node element = root.append_child(recordName.c_str());
        record->OnWriteXml(element);
    }
    ReplaceFile(path, XmlText(document));
}

CTable* CTableManager::GetReference(std::string_view name) const {
    const auto* const table = m_TableList.Find(name);
    return table ? table->get() : nullptr;
}

CTable& CTableManager::operator[](std::string_view name) const {
    CTable* const table = GetReference(name);
    // GetReference() returns nullptr for an unknown name. This operator is for callers that can't
    // go on without the table.
    if (!table) throw MissingError(Format("There is no table {0}.", name));
    return *table;
}

}  // namespace GameCore
