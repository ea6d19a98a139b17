// The templates of screens and scenes: XML texts that are found by name. Case doesn't matter.
//
//     <object name="Door" layer="UI" position="0 1 0" active="false">
//         <Lamp brightness="3" target="Icon/Glow"/>                  a component, by its class name
//         <object name="Icon"> ... </object>                         a child
//         <object name="Ok" template="GUI/Button">                   a copy of another template,
//             <Label text="OK"/>                                     in which something is changed,
//             <object name="Icon" scale="2"/>                        also deeper: name="Window/Icon"
//             <object name="Star"/>                                  or added
//         </object>
//     </object>
//
// An object's attributes are the members that SceneObject and Transform have registered for reflection. A component's
// are those of its class. References.h shows how to point to other objects. What can't be read is logged with its line,
// and left out.
//
// Once read, a template is an ordinary object that is never active. It can be searched, and copied with Instantiate.
// There is one such object for each template, and it stays in memory. If a template's file has changed, the file is
// read again when the template is next requested. So an author sees a change by opening the screen again.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class Templates : public Singleton<Templates> {
public:
    // Adds all *.xml files below the folder. A template's name is its path relative to the folder, without the
    // file extension.
    void AddFolder(const std::filesystem::path& folder);
    void Add(std::string_view name, std::string text);
    // Removes a text that was added by Add(), so that the file with this name is used again. If an object has already
    // been built from the text, it remains.
    void Remove(std::string_view name);
    // Destroys all templates that were read from files, since an update may have replaced the files (FileOverrides.h).
    void ForgetFiles();

    bool Contains(std::string_view name);
    // Returns nullptr, and logs an error, if there is no such template.
    SceneObject* Find(std::string_view name);
    // Returns the values of all attributes named `attribute` in the template's XML text, each value once. Ignores the
    // texts of other templates that it copies. Doesn't build the template's object.
    std::vector<std::string> ValuesIn(std::string_view name, const char* attribute);

private:
    struct Entry {
        std::optional<std::string> text;  // only if it was given by Add
        std::filesystem::path file;       // may be empty, if the text comes from Add or FileOverrides
        std::filesystem::file_time_type fileTime;
        Ref<SceneObject> object;
        std::vector<std::string> parts;  // names of the templates that it copies or refers to, in lower case
        bool isBeingRead = false;
    };

    void ListFolders();
    Entry* FindEntry(std::string_view name);
    static std::string TextOf(const std::string& key, const Entry& entry);
    bool HasChanged(const Entry& entry) const;
    void Read(const std::string& name, Entry& entry);

    std::vector<std::filesystem::path> m_folders;
    OrderedMap<std::string, Entry> m_entries;  // by name in lower case
    std::vector<Entry*> m_reading;             // entries that are being read, the innermost last
};

}  // namespace hc
