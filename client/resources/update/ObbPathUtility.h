// In a build whose store delivers most of the game as an expansion file beside the application: sees that this file is
// there and whole, before the version check may begin. A whole one begins with its own length, in four bytes with the
// highest first, and ends with a tag.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class ObbPathUtility : public Component {
public:
    bool isGooglePackage = false;  // this build has such a file
    std::string ObbName = "/main.143013.com.kelvane.pq.obb";

    // Looks at the file, and switches the component on: its next frame starts the version check, or shows a tip.
    void Check();
    bool isObbPathReady() const { return m_isReady; }
    const std::string& RawObbPath() const { return m_path; }

    void OnUpdate(const StageTime& time) override;

private:
    bool m_isReady = false;
    std::string m_path;
};

}  // namespace hc
