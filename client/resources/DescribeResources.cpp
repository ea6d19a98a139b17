/*
 * Makes the resource classes and functions known to ClassInfo by name, so that scripts can use
 * them. DescribeResources() is the entry point and runs four groups in turn: components, the load
 * manager, paths, and pictures with their helper functions. A method that can be used as it stands
 * is listed by its name alone. A lambda stands in where one of several overloads must be picked,
 * an argument is left out, or the result has to be converted.
 */
#include "client/resources/DescribeResources.h"

#include "client/resources/CDNFileManager.h"
#include "client/resources/ResourceFunctions.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/pools/AsyncItem.h"
#include "client/resources/update/ObbPathUtility.h"
#include "client/resources/update/UIDownloadProgress.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Describe.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/text/Font.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// Only AsyncItem is marked with ForScripts() and lists functions. The other two components expose
// just members.
void DescribeComponents() {
    DescribeComponent<AsyncItem>("AsyncItem")
        .ForScripts()
        .HC_MEMBERS(AsyncItem, OnCreateItem, OnLoadStart, OnLoadFinish)
        .HC_FUNCTIONS(AsyncItem, SetItemsCounter, StartLoad);
    DescribeComponent<ObbPathUtility>("ObbPathUtility").HC_MEMBERS(ObbPathUtility, isGooglePackage, ObbName);
    DescribeComponent<UIDownloadProgress>("UIDownloadProgress")
        .HC_MEMBERS(UIDownloadProgress, progress, upgradeInfo, upgradeTips, downloadTip);
}

// The module `app` adds the functions that return an Asset, because it can convert an Asset to a script's value.
void DescribeLoadManager() {
    using Manager = ResourceLoadManager;
    using Text = std::string_view;
    // The defaults in the manager's description, such as "tag=etDefault", are names from this
    // enum.
    ClassInfo::DescribeEnum<ResourceTag>("ResourceTag");
    // "bytes" is a second name for the member `text`, so both names lead to the same string.
    ClassInfo::Describe<TextAsset>("TextAsset").HC_MEMBERS(TextAsset, name, text).Member<&TextAsset::text>("bytes");
    // The lists in braces name the parameters, with a default after "=". LoadCharacter() has two
    // overloads, and the lambda selects the one with separate callbacks for success and failure.
    // UnLoadResource() is registered twice under one name, once for a path and once for a tag.
    // GetConfigResource() also appears twice: here with a path alone, and in the last list with
    // its callback.
    ClassInfo::Describe<Manager>("ResourceLoadManager")
        .HC_GETTERS(Manager, streamingAssetsPath)
        .Function<&Manager::LoadPrefab>("LoadPrefab", {"vName", "save=true", "tag=etDefault"})
        .Function<&Manager::GetAtlas>("GetAtlas", {"vPath", "save=true", "tag=etUIAtlas"})
        .Function("LoadCharacter",
                  [](Manager& manager, Text vName, const std::function<void(SceneObject&)>& onLoaded,
                     const Manager::OnError& onLoadError, bool save,
                     ResourceTag tag) { manager.LoadCharacter(vName, onLoaded, onLoadError, save, tag); })
        .Function("GetConfigResource", [](Manager& manager, Text vPath) { return manager.GetConfigResource(vPath); })
        .Function("UnLoadResource", [](Manager& manager, Text vPath) { manager.UnLoadResource(vPath); })
        .Function("UnLoadResource", [](Manager& manager, ResourceTag tag, bool async,
                                       bool sweeps) { manager.UnLoadResource(tag, async, sweeps); })
        // Returns the font's name, because a script sets a label's font by name.
        .Function("GetBitMapFont",
                  [](Manager& manager, std::string_view vPath) {
                      const Font* const font = manager.GetBitMapFont(vPath);
                      // GetBitMapFont() returns nullptr for an unknown font, which must not be
                      // dereferenced. The script then gets no value instead of a name.
                      return font ? std::optional(font->name()) : std::nullopt;
                  })
        .HC_FUNCTIONS(Manager, SetSpriteName, LoadTextureDefault, LoadSound, GetConfigResource, GetLuaResource,
                      UnloadUnusedAssetsTagList, UnloadRefZeroResource, UnloadUnusedAssets,
                      UnloadUnusedAssetsImmediately, UnloadDependAB);
}

void DescribePaths() {
    using Paths = Loader::CCommonPath;
    // IS_DEV is read and written through a pair of methods of the single instance, so it is a
    // property with two lambdas and not a plain member.
    ClassInfo::Describe<Paths>("Loader.CCommonPath")
        .Property(
            "IS_DEV", [] { return Paths::Instance().IS_DEV(); },
            [](bool isDev) { Paths::Instance().set_IS_DEV(isDev); })
        .HC_MEMBERS(Paths, AB_MANIFEST_NAME)
        .HC_GETTERS(Paths, AB_ROOT_DIR, AB_MANIFEST_PATH)
        .HC_FUNCTIONS(Paths, GetAbName, GetAbFullPath, GetResFullPathUrl, GetBundlePath, GetResPathFromAbPath,
                      GetResName, GetResFullPath, Exists);
}

void DescribeWebPictures() {
    // The functions are inherited from CDNFileManager, but the derived class is described, because
    // it is the Singleton and the base can't be created on its own.
    ClassInfo::Describe<CDNActiveFileManager>("CDNActiveFileManager")
        .HC_GETTERS(CDNActiveFileManager, CDNFolder)
        .HC_FUNCTIONS(CDNActiveFileManager, DownLoadFile, ClearCache, LoadTexture);
    // These are free functions, so they are described as namespaces, without an object.
    // StartWWWCoroutine() isn't among them.
    ClassInfo::DescribeNamespace("CommonFunction")
        .HC_FUNCTIONS(CommonFunction, GetRoleIconAtlas, GetRoleBustAtlas, GetRoleIconName, GetRoleBustIconName);
    ClassInfo::DescribeNamespace("GameUtils").HC_FUNCTIONS(GameUtils, LoadTextureByWWW);
}

}  // namespace

void DescribeResources() {
    DescribeComponents();
    DescribeLoadManager();
    DescribePaths();
    DescribeWebPictures();
}

}  // namespace hc
