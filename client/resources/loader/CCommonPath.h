// The paths of bundles. The bundle of a resource path is the file "Android/<path in lower case>.ab". If an update has
// installed the bundle, the file is in the game's data folder on the device, otherwise among the bundles that came with
// the program.
#pragma once

#include <string>
#include <string_view>

#include "base/Singleton.h"

namespace hc {

struct ResPath {
    // Returns the game's data folder on the device, without a separator at the end.
    static std::string RLOCALPATH();
    // Returns the folder for downloaded files, which ends in "/".
    static std::string PersistentDataPath();
};

}  // namespace hc

namespace Loader {

class CCommonPath : public hc::Singleton<CCommonPath> {
public:
    static constexpr const char* AB_MANIFEST_NAME = "Android";

    // While this is set, assets come from the packaged resources. Only scripts clear it. From then on, an asset comes
    // from its bundle, or from the packaged resources if it has no bundle, whether native code or a script loads it.
    bool IS_DEV() const { return m_isDev; }
    void set_IS_DEV(bool isDev);

    static std::string AB_ROOT_DIR();
    static std::string AB_MANIFEST_PATH();

    // GetAbName() converts "Prefab/GUI/Tip" to "prefab/gui/tip.ab". GetResPathFromAbPath() removes the extension again.
    static std::string GetAbName(std::string_view path);
    static std::string GetResPathFromAbPath(std::string_view abPath);
    // Returns "Tip" for "Prefab/GUI/Tip" or "Prefab/GUI/Tip.ab".
    static std::string GetResName(std::string_view path);

    // These return the path of a bundle's file. GetBundlePath() takes the bundle's name ("prefab/gui/tip.ab"), the
    // others take the resource path ("Prefab/GUI/Tip").
    static std::string GetBundlePath(std::string_view name);
    static std::string GetAbFullPath(std::string_view path);
    static std::string GetResFullPathUrl(std::string_view path) { return GetAbFullPath(path); }
    // Returns where an update would install the bundle of `path`, or `path` itself while IS_DEV is set.
    static std::string GetResFullPath(std::string_view path);
    static bool Exists(std::string_view path);
    // Whether the file is in the folder of downloaded bundles, or in that of the bundles that came with the program.
    static bool IsBundleFile(std::string_view address);

private:
    bool m_isDev = true;
};

}  // namespace Loader
