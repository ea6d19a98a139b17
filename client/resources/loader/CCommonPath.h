// Where bundles lie. The bundle of a resource path is "Android/<path in lower case>.ab": in the device's folder when an
// update has brought one, else among those that came with the program.
#pragma once

#include <string>
#include <string_view>

#include "base/Singleton.h"

namespace hc {

struct ResPath {
    // The device's folder, as the loaders take it.
    static std::string RLOCALPATH();
    // Of what was downloaded; ends in "/".
    static std::string PersistentDataPath();
};

}  // namespace hc

namespace Loader {

class CCommonPath : public hc::Singleton<CCommonPath> {
public:
    static constexpr const char* AB_MANIFEST_NAME = "Android";

    // Assets come from the packaged resources. Only scripts clear it; from then on they come from bundles, whoever asks
    // for them.
    bool IS_DEV() const { return m_isDev; }
    void set_IS_DEV(bool isDev);

    static std::string AB_ROOT_DIR();
    static std::string AB_MANIFEST_PATH();

    // "Prefab/GUI/Tip" and "prefab/gui/tip.ab", one from the other.
    static std::string GetAbName(std::string_view path);
    static std::string GetResPathFromAbPath(std::string_view abPath);
    // "Tip", of either.
    static std::string GetResName(std::string_view path);

    // The file of a bundle: by its name, or by the resource path.
    static std::string GetBundlePath(std::string_view name);
    static std::string GetAbFullPath(std::string_view path);
    static std::string GetResFullPathUrl(std::string_view path) { return GetAbFullPath(path); }
    // Where a downloaded one would lie; the path itself while IS_DEV is set.
    static std::string GetResFullPath(std::string_view path);
    static bool Exists(std::string_view path);
    // Whether it lies where the bundles of resource paths do.
    static bool IsBundleFile(std::string_view address);

private:
    bool m_isDev = true;
};

}  // namespace Loader
