/*
 * Builds resource paths by joining a prefix, the folder of the resource's kind and a name.
 */
#include "client/script/qx/QXAssetsPath.h"

#include <utility>

#include "base/Format.h"
#include "base/Text.h"
#include "client/common/GlobalConst.h"

namespace hc {

QXAssetsPath::QXAssetsPath() : mDownloadPath(GlobalConst::PersistentDataPath().string()) {}

// Works on the current value only, so call it after each assignment of a root path that may have
// backslashes.
void QXAssetsPath::Init() {
    mRootResourcePath = ReplaceAll(mRootResourcePath, "\\", "/");
}

std::string_view QXAssetsPath::GetPath(eResourceType kind) {
    using enum eResourceType;
    // CONFIG, CONFIG_PACKAGE and ASMap share one folder. Root and MAX have no row, so the search
    // ends with an empty path for them.
    constexpr std::pair<eResourceType, Text> kFolders[] = {
        {MODEL, mModelFilePath},
        {SCENE, mSceneFilePath},
        {CONFIG, mConfigFilePath},
        {CONFIG_PACKAGE, mConfigFilePath},
        {ASMap, mConfigFilePath},
        {EFFECT, mEffectFilePath},
        {UI, mUIFilePath},
        {SOUND, mSoundFilePath},
        {SCRIPT, mScriptFilePath},
        {TEXTURE, mTextureFilePath},
        {ANIMATION, mAnimationFilePath},
        {CHARACTER, mCharacterPath},
        {ATLAS, mAtlasFilePath},
        {SHADER, mShader},
        {Skin_Mesh, mSkinMeshFilePath},
        {Skin_Materal, mSkinMateralFilePath},
        {Skin_Texture, mSkinTextureFilePath},
        {Skin_Bounes, mSkinBounesFilePath},
        {Skin_Animation, mSkinAnimationClipFilePath},
        {Assets, "/"},
    };
    for (const auto& [known, folder] : kFolders) {
        if (known == kind) return folder;
    }
    return {};
}

std::string QXAssetsPath::GetPath(Text name, eResourceType kind) const {
    // With the platform "Android", MODEL and "a.bytes" give "Android/Model/a.bytes", but SCRIPT
    // and "a.lua" give "/Script/a.lua". Root gives the name alone.
    const bool isOfAllPlatforms = kind == eResourceType::Root || kind == eResourceType::SCRIPT;
    return Format("{0}{1}{2}", isOfAllPlatforms ? "" : platform, GetPath(kind), name);
}

std::string QXAssetsPath::GetAssetObjectName(eResourceType kind) const {
    return Format("{0}{1}", mAssetsPath, GetPath(kind));
}

}  // namespace hc
