// The templates that screens and scenes are made of: XML texts, found by name whatever its case.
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
// An object's attributes are the described members of SceneObject and Transform, a component's those of its class;
// References.h tells how to point to others. What can't be read is logged with its place, and left out.
//
// A read template is an ordinary object that never is active; it can be searched, and given to Instantiate. It is kept,
// so however many others are made with it, there is one. A file that has changed is read again when it is next asked
// for, so an author reopens a screen and sees it.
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
    // All *.xml files below; a template's name is its path from there, without the ending.
    void AddFolder(const std::filesystem::path& folder);
    void Add(std::string_view name, std::string text);
    // Takes back what Add did; a file of that name counts again. An object that was read stays.
    void Remove(std::string_view name);
    // Ends what was read from files, since they may be others now (FileOverrides.h).
    void ForgetFiles();

    bool Contains(std::string_view name);
    // None, and an error in the log, when there is no such template.
    SceneObject* Find(std::string_view name);
    // What the attributes of that name say in its own text, each once. It isn't read for that.
    std::vector<std::string> ValuesIn(std::string_view name, const char* attribute);

private:
    struct Entry {
        std::optional<std::string> text;  // given by Add
        std::filesystem::path file;       // may be empty when there is a newer one
        std::filesystem::file_time_type fileTime;
        Ref<SceneObject> object;
        std::vector<std::string> parts;  // the templates that it was made with
        bool isBeingRead = false;
    };

    void ListFolders();
    Entry* FindEntry(std::string_view name);
    static std::string TextOf(const std::string& key, const Entry& entry);
    bool HasChanged(const Entry& entry) const;
    void Read(const std::string& name, Entry& entry);

    std::vector<std::filesystem::path> m_folders;
    OrderedMap<std::string, Entry> m_entries;  // by name in lower case
    std::vector<Entry*> m_reading;             // the innermost last
};

}  // namespace hc
