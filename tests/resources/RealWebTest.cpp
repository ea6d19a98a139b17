// Tests downloads through the machine's own network, from servers on this machine.
#include <microhttpd.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <array>
#include <cstdlib>
#include <thread>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/net/sockets/SystemNetwork.h"
#include "client/resources/update/Downloader.h"
#include "client/resources/update/VersionUpdateManager.h"
#include "standin/WebServer.h"
#include "tests/net/LineServer.h"
#include "tests/resources/ResourcesTest.h"
#include "tools/dataforge/bundles/UpdateForge.h"

namespace hc {
namespace {

namespace fs = std::filesystem;

// Makes a C library's free function part of the type, so no function pointer has to be stored.
// Owned<X509, X509_free> calls X509_free on destruction, unless it holds null.
template <auto release>
struct Releaser {
    void operator()(auto* held) const { release(held); }
};
template <class T, auto release>
using Owned = std::unique_ptr<T, Releaser<release>>;

// Writes a self-signed certificate for this address, and its key.
void WriteCertificate(const fs::path& file, const fs::path& keyFile, const std::string& address) {
    const Owned<EVP_PKEY, EVP_PKEY_free> key(EVP_PKEY_Q_keygen(nullptr, nullptr, "EC", "P-256"));
    const Owned<X509, X509_free> certificate(X509_new());
    X509* const paper = certificate.get();
    X509_set_version(paper, X509_VERSION_3);
    X509_gmtime_adj(X509_getm_notBefore(paper), -60);
    X509_gmtime_adj(X509_getm_notAfter(paper), 3600);
    X509_set_pubkey(paper, key.get());
    X509_NAME* const name = X509_get_subject_name(paper);
    X509_NAME_add_entry_by_txt(name, "O", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Harbour"), -1, -1, 0);
    // Issuer and subject are the same name, since the certificate is signed with its own key. A
    // client can accept it only if this very certificate is in its trust file.
    X509_set_issuer_name(paper, name);
    const Owned<X509_EXTENSION, X509_EXTENSION_free> names(
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("IP:" + address).c_str()));
    X509_add_ext(paper, names.get(), -1);
    // The signature covers all that was set above, so this has to come last.
    X509_sign(paper, key.get(), EVP_sha256());
    // Each temporary BIO lives until the end of its statement, then closes the file. So both files
    // are complete when the function returns.
    PEM_write_bio_X509(Owned<BIO, BIO_free>(BIO_new_file(file.c_str(), "w")).get(), paper);
    PEM_write_bio_PrivateKey(Owned<BIO, BIO_free>(BIO_new_file(keyFile.c_str(), "w")).get(), key.get(), nullptr,
                             nullptr, 0, nullptr, nullptr);
}

// Offers one published update over TLS. A test calls Serve() first, since it writes the
// certificate, starts the server and tells the client the addresses. An environment variable
// decides whether the client accepts the certificate, and the destructor restores it.
class Https : public ResourcesTest {
protected:
    Https() {
        PublishUpdate(MakeUpdateArchive({}, {{"news.ab", "good news"}}), 1, site / "updates");
        options.updates = site / "updates";
        options.port = 0;
        options.certificate = site / "certificate.pem";
        options.key = site / "key.pem";
    }
    ~Https() override { usual.empty() ? unsetenv(kTrusted) : setenv(kTrusted, usual.c_str(), 1); }

    // The old server stops before its certificate files are overwritten, and the new one starts
    // after they are written. The addresses come last, as they contain the port that the system
    // has picked.
    void Serve(const std::string& certifiedAddress, bool isTrusted) {
        server.reset();
        WriteCertificate(options.certificate, options.key, certifiedAddress);
        server.emplace(options, 0);
        isTrusted ? setenv(kTrusted, options.certificate.c_str(), 1) : unsetenv(kTrusted);
        GlobalConst::Instance().InitUrl(Format("{0}/resourcelist\n{0}/serverlist\n{0}/serverinfo", server->origin()));
    }
    // Checks for an update, and returns the first step for the update screen.
    UpdateStep Check() {
        Scheduler::Instance().StartRoutine(VersionUpdateManager::Instance().CheckUpdateInfo());
        RunFor(0.5);
        return VersionUpdateManager::Instance().GetUpdateStepList().at(0);
    }

