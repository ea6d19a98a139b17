// Checks the expansion file, in which some stores deliver most of the game beside the application. The version check
// may only begin if this file exists and is complete. The file begins with its own length (four bytes, big-endian), and
// ends with a tag.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class ObbPathUtility : public Component {
public:
    bool isGooglePackage = false;  // whether this build has an expansion file
    std::string ObbName = "/main.143013.com.kelvane.pq.obb";

    // Checks the expansion file, and enables this component. In the next frame, the component starts the version check,
    // or shows a tip if the file is unusable.
    void Check();
    bool isObbPathReady() const { return m_isReady; }
    const std::string& RawObbPath() const { return m_path; }

    void OnUpdate(const StageTime& time) override;

private:
    bool m_isReady = false;
    std::string m_path;
};

}  // namespace hc
