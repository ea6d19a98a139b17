// The keyring of a Linux desktop. Each data folder has entries of its own there, so two installations don't share a
// login.
#pragma once

#include "client/platform/Credentials.h"

namespace hc {

class DesktopKeyring : public IKeyring {
public:
    std::optional<std::string> Read(const std::string& key) override;
    void Write(const std::string& key, const std::string& secret) override;
};

}  // namespace hc
