// Gives an object a script: <LuaComponent scriptFile="UI/Shop"/> runs "Custom/UI/Shop.lua", and the table that the file
// returns belongs to this object alone. The component calls the table's functions during the object's life (QXConfig.h
// lists them). Native code can read its fields and call its functions by name.
//
// If the file is missing, fails or returns no table, or if the script host is gone, every call does nothing and every
// field is nil.
#pragma once

#include <string>
#include <string_view>

#include "client/script/LuaValue.h"
#include "client/script/qx/QXBehaviour.h"

namespace hc {

class LuaComponent : public QXBehaviour {
public:
    std::string m_ResPath;  // path of the template from which the object was created
    std::string scriptFile;
    std::string unique_name;
    std::string tableName;

    LuaTable table() const;
    LuaTable getTableData() const { return table(); }
    LuaValue Get(const LuaValue& key) const { return table().Get(key); }
    void Set(const LuaValue& key, const LuaValue& value) const { table().Set(key, value); }

    // Calls a function of the script with exactly these arguments. Does nothing if the script has no such function.
    // Throws ScriptError for an error in the script.
    template <class... Args>
    LuaValues callFunc(std::string_view name, const Args&... arguments) const {
        return FindFunction(name).Call(arguments...);
    }
    // Calls a function of the script as self:name(...) does, with the script's table as the first argument. This is the
    // usual way.
    template <class... Args>
    LuaValues CallMethod(std::string_view name, const Args&... arguments) const {
        return callFunc(name, table(), arguments...);
    }

    void SetResPath(std::string path) { m_ResPath = std::move(path); }
    void OnClose();
    void OnFinish();
    bool AnimClose();

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDestroyed() override;

private:
    LuaFunction FindFunction(std::string_view name) const;
    void LoadScript();
    void PlayBirthClip();
};

}  // namespace hc
