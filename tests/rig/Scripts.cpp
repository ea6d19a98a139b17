/*
 * Puts test content where the client's own loaders look for it. Scripts go into a rebuilt Lua
 * bundle in memory, and templates into small package folders on disk. AddScreen() combines both
 * under one name, and OpenScreen() then creates the object from the template, so it has to come
 * after.
 */
#include "tests/rig/Scripts.h"

#include "base/Files.h"
#include "base/zip/Zip.h"
#include "client/common/GlobalConst.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/ui/UIManager.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"

namespace hc {

std::string RunScript(std::string_view text) {
    return FirstOf(QXChunkDefine::scripts().DoString(text)).ToString();
}

void AddScript(std::string_view name, std::string text) {
    std::unique_ptr<AssetBundle>& package = StartupBundles::Instance().luaBundle;
    if (!package)
        package = AssetBundle::LoadFromFile(PackagedResources::Instance().streamingFolder() / "Android/lua.ab");
    // "Custom/Test/Door.lua" becomes "assets/tmpcopy/lua_txt/custom/test/door.lua.bytes".
    const std::string path = ToLower(Format("assets/tmpcopy/lua_txt/{0}.bytes", name));
    std::vector<ZipEntry> files = {{path, std::move(text)}};
    for (const std::string& known : package->GetAllAssetNames()) {
        // Leaves out an older script of the same path, so that adding a name again replaces it.
        if (known != path) files.push_back({known, package->LoadText(known)->text});
    }
    package.reset();
    package = AssetBundle::LoadFromMemory(MakeZip(files, Packing::Stored), "a test");
    GlobalConst::Instance().isAssetBundle = true;
}

void AddTemplate(std::string_view path, std::string_view text) {
    // Each template gets a package folder of its own, such as "test/Prefab/GUI/Door", with the
    // file at "art/Prefab/GUI/Door.xml" inside.
    const std::filesystem::path package = GlobalConst::PersistentDataPath() / "test" / path;
    WriteFile(package / Format("art/{0}.xml", path), text);
    PackagedResources::Instance().Add(package);
}

void AddScreen(std::string_view name, std::string script, std::string_view parts) {
    AddScript(Format("Custom/Test/{0}.lua", name), std::move(script));
    AddTemplate(Format("Prefab/GUI/{0}", name),
                Format(R"(<object name="{0}" layer="GUI"><Panel/><LuaComponent scriptFile="Test/{0}"/>{1}</object>)",
                       name, parts));
}

SceneObject& OpenScreen(std::string_view name) {
    UIManager& screens = *UIManager::Current();
    SceneObject& screen =
        InstantiateAs(name, *Templates::Instance().Find(Format("Prefab/GUI/{0}", name)), &screens.BasePanel());
    screens.BringPanelForward(&screen);
    return screen;
}

}  // namespace hc
