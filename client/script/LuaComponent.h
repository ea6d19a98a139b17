// Gives an object a script: <LuaComponent scriptFile="UI/Shop"/> runs "Custom/UI/Shop.lua", and the table that the file
// returns is this object's own. It hears of the object's life by callbacks (QXConfig names them), and native code
// reads its fields and calls its functions by name.
//
// When the script is missing or has failed, or the host is gone, every call does nothing and every field is nil.
#pragma once

#include <string>
#include <string_view>

#include "client/script/LuaValue.h"
#include "client/script/qx/QXBehaviour.h"

namespace hc {

class LuaComponent : public QXBehaviour {
public:
    std::string m_ResPath;  // of the template that the object was made from
    std::string scriptFile;
    std::string unique_name;
    std::string tableName;

    LuaTable table() const;
    LuaTable getTableData() const { return table(); }
    LuaValue Get(const LuaValue& key) const { return table().Get(key); }
    void Set(const LuaValue& key, const LuaValue& value) const { table().Set(key, value); }

    // With exactly these arguments. A function that the script hasn't is not called; an error is thrown as ScriptError.
    template <class... Args>
    LuaValues callFunc(std::string_view name, const Args&... arguments) const {
        return FindFunction(name).Call(arguments...);
    }
    // The usual way: with the table in front, as self:name(...) does.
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