    // OpenSSL reads the certificates that it accepts from the file that this variable names.
    static constexpr const char* kTrusted = "SSL_CERT_FILE";
    // An unset variable is kept as an empty string, since getenv returns null for it and a string
    // can't be made from null.
    const std::string usual = getenv(kTrusted) ? getenv(kTrusted) : "";
    TemporaryFolder site;
    standin::Options options;
    // Declared last and so destroyed first: the server stops before its folder is deleted.
    std::optional<standin::WebServer> server;
};

TEST_F(Https, AnUpdateComesFromAServerWithATrustedCertificate) {
    Serve("127.0.0.1", true);
    ASSERT_TRUE(server->origin().starts_with("https://"));
    ASSERT_EQ(Check().Step, UpdateStepType::DownLoad) << Errors();
    VersionUpdateManager::Instance().DownLoadRes();
    RunFor(2);
    EXPECT_EQ(ReadFile(home / "Android/news.ab"), "good news");
    EXPECT_EQ(Errors(), "");
}

TEST_F(Https, UpdateIsRefusedIfCertificateIsUntrustedOrForOtherHost) {
    // First a certificate for the right address that the client doesn't know, then a known one for
    // another address. Either alone has to stop the update.
    for (const auto& [address, isTrusted] : {std::pair{"127.0.0.1", false}, {"192.0.2.1", true}}) {
        Serve(address, isTrusted);
        EXPECT_EQ(Check().Parameter, TipsMessage::VersionUpdateFaildNetWorkError);
        EXPECT_FALSE(VersionUpdateManager::Instance().IsHaveResNeedLoad());
        EXPECT_MENTIONS(log.Take().back(), "certificate");
    }
}

TEST_F(Https, DownloadCreatesFolderAndFailureKeepsExistingFile) {
    Serve("127.0.0.1", true);
    const fs::path file = home / "new/folder/archive.zip";
    EXPECT_TRUE(DownLoadManager::LoadFile(server->origin() + "/updates/1/1/Android.zip", file));
    // The second download fails on the same target, which has to keep the bytes of the first.
    EXPECT_FALSE(DownLoadManager::LoadFile(server->origin() + "/missing", file));
    EXPECT_MENTIONS(Errors(), "/missing");
    EXPECT_EQ(ReadFile(file), ReadFile(site / "updates/1/Android.zip").value());
}

TEST_F(Https, ABrokenDownloadGoesOnWhereItEnded) {
    // Each line is its own offset (0, 2, 4, 6, 8, 10, 13 and so on), so a piece joined at the
    // wrong place doesn't match.
    std::string content;
    while (content.size() < 3'000'000) content += Format("{0}\n", content.size());
    WriteFile(site / "updates/7/Android.zip", content);
    Serve("127.0.0.1", true);
    const standin::Options withoutCertificate{.updates = options.updates, .port = 0};
    const standin::WebServer plain(withoutCertificate, 0);
    for (const std::string& origin : {server->origin(), plain.origin()}) {
        const auto downloadAfter = [&](const std::string& part) {
            WriteFile(home / "Android.zip.tmp", part);
            EXPECT_TRUE(Downloader(origin + "/updates/Android/7/Android.zip", home.path()).Download()) << Errors();
            const std::string file = ReadFile(home / "Android.zip").value_or("");
            fs::remove(home / "Android.zip");
            return file;
        };
        const std::string part(1'000'000, '-');
        // The dashes prove that the part was kept and the rest fetched from byte 1,000,000 on. In
        // the next line the leftover is longer than the file, and no dash may remain.
        EXPECT_TRUE(downloadAfter(part) == part + content.substr(part.size())) << origin;
        EXPECT_TRUE(downloadAfter(content + part) == content) << origin;
    }
}

// Apache and Caddy refuse a client whose only protocol is "http/1.0".
TEST_F(Https, ADownloadDoesntOfferHttp10InTheHandshake) {
    const Listener4 listener;
    // Download() blocks during the handshake, so it needs its own thread. Nobody answers it:
    // closing `client` at the end of the block makes it fail, and otherwise the join could wait
    // forever.
    std::thread download(
        [&] { Downloader(Format("https://127.0.0.1:{0}/Android.zip", listener.port()), home.path()).Download(); });
    std::array<unsigned char, 5> header{};  // type, version and length of the first message
    std::string hello;
    {
        const FileHandle client = listener.Accept();
        recv(client.get(), header.data(), header.size(), MSG_WAITALL);
        // The length has its high byte first: 2 and 0 mean 512 bytes.
        hello.resize(header[3] * 256 + header[4]);
        recv(client.get(), hello.data(), hello.size(), MSG_WAITALL);
    }
    download.join();
    constexpr int kHandshake = 22;
    EXPECT_EQ(header[0], kHandshake);
    // The offered protocols stand unencrypted in the client's first message, so a plain search
    // finds them.
    EXPECT_EQ(hello.find("http/1.0"), hello.npos);
}

TEST_F(Https, ARedirectNeverLeadsToPlainHttp) {
    Serve("127.0.0.1", true);
    const standin::Options usualOptions{.port = 0};
    const standin::WebServer plain(usualOptions, 0);
    using Signs = std::map<std::string, std::string>;
    Signs signs = {{"/safe", server->origin() + "/serverinfo"}, {"/plain", plain.origin() + "/serverinfo"}};
    const auto sendOn = [](void* all, MHD_Connection* line, const char* path, auto...) {
        const Owned<MHD_Response, MHD_destroy_response> answer(
            MHD_create_response_from_buffer(0, nullptr, MHD_RESPMEM_PERSISTENT));
        MHD_add_response_header(answer.get(), "Location", static_cast<Signs*>(all)->at(path).c_str());
        return MHD_queue_response(line, MHD_HTTP_FOUND, answer.get());
    };
    // A certificate names no port, so the signpost can use the one from Serve(). The client
    // accepts it there too, which "/safe" proves, so the failure of "/plain" is due to its target.
    const std::string certificate = ReadFile(options.certificate).value(), key = ReadFile(options.key).value();
    FileHandle listener = OpenAt("127.0.0.1", 0, SOCK_STREAM);
    const std::string origin = Format("https://127.0.0.1:{0}", PortOf(listener));
    const Owned<MHD_Daemon, MHD_stop_daemon> signpost(
        MHD_start_daemon(MHD_USE_TLS | MHD_USE_AUTO_INTERNAL_THREAD, 0, nullptr, nullptr, sendOn, &signs,
                         MHD_OPTION_LISTEN_SOCKET, listener.Release(), MHD_OPTION_HTTPS_MEM_CERT, certificate.c_str(),
                         MHD_OPTION_HTTPS_MEM_KEY, key.c_str(), MHD_OPTION_END));

    EXPECT_NO_THROW(Network::Current().Get({.url = origin + "/safe"}));
    EXPECT_THROW(Network::Current().Get({.url = origin + "/plain"}), Error);
}

// An FTP server with one file. For the transfer, the server connects to the client (active mode).
class Ftp : public ResourcesTest {
protected:
    // Handles one line of the control connection; the empty line stands for the greeting. RETR is
    // answered in three steps: 150, the data, then 226 from the table.
    bool Answer(const std::string& line, const LineServer::Reply& reply) {
        const std::string command = line.substr(0, 4);
        const bool isAboutFile = command == "SIZE" || command == "RETR";
        if (command == "EPRT") clientPort = ParseStrict<uint16_t>(Split(line, '|').at(3));
        if (command == "REST") from = ParseStrict<size_t>(line.substr(5));
        if (isAboutFile && line.substr(5) != "big.zip") return reply("550 no such file\r\n"), true;
        if (command == "RETR") SendFile(reply);
        const std::map<std::string, std::string> answers = {
            {"", "220 hello"},           {"USER", "230 come in"},     {"PWD", "257 \"/\""},
            {"EPRT", "200 I will call"}, {"TYPE", "200 as you like"}, {"SIZE", Format("213 {0}", content.size())},
            {"REST", "350 from there"},  {"RETR", "226 that was it"}};
        reply((answers.contains(command) ? answers.at(command) : "502 what?") + "\r\n");
        return true;
    }
    void SendFile(const LineServer::Reply& reply) {
        reply("150 here it comes\r\n");
        // Closing this connection on return tells the client that the data has ended, so it has to
        // happen before 226 is sent.
        const FileHandle data(socket(AF_INET, SOCK_STREAM, 0));
        const auto client = *KcpLink::Endpoint::Parse("127.0.0.1", clientPort);
        // The offset from REST counts for one transfer only, so it goes back to 0 here.
        const std::string bytes = content.substr(std::exchange(from, 0), mostBytes);
        if (connect(data.get(), client.address(), client.size()) == 0)
            send(data.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
    }
    bool Download(const char* name) {
        Downloader downloader(Format("ftp://127.0.0.1:{0}/{1}", server.port(), name), home.path());
        downloader.onDownLoadPeracent = [this](int64_t have, int64_t total) {
            progress = Format("{0}/{1}", have, total);
        };
        downloader.onDownFinished = [this](const std::string&) { ++finishes; };
        return downloader.FtpDownLoad();
    }

    // Ten bytes with "\r\n" and a lone "\r", which a transfer in text mode could alter.
    const std::string content = "PK\r\n45\r789";
    std::atomic<size_t> mostBytes = SIZE_MAX;
    uint16_t clientPort = 0;
    size_t from = 0;
    std::string progress;
    int finishes = 0;
    // Declared last, so the members that Answer() uses exist before the first line arrives and
    // outlive the server.
    LineServer server{[this](const std::string& line, const LineServer::Reply& reply) { return Answer(line, reply); }};
};

TEST_F(Ftp, IncompleteDownloadFailsAndNextOneResumesIt) {
    mostBytes = 6;
    EXPECT_FALSE(Download("big.zip"));
    EXPECT_EQ(progress, "6/10");
    EXPECT_FALSE(Download("none.zip"));
    EXPECT_EQ(finishes, 0);

    // The limit is still 6, which is enough for the four missing bytes. The progress counts the
    // six kept bytes too.
    EXPECT_TRUE(Download("big.zip"));
    EXPECT_EQ(progress, "10/10");
    EXPECT_EQ(finishes, 1);
    EXPECT_EQ(ReadFile(home / "big.zip"), content);
}

}  // namespace
}  // namespace hc
