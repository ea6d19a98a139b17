/*
 * Adapts loading functions to Lua. Results pass through one of the two ForScript overloads, which
 * turn an Asset or a finished download into a value that scripts can use. Functions that answer
 * later wrap the script's callback in a C++ lambda, which converts the result just before it calls
 * the script.
 */
#include "client/app/DescribeLoading.h"

#include "base/Debug.h"
#include "client/resources/ResourceFunctions.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/script/LuaValue.h"
#include "stage/objects/Describe.h"
#include "stage/play/AnimatorPlan.h"
#include "stage/play/Clip.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/widgets/Atlas.h"

namespace hc {

namespace {

using Manager = ResourceLoadManager;
using Text = std::string_view;

// The kind is known only at run time, but LuaValue needs the static C++ type, so each case names
// the type for its kind.
LuaValue ForScript(const Asset& asset) {
    switch (asset.kind()) {
        case AssetKind::Template:
            return asset.As<SceneObject>();
        case AssetKind::Atlas:
            return asset.As<Atlas>();
        case AssetKind::Texture:
            return asset.As<Texture>();
        case AssetKind::Material:
            return asset.As<Material>();
        case AssetKind::Mesh:
            return asset.As<Mesh>();
        case AssetKind::AudioClip:
            return asset.As<AudioClip>();
        case AssetKind::Clip:
            return asset.As<Clip>();
        case AssetKind::AnimatorPlan:
            return asset.As<AnimatorPlan>();
        case AssetKind::TextAsset:
            return asset.As<TextAsset>();
        // Ends in nil, as does a kind without a case. Without a default case, compilers can warn
        // when a new AssetKind isn't handled here.
        case AssetKind::Any:
            break;
    }
    return nullptr;
}

// Reads the keys 0 to #tags - 1, and so never the last element. Keys without a value are skipped.
void UnloadTags(Manager& manager, const LuaTable& tags, bool async) {
    // Only a nil table is an error. An empty one still reaches the manager, with an empty list.
    if (!tags) return Debug::LogError("UnloadResource with Null Lua Table!");
    std::vector<ResourceTag> list;
    for (int32_t key = 0; key < tags.length(); ++key) {
        if (const LuaValue tag = tags[key]; !tag.isNil()) list.push_back(tag.As<ResourceTag>());
    }
    manager.UnloadUnusedAssetsTagList(list, async, {});
}

// Returns what a script gets for a download: the texture, or a table with the bundle's assets by name. Scripts don't
// get the bundle itself, since it is freed after the callback.
LuaValue ForScript(const CommonFunction::Fetched& fetched) {
    // A bundle takes precedence: the texture is returned only if there is no bundle.
    if (!fetched.bundle) return fetched.texture;
    std::map<std::string, LuaValue> assets;
    // If two assets share a name, emplace keeps the first. An asset of a kind that ForScript
    // doesn't convert is entered as nil.
    for (const Asset& asset : fetched.bundle->LoadAllAssets()) assets.emplace(asset.name(), ForScript(asset));
    return assets;
}

void Fetch(Component* component, std::string url, const LuaFunction& callback, int objectType) {
    // Captures the callback by value, since a reference to the parameter would dangle if the
    // answer came after Fetch had returned.
    const auto answer = [callback](const CommonFunction::Fetched& fetched) { callback.Call(ForScript(fetched)); };
    CommonFunction::StartWWWCoroutine(component, std::move(url), answer, objectType);
}

}  // namespace

void DescribeLoading() {
    ClassInfo::Extend<Manager>()
        .Function("GetResources",
                  [](Manager& manager, Text vPath, bool save, ResourceTag tag) {
                      return ForScript(manager.GetResources(vPath, save, tag));
                  },
                  {"vPath", "save=true", "tag=etDefault"})
        .Function("GetResources",
                  [](Manager& manager, Text vPath, const LuaValue& type, bool save, ResourceTag tag) {
                      // The type that the script passes doesn't narrow the search. Any kind is
                      // accepted, and ForScript picks the class by what was loaded.
                      return ForScript(manager.GetResources(vPath, AssetKind::Any, save, tag));
                  })
        .Function("LoadCharacter",
                  [](Manager& manager, Text vName, const LuaFunction& callback, ResourceTag tag) {
                      const auto answer = [callback](const Asset& asset) {
                          // The script's callback gets nil as its first argument and the asset as
                          // its second.
                          callback.Call(LuaValue(), ForScript(asset));
                      };
                      manager.LoadCharacter(vName, answer, tag);
                  })
        .Function<&UnloadTags>("UnLoadResource");
    ClassInfo::DescribeNamespace("CommonFunction").Function<&Fetch>("StartWWWCoroutine");
}

}  // namespace hc
