// The folders in which the framework's scripts expect each kind of resource. Kept for code outside this repository:
// here, only tests use it.
#pragma once

#include <string>
#include <string_view>

#include "base/EnumNames.h"
#include "base/Singleton.h"

namespace hc {

// The numbers follow the order: MODEL is 0, MAX is 20 and ASMap is 21, so a loop that stops at MAX
// doesn't reach ASMap. Inserting a kind renumbers those after it.
enum class eResourceType {
    MODEL,
    SCENE,
    CONFIG,
    CONFIG_PACKAGE,
    EFFECT,
    UI,
    SOUND,
    SCRIPT,
    TEXTURE,
    ANIMATION,
    CHARACTER,
    ATLAS,
    SHADER,
    Skin_Mesh,
    Skin_Materal,
    Skin_Texture,
    Skin_Bounes,
    Skin_Animation,
    Root,
    Assets,
    MAX,
    ASMap,
};
// Repeats the enumerators, so a new kind must be added here too, and to the table in GetPath() if
// it has a folder.
HC_ENUM_NAMES(eResourceType, MODEL, SCENE, CONFIG, CONFIG_PACKAGE, EFFECT, UI, SOUND, SCRIPT, TEXTURE, ANIMATION,
              CHARACTER, ATLAS, SHADER, Skin_Mesh, Skin_Materal, Skin_Texture, Skin_Bounes, Skin_Animation, Root,
              Assets, MAX, ASMap)

struct QXAssetsPath : Singleton<QXAssetsPath> {
    using Text = std::string_view;

    QXAssetsPath();
    // Replaces the backslashes in the root path with slashes.
    void Init();

    static Text GetPath(eResourceType kind);
    std::string GetPath(Text name, eResourceType kind) const;
    // Adds neither a platform nor a name: UI gives "Assets/artwork/A_export/UI/".
    std::string GetAssetObjectName(eResourceType kind) const;
    static std::string GetFullPath(eResourceType kind) { return {}; }
    const std::string& GetRootPath() const { return mRootResourcePath; }

    std::string mCurVersionName = "CN";
    std::string mRootResourcePath;
    // Has no slash at its end, because the folder that follows begins with one.
    std::string mAssetsPath = "Assets/artwork/A_export";
    std::string mDownloadPath;
    // While this is empty, the paths begin with the folder's slash.
    std::string platform;

    // The folders begin and end with a slash, since GetPath() and GetAssetObjectName() put no
    // separator between the parts.
    static constexpr Text mModelFilePath = "/Model/";
    static constexpr Text mSceneFilePath = "/Scene/";
    static constexpr Text mConfigFilePath = "/Config/";
    static constexpr Text mEffectFilePath = "/Effect/";
    static constexpr Text mUIFilePath = "/UI/";
    static constexpr Text mSoundFilePath = "/Sound/";
    static constexpr Text mScriptFilePath = "/Script/";
    static constexpr Text mCharacterPath = "/Character/";
    static constexpr Text mAnimationFilePath = "/Animation/";
    // Unlike the folders above, this one is in lower case, which matters where file names are
    // case-sensitive.
    static constexpr Text mTextureFilePath = "/texture/";
    static constexpr Text mAtlasFilePath = "/atlas/";
    static constexpr Text mSkinMeshFilePath = "/SkinMesh/";
    static constexpr Text mSkinBounesFilePath = "/SkinBounes/";
    static constexpr Text mSkinMateralFilePath = "/SkinMateral/";
    static constexpr Text mSkinTextureFilePath = "/SkinTexture/";
    static constexpr Text mSkinAnimationClipFilePath = "/SkinAnimationClip/";
    static constexpr Text mASMapPath = "/As/";
    static constexpr Text mShader = "/shader/";
    static constexpr Text mZipFilePath = "assets.zip";
};

}  // namespace hc
