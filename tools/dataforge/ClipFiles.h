// Makes from the clips what the match engine reads: for each body type one file of samples (where root, hand and
// ball are) and one of speeds and key frames.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/dataforge/pose/ClipReader.h"

namespace hc {

// What the match relies on and a clip doesn't keep, in words for its author.
std::vector<std::string> FindClipFaults(const std::vector<pose::Clip>& clips);

std::string MakeClipSamples(const std::vector<pose::Clip>& clips, const pose::Body& body);
std::string MakeAnimInfo(const pose::ClipReader& reader, const pose::Body& body);

// "AnimationSampleB1", "AnimationSampleB2", "AnimInfo1" and "AnimInfo2". Throws when a clip has a fault.
void WriteClipFiles(const pose::ClipReader& reader, const std::filesystem::path& folder);

}  // namespace hc
