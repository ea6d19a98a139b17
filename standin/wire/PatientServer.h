// A server of the web library, with an end to its patience. Alone it would read as much, and wait as long, as a client
// likes: a few dripping lines would keep everybody out, and a request without an end would fill the memory.
#pragma once

#include <httplib.h>

#include <mutex>
#include <set>
#include <string>

namespace hc::standin {

class PatientServer : public httplib::Server {
public:
    // For as many lines as may be served at the same time.
    static constexpr size_t kThreads = 16;

private:
    static constexpr size_t kMostOfOneAddress = 8;

    bool process_and_close_socket(socket_t accepted) override;
    bool Enter(const std::string& address);

    std::mutex m_lock;
    std::multiset<std::string> m_addresses;  // of those who are being served
};

}  // namespace hc::standin
