// A libcurl handle for one transfer. Errors are thrown as exceptions.
#pragma once

#include <curl/curl.h>

#include <cstdlib>
#include <memory>
#include <string>

#include "base/Errors.h"
#include "client/net/sockets/SegmentSize.h"

namespace hc {

class CurlHandle {
public:
    CurlHandle() : m_handle(Create(), curl_easy_cleanup) {
        Set(CURLOPT_ERRORBUFFER, m_error);
        Set(CURLOPT_NOSIGNAL, 1L);  // libcurl's signals would disturb other threads
        Set(CURLOPT_NOPROXY, HostsWithoutProxy().c_str());
        Set(
            CURLOPT_SOCKOPTFUNCTION, +[](void*, curl_socket_t socket, curlsocktype) {
                LimitSegments(socket);
                return int{CURL_SOCKOPT_OK};
            });
    }
    CurlHandle(const CurlHandle&) = delete;
    CurlHandle& operator=(const CurlHandle&) = delete;

    template <class T>
    void Set(CURLoption option, T value) {
        Check(curl_easy_setopt(m_handle.get(), option, value));
    }
    void Perform() { Check(curl_easy_perform(m_handle.get())); }

    void Check(CURLcode code) const {
        if (code != CURLE_OK) throw Error(m_error[0] ? m_error : curl_easy_strerror(code));
    }

    CURL* get() const { return m_handle.get(); }

private:
    static CURL* Create() {
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);  // only once in the process
        return ready == CURLE_OK ? curl_easy_init() : nullptr;
    }

    // Returns the hosts that must be reached without a proxy: those in the environment variable `no_proxy`, this
    // machine, and the local network, where a friend may run the servers. A proxy would look for these in its own
    // network.
    static std::string HostsWithoutProxy() {
        const char* named = std::getenv("no_proxy");
        if (!named) named = std::getenv("NO_PROXY");
        const std::string others = named ? named : "";
        return others == "*" ? others
                             : others + ",localhost,127.0.0.0/8,::1,local,10.0.0.0/8,172.16.0.0/12,192.168.0.0/16";
    }

    char m_error[CURL_ERROR_SIZE] = "";
    std::unique_ptr<CURL, void (*)(CURL*)> m_handle;
};

}  // namespace hc
