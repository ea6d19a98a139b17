// Writes the clips in the formats that the match engine reads. Each body type has one file of samples (the positions of
// root, hand and ball), and one of speeds and marks (see pose::Mark).
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/dataforge/pose/ClipReader.h"

namespace hc {

// Returns a message to the author for each rule of the match that a clip breaks.
std::vector<std::string> FindClipFaults(const std::vector<pose::Clip>& clips);

std::string MakeClipSamples(const std::vector<pose::Clip>& clips, const pose::Body& body);
std::string MakeAnimInfo(const pose::ClipReader& reader, const pose::Body& body);

// Writes "AnimationSampleB1.bytes", "AnimationSampleB2.bytes", "AnimInfo1.xml" and "AnimInfo2.xml". Throws FormatError
// if a clip breaks a rule of the match, or if a speed is missing.
void WriteClipFiles(const pose::ClipReader& reader, const std::filesystem::path& folder);

}  // namespace hc
