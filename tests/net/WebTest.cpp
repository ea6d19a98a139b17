// Tests HTTP, FTP uploads and the look-up of host addresses, with small servers on this machine.
#include <gtest/gtest.h>
#include <netinet/tcp.h>
#include <zlib.h>

#include <array>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <mutex>
#include <thread>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "client/net/FtpHelper.h"
#include "client/net/HttpHelper.h"
#include "client/net/IPV6Helper.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "client/net/sockets/SystemNetwork.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/net/Eventually.h"
#include "tests/net/LineServer.h"

namespace hc {
namespace {

// Takes a copy because zlib's `next_in` is commonly a pointer to non-const bytes.
std::string Gzip(std::string text) {
    // The 100 extra bytes hold the gzip header and trailer, even if the text hardly shrinks. A
    // single call of deflate must finish, since there is no loop to provide more room.
    std::string packed(text.size() + 100, '\0');
    z_stream stream{};
    // Adding 16 to the window bits makes zlib write a gzip header and trailer instead of its own.
    deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, 16 + MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
    stream.next_in = reinterpret_cast<Bytef*>(text.data());
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    EXPECT_EQ(deflate(&stream, Z_FINISH), Z_STREAM_END);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

// The server answers each GET request with the content for its path, and closes the connection.
class HttpTest : public testing::Test {
protected:
    // Waits until the request has ended, so tests can read the error and the content straight
    // away.
    std::shared_ptr<HttpHelper::AsyncOp> Get(const std::string& path, bool isText) {
        const std::string url = Format("http://127.0.0.1:{0}/{1}", server.port(), path);
        auto op = isText ? http.GetResponseAsync(url) : http.GetResponseBufferAsync(url);
        EXPECT_TRUE(Eventually([&] { return op->IsCompleted.load(); }));
        return op;
    }

    // Gets a body that the server marks with this "Content-Encoding".
    std::shared_ptr<HttpHelper::AsyncOp> GetEncoded(const std::string& encoding, const std::string& body, bool isText) {
        {
            // The lock must be released before Get is called. The server's thread takes the same
            // lock to answer, so Get would otherwise wait for a reply that can't be sent.
            const std::scoped_lock lock(encodedMutex);
            encoded = Format("HTTP/1.1 200 OK\r\nContent-Encoding: {0}\r\n\r\n", encoding) + body;
        }
        return Get("encoded", isText);
    }

    // This and the other members that the server's function uses are declared before `server`, so
    // they outlive it.
    std::mutex encodedMutex;
    std::string encoded;
    std::atomic<int> redirects = 0;
    std::atomic<bool> isAsked = false;
    std::atomic<bool> hasGivenUp = false;
    LineServer server{[this](const std::string& line, const LineServer::Reply& reply) {
        if (line.starts_with("GET ")) isAsked = true;
        if (line.starts_with("GET /round ")) {
            ++redirects;
            // Leads back to the same path, so only a limit in the client ends the chain.
            reply("HTTP/1.1 302 Found\r\nLocation: /round\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
        }
        if (line.starts_with("GET /moved ")) {
            reply("HTTP/1.1 302 Found\r\nLocation: /text\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
        }
        if (line.starts_with("GET /text ")) reply("HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\n球场");
        if (line.starts_with("GET /encoded ")) {
            const std::scoped_lock lock(encodedMutex);
            // There is no Content-Length, so the end of the connection marks the end of the body.
            reply(encoded);
        }
        if (line.starts_with("GET /old ")) reply("HTTP/1.1 200 OK\r\nContent-Encoding: gb2312\r\n\r\n\xC7\xF2\xB3\xA1");
        if (line.starts_with("GET /odd ")) reply("HTTP/1.1 200 OK\r\nContent-Encoding: klingon\r\n\r\nnuqneH");
        // Promises six bytes but sends three, like a download that breaks off.
        if (line.starts_with("GET /half ")) reply("HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\nhal");
        if (line.starts_with("GET /gone ")) reply("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone");
        if (line.starts_with("GET /drip ")) {
            reply("HTTP/1.1 200 OK\r\nContent-Length: 1000000\r\n\r\n");
            // One byte every 50 ms would take almost 14 hours for the million promised. The
            // connection is never silent for long, so a limit on silence alone wouldn't end it.
            for (; !hasGivenUp; std::this_thread::sleep_for(std::chrono::milliseconds(50))) reply(".");
        }
        if (line.starts_with("GET http://far.example/ ")) reply("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nafar");
        // True keeps the connection open: for header lines, and for /never, which gets no answer.
        // After any other GET the connection is closed.
        return !line.starts_with("GET ") || line.starts_with("GET /never ");
    }};
    // Declared after `server`, so the client is destroyed first, while the server still exists.
    HttpHelper http;
};

TEST_F(HttpTest, TextsArriveInUtf8AndFailuresSayWhy) {
    EXPECT_EQ(Get("text", true)->Content, "球场");
    EXPECT_EQ(Get("old", true)->Content, "球场");
    // An unknown encoding, a body that is too short and the status 404 must all give an error, and
    // no partial text.
    for (const char* path : {"odd", "half", "gone"}) {
        const auto op = Get(path, true);
        EXPECT_NE(op->Error, "") << path;
        EXPECT_EQ(op->Content, "") << path;
    }
    const auto bytes = Get("text", false);
    EXPECT_EQ(bytes->Error, "");
    EXPECT_EQ(bytes->Buffer, "球场");
    const auto half = Get("half", false);
    EXPECT_NE(half->Error, "");  // otherwise a broken download would be stored as a good one
    // Unlike a text, a buffer keeps what has arrived, so callers must look at Error before they
    // use it.
    EXPECT_EQ(half->Buffer, "hal");
}

// The client never asks for gzip, but some web caches send everybody what a browser has asked for.
TEST_F(HttpTest, AnswersPackedByGzipAreUnpacked) {
    const std::string packed = Gzip("球场");
    // The cases are a plain answer, two gzip streams in a row under a name in capitals, an empty
    // body, and a body that isn't packed in spite of its header.
    for (const auto& [encoding, body, content] : {std::array<std::string, 3>{"gzip", packed, "球场"},
                                                  {"X-GZIP", packed + packed, "球场球场"},
                                                  {"gzip", "", ""},
                                                  {"gzip", "unpacked by a proxy", "unpacked by a proxy"}}) {
        const auto text = GetEncoded(encoding, body, true);
        EXPECT_EQ(text->Error, "");
        EXPECT_EQ(text->Content, content);
        const auto bytes = GetEncoded(encoding, body, false);
        EXPECT_EQ(bytes->Error, "");
        EXPECT_EQ(bytes->Buffer, content);
    }
    // The limit applies to the unpacked length. Packed, this answer is tiny, so checking only the
    // bytes received wouldn't stop it.
    const std::string tooLong = Gzip(std::string(HttpHelper::kLongestAnswer + 1, 'x'));
    // The first body lacks the last byte of its trailer, and the second has a stray byte after it.
    for (const std::string& body : {packed.substr(0, packed.size() - 1), packed + "?", tooLong}) {
        EXPECT_NE(GetEncoded("gzip", body, true)->Error, "");
        EXPECT_NE(GetEncoded("gzip", body, false)->Error, "");
    }
}

// Otherwise a JSON parser would refuse the whole text.
TEST_F(HttpTest, InvalidBytesAreReplacedInTextsOnly) {
    // 0xFC can't occur in UTF-8 and becomes one U+FFFD. A byte order mark at the start is kept. A
    // character cut after two of its three bytes gives one U+FFFD for each byte, and in GB2312
    // decoding goes on after the bad byte.
    const std::array<std::string, 3> cases[] = {{"", "M\xFCnchen", "M\uFFFDnchen"},
                                                {"", "\uFEFFM\xFCnchen", "\uFEFFM\uFFFDnchen"},
                                                {"utf-8", "球\xE5\x9C", "球\uFFFD\uFFFD"},
                                                {"gb2312", "\xC7\xF2\xFF\xB3\xA1", "球\uFFFD场"}};
    for (const auto& [encoding, body, text] : cases) {
        EXPECT_EQ(GetEncoded(encoding, body, true)->Content, text);
        EXPECT_EQ(GetEncoded(encoding, body, false)->Buffer, body);
    }
}

TEST_F(HttpTest, CloseDoesntWaitForASilentServer) {
    const auto op = http.GetResponseAsync(Format("http://127.0.0.1:{0}/never", server.port()));
    // Without this wait, Close might come before the request has reached the server, and the test
    // would miss the case of a server that stays silent.
    ASSERT_TRUE(Eventually([&] { return isAsked.load(); }));
    EXPECT_FALSE(op->IsCompleted);
    http.Close();
    // Checked without waiting: Close may return only when the request has been completed, here
    // with an error.
    EXPECT_TRUE(op->IsCompleted);
    EXPECT_NE(op->Error.find("aborted"), std::string::npos) << op->Error;
}

TEST_F(HttpTest, RedirectsAreFollowedButNotForEver) {
    EXPECT_EQ(Get("moved", true)->Content, "球场");
    EXPECT_NE(Get("round", true)->Error, "");
    EXPECT_LT(redirects, 20);
}

TEST_F(HttpTest, ProxyIsUsedOnlyForOtherMachines) {
    // The test's server is also the proxy. Requests to a proxy contain the whole address.
    const auto get = [&](const std::string& url) {
        // The body may come in several pieces, so they are joined. Get returns when the request is
        // over, which makes the reference to `body` valid throughout.
        std::string body;
        SystemNetwork().Get({.url = url, .onBody = [&](std::string_view bytes) { body += bytes; }});
        return body;
    };
    setenv("http_proxy", Format("http://127.0.0.1:{0}", server.port()).c_str(), 1);
    for (const char* here : {"127.0.0.1", "localhost"}) {
        EXPECT_EQ(get(Format("http://{0}:{1}/text", here, server.port())), "球场") << here;
    }
    EXPECT_EQ(get("http://far.example/"), "afar");
    // The variable belongs to the whole process, so later tests would use the proxy too if it
    // stayed.
    unsetenv("http_proxy");
}

TEST_F(HttpTest, RequestToSilentServerTimesOut) {
    SystemNetwork impatient(std::chrono::seconds(1));
    EXPECT_THROW(impatient.Get({.url = Format("http://127.0.0.1:{0}/never", server.port())}), Error);
}

TEST_F(HttpTest, TextThatArrivesTooSlowlyFails) {
    http.secondsForText = std::chrono::seconds(1);
    EXPECT_NE(Get("drip", true)->Error, "");
    // Ends the server's loop for /drip, which would otherwise run on while the server is being
    // destroyed.
    hasGivenUp = true;
}

// Some VPNs drop longer packets without notice.
TEST(SystemNetwork, ServersAreAskedForPacketsOfAtMost1280Bytes) {
    const Listener4 listener;
    const auto expectShortSegments = [&](const char* connection) {
        // Closed at the end of this function, so the web request below isn't left with a silent
        // server.
        const FileHandle client = listener.Accept();
        int longest = 0;
        socklen_t size = sizeof(longest);
        getsockopt(client.get(), IPPROTO_TCP, TCP_MAXSEG, &longest, &size);
        // An IPv6 header of 40 bytes and a TCP header of 20 leave 1220 of the 1280. Packets on the
        // loopback device may be much longer by default, so a missing limit shows.
        EXPECT_LE(longest, 1280 - 60) << connection;
    };
    const auto stream = SystemNetwork().Connect("127.0.0.1", listener.port(), AF_INET);
    stream->Advance();
    expectShortSegments("stream");
    HttpHelper http;
    http.GetResponseAsync(Format("http://127.0.0.1:{0}/", listener.port()));
    expectShortSegments("web request");
}

// An FTP server that can store one file.
class FtpTest : public testing::Test {
protected:
    // First carries out what the command changes, then looks up the reply. Returning false hangs
    // up without a reply.
    bool Answer(const std::string& line, const LineServer::Reply& reply) {
        // Four characters include the space in "CWD ", while "PWD" has only three. An empty line
        // stands for a new connection, which gets the greeting.
        const std::string command = line.substr(0, 4);
        if (command == "STOR") {
            reply("150 go on\r\n");
            // The data connection must be accepted after the 150 and read to its end before the
            // 226 is sent, since that reply confirms the whole file.
            const FileHandle upload = data.Accept();
            std::array<char, 256> buffer;
            ssize_t count = 0;
            while ((count = recv(upload.get(), buffer.data(), buffer.size(), 0)) > 0) {
                content.append(buffer.data(), static_cast<size_t>(count));
            }
            // Set only when all bytes are there. It holds the name used for the upload until RNTO
            // replaces it.
            name = line.substr(5);
        }
        // Renaming anything but the file just stored ends the connection, so the upload fails.
        if (command == "RNFR" && line.substr(5) != name) return false;
        if (command == "RNTO" && !isFull) name = line.substr(5);
        // The file is deleted by a path that includes the folder, whereas STOR, RNFR and RNTO use
        // the bare name.
        if (command == "DELE" && line.substr(5) == "traces/" + name) name = "";
        for (const auto& [asked, answer] : {std::pair<const char*, std::string>{"", "220 hello"},
                                            {"USER", "331 and the password?"},
                                            {"PASS", "230 come in"},
                                            {"PWD", "257 \"/\""},
                                            {"CWD ", "250 there"},
                                            {"EPSV", Format("229 over there (|||{0}|)", data.port())},
                                            {"TYPE", "200 as you like"},
                                            {"STOR", "226 got it"},
                                            {"RNFR", "350 and now?"},
                                            {"RNTO", isFull ? "553 no" : "250 renamed"},
                                            {"DELE", "250 deleted"}}) {
            if (command == asked) {
                reply(answer + "\r\n");
                return true;
            }
        }
        reply("502 what?\r\n");
        return true;
    }
    void Upload(const std::string& folder) {
        FtpHelper::UploadFile(file, folder, Format("127.0.0.1:{0}", server.port()), "me", "secret");
    }

    std::string name;
    std::string content;
    bool isFull = false;
    Listener4 data;
    LineServer server{[this](const std::string& line, const LineServer::Reply& reply) { return Answer(line, reply); }};
    const TemporaryFolder traces;
    const std::filesystem::path file = traces / "trace 1.txt";
};

TEST_F(FtpTest, AFileAppearsWholeOrNotAtAll) {
    WriteFile(file, "what happened");
    Upload("  ");
    // A folder name of nothing but spaces means that no file is sent, and this isn't an error.
    EXPECT_EQ(name, "");
    Upload("traces");
    EXPECT_EQ(name, "trace 1.txt");
    EXPECT_EQ(content, "what happened");

    // Makes RNTO fail after the bytes have been stored. The upload must then throw and also delete
    // the file under its first name, which empties `name`.
    isFull = true;
    EXPECT_THROW(Upload("traces"), Error);
    EXPECT_EQ(name, "");
    // The line break would turn the rest of the folder name into an FTP command of its own.
    EXPECT_THROW(Upload("traces\r\nDELE everything"), ArgumentError);
}

TEST(IPV6Helper, UsesAddressFromDeviceIfValid) {
    MemoryNetwork network;
    struct Case {
        // Made of an address, "&&" and "ipv6" or "ipv4".
        const char* answer;
        const char* address;
        int family;
        const char* real;
    };
    // Only an IPv6 answer replaces the host in getIPType. With "ipv4" the host stays as given,
    // though getRealIP returns the address. An answer that can't be split leaves the host in both,
    // with AF_INET.
    for (const Case& c : {Case{"64:ff9b::1&&ipv6", "64:ff9b::1", AF_INET6, "64:ff9b::1"},
                          {"10.0.0.1&&ipv4", "host", AF_INET, "10.0.0.1"},
                          {"nonsense", "host", AF_INET, "host"}}) {
        network.answerOfGetIPv6 = c.answer;
        const auto address = IPV6Helper::getIPType("host", "80");
        EXPECT_EQ(address.text, c.address);
        EXPECT_EQ(address.family, c.family);
        EXPECT_EQ(IPV6Helper::getRealIP("host"), c.real);
    }
}

}  // namespace
}  // namespace hc
