/*
 * Turns short resource names into paths and then into requests. GetResPath() places a name in the
 * folder of its type, GetFullPath() puts a path under the root of a location, GetLocalUrl() adds
 * the prefix, and CreateUrlRequest() wraps the result. Exists() checks the same full path that a
 * request would use.
 */
#include "client/resources/paths/CCommonPath.h"

#include "base/Format.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/paths/CGamePath.h"

namespace GameCore::CCommonPath {

using hc::Format;

std::string GetEnginePath(std::string_view path) {
    return CGamePath::Standardize(path);
}

std::string GetResName(std::string_view resPath) {
    // Cuts at the last dot: "ui/hall.v2.png" gives "hall.v2". Without a dot, rfind() returns npos
    // and the whole name is kept.
    const std::string_view file = hc::FileNameOf(resPath);
    return std::string(file.substr(0, file.rfind('.')));
}

std::string GetSubResPath(std::string_view path) {
    // The first match counts: "x/mobile/ui/a" gives "mobile/ui/a". A path without a match, such as
    // "mobile/ui/a", is returned whole.
    const size_t folder = path.find("/mobile/");
    return std::string(folder == path.npos ? path : path.substr(folder + 1));
}

std::string GetAssetPath(std::string_view resPath) {
    return Format("Assets/gameres/{0}", resPath);
}

std::string GetResPath(EResType rt, std::string_view resName) {
    // The order must match EResType, whose value is the index. Audio is 3, so "hall" gives
    // "res/sound/hall". Scenes leave out CURRENT_RESDIR.
    constexpr const char* kPatterns[] = {"{0}/model/{1}", "{0}/effect/{1}", "{0}/character/{1}", "{0}/sound/{1}",
                                         "scenes/{1}",    "{0}/map/{1}",    "{0}/material/{1}"};
    const auto index = static_cast<size_t>(rt);
    return index < std::size(kPatterns) ? Format(kPatterns[index], CURRENT_RESDIR, resName) : std::string();
}

std::string GetFullPath(EResPos rp, std::string_view resPath) {
    hc::PackagedResources& package = hc::PackagedResources::Instance();
    switch (rp) {
        case EResPos::Local:
            return Format("{0}/gameres/{1}", package.folder().string(), resPath);
        case EResPos::Streaming:
            return Format("{0}/gamebundle/{1}", package.streamingFolder().string(), resPath);
        case EResPos::Auto:
        case EResPos::Persistent:
            return Format("{0}/gamebundle/{1}", hc::ResPath::RLOCALPATH(), resPath);
    }
    return {};
}

bool Exists(EResPos rp, std::string_view resPath) {
    return Loader::CCommonPath::Exists(GetFullPath(rp, resPath));
}

std::string PathPrefix(EResPos rp) {
    return rp == EResPos::Streaming ? "" : "file:///";
}

std::string GetLocalUrl(EResPos rp, std::string_view resPath) {
    return PathPrefix(rp) + GetFullPath(rp, resPath);
}

hc::FileRequest CreateUrlRequest(EResPos rp, std::string_view resPath) {
    return hc::FileRequest(GetLocalUrl(rp, resPath));
}

hc::FileRequest CreateCacheUrlRequest(EResPos rp, std::string_view resPath, int version) {
    return CreateUrlRequest(rp, resPath);
}

}  // namespace GameCore::CCommonPath
