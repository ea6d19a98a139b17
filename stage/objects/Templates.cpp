/*
 * Maps template names to entries and builds their objects on demand. Find() looks up the entry,
 * listing the folders again for an unknown name, and calls Read() if there is no object yet or a
 * file has changed. Read() passes the text to TemplateReader and keeps the result. Find() calls
 * made meanwhile see m_reading and add their name to the parts of the innermost entry, which
 * HasChanged() later follows.
 */
#include "stage/objects/Templates.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/Text.h"
#include "stage/objects/FileOverrides.h"
#include "stage/objects/TemplateReader.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

std::string FileNameOf(const std::string& key) {
    return key + ".xml";
}

}  // namespace

void Templates::AddFolder(const fs::path& folder) {
    m_folders.push_back(folder);
    ListFolders();
}

void Templates::ListFolders() {
    std::error_code error;
    for (const fs::path& folder : m_folders) {
        for (const fs::directory_entry& found : fs::recursive_directory_iterator(folder, error)) {
            if (found.path().extension() != ".xml") continue;
            fs::path name = found.path().lexically_relative(folder);
            Entry entry;
            entry.file = found.path();
            // Existing entries win, so texts from Add() and files of earlier folders stay, and
            // listing again is harmless. A file GUI/Button.xml below the folder gets the key
            // "gui/button".
            m_entries.InsertIfAbsent(ToLower(name.replace_extension().generic_string()), std::move(entry));
        }
    }
}

void Templates::Add(std::string_view name, std::string text) {
    Entry entry;
    entry.text = std::move(text);
    m_entries.InsertOrAssign(ToLower(name), std::move(entry));
}

void Templates::Remove(std::string_view name) {
    m_entries.Erase(ToLower(name));
}

void Templates::ForgetFiles() {
    for (const auto& [name, entry] : m_entries) {
        if (!entry.text && entry.object) entry.object->DestroyNow();
    }
}

// Lists the folders again if the name is unknown, since a file may have been added.
Templates::Entry* Templates::FindEntry(std::string_view name) {
    const std::string key = ToLower(name);
    if (Entry* const entry = m_entries.Find(key)) return entry;
    // This entry has neither text nor file, so TextOf() gets its content from the override each
    // time.
    if (FileOverrides::Instance().Read(FileNameOf(key))) return &m_entries.InsertOrAssign(key, Entry());
    ListFolders();
    return m_entries.Find(key);
}

std::string Templates::TextOf(const std::string& key, const Entry& entry) {
    if (entry.text) return *entry.text;
    std::optional<std::string> content = FileOverrides::Instance().Read(FileNameOf(key));
    if (!content) content = ReadFile(entry.file);
    return std::move(content).value_or("");
}

bool Templates::Contains(std::string_view name) {
    return FindEntry(name) != nullptr;
}

SceneObject* Templates::Find(std::string_view name) {
    Entry* const entry = FindEntry(name);
    if (!entry) {
        Debug::LogErrorFormat("There is no template {0}.", name);
        return nullptr;
    }
    // If A copies B and B copies A, the inner request for A ends here instead of recursing without
    // end.
    if (entry->isBeingRead) {
        Debug::LogErrorFormat("Template {0} is part of itself.", name);
        return nullptr;
    }
    if (!m_reading.empty()) m_reading.back()->parts.push_back(ToLower(name));
    // Reading a template again builds a new object. The old one isn't destroyed, so handles to it stay valid.
    if (!entry->object || HasChanged(*entry)) Read(ToLower(name), *entry);
    return entry->object.get();
}

std::vector<std::string> Templates::ValuesIn(std::string_view name, const char* attribute) {
    const Entry* const entry = FindEntry(name);
    if (!entry) return {};
    pugi::xml_document document;
    document.load_string(TextOf(ToLower(name), *entry).c_str());
    std::vector<std::string> values;
    for (const pugi::xpath_node& found : document.select_nodes(Format("//@{0}", attribute).c_str())) {
        const std::string value = found.attribute().value();
        if (std::ranges::find(values, value) == values.end()) values.push_back(value);
    }
    return values;
}

bool Templates::HasChanged(const Entry& entry) const {
    std::error_code error;
    // Compares with != so that an older file put in its place counts, too. For a missing file,
    // last_write_time() returns a fixed minimum value, which Read() also stores, so the file
    // doesn't count as changed again and again.
    if (!entry.file.empty() && fs::last_write_time(entry.file, error) != entry.fileTime) return true;
    for (const std::string& part : entry.parts) {
        const Entry* const inner = m_entries.Find(part);
        if (inner && HasChanged(*inner)) return true;
    }
    return false;
}

void Templates::Read(const std::string& name, Entry& entry) {
    if (!entry.file.empty()) {
        std::error_code error;
        // Taken before the text is read: if the file is saved in between, the next check sees a
        // newer time and reads it again.
        entry.fileTime = fs::last_write_time(entry.file, error);
    }
    const std::string text = TextOf(name, entry);
    entry.parts.clear();
    entry.isBeingRead = true;
    m_reading.push_back(&entry);
    // The reader only keeps a reference to `text`, which must outlive it. If it returns nullptr,
    // the object stays empty and the next Find() tries again.
    entry.object = TemplateReader(name, text).Read();
    m_reading.pop_back();
    entry.isBeingRead = false;
}

}  // namespace hc
