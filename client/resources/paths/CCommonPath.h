// Builds the paths of the game core's resources from their type (EResType) or location (EResPos).
#pragma once

#include <string>
#include <string_view>

#include "client/resources/FileRequest.h"

namespace GameCore {

enum class EResPos { Auto, Local, Streaming, Persistent };  // Auto means Persistent
enum class EResType { Model, Effect, Character, Audio, Scene, Map, Material };

namespace CCommonPath {

inline constexpr std::string_view FILEINFO_PATH = "fileinfo.xml";
inline constexpr std::string_view DIR_RES = "res";
inline constexpr std::string_view DIR_RES_IOS = "res_ios";
inline constexpr std::string_view CURRENT_RESDIR = DIR_RES;

std::string GetEnginePath(std::string_view path);
// Returns the file name without folders and extension.
std::string GetResName(std::string_view resPath);
std::string GetSubResPath(std::string_view path);
std::string GetAssetPath(std::string_view resPath);
std::string GetResPath(EResType rt, std::string_view resName);

std::string GetFullPath(EResPos rp, std::string_view resPath);
bool Exists(EResPos rp, std::string_view resPath);

std::string PathPrefix(EResPos rp);
std::string GetLocalUrl(EResPos rp, std::string_view resPath);
inline std::string GetRemoteUrl(std::string_view resPath) {
    return {};
}
// These return a request that the caller can send. `version` has no effect, since a file on the device isn't cached.
hc::FileRequest CreateUrlRequest(EResPos rp, std::string_view resPath);
hc::FileRequest CreateCacheUrlRequest(EResPos rp, std::string_view resPath, int version);

}  // namespace CCommonPath

}  // namespace GameCore
