// Tests LoggerNet with the machine's sockets and a real thread.
#include <gtest/gtest.h>

#include <thread>

#include "client/debug/log/LoggerNet.h"
#include "client/net/sockets/Network.h"

namespace hc {
namespace {

using namespace std::chrono_literals;

// Port 0 lets the system choose a free port, so tests can run side by side, and net.port() tells
// which one it is. The adapter is uninstalled before the member `net` is destroyed.
class LoggerNetTest : public testing::Test {
protected:
    LoggerNetTest() {
        LoggerCoreAdapter::Install(true);
        net.StartNetService(0);
    }
    ~LoggerNetTest() override { LoggerCoreAdapter::Uninstall(); }

    // Returns as soon as the attempt is decided, whether it succeeded or was refused. The caller
    // has to check the state if that matters.
    std::unique_ptr<Stream> Connect(const std::string& address = "127.0.0.1") const {
        std::unique_ptr<Stream> reader = Network::Current().Connect(address, net.port(), AF_INET);
        while (reader->Advance() == Stream::State::connecting) reader->Wait(10ms);
        return reader;
    }

    // Gives up after a minute and returns what has arrived, so a lost line fails the comparison
    // instead of hanging the test.
    static std::string ReadUpTo(Stream& reader, std::string_view end) {
        std::string text;
        for (const auto limit = Clock::Now() + 60s; !text.ends_with(end) && Clock::Now() < limit;) {
            reader.Wait(10ms);
            text += reader.Receive();
        }
        return text;
    }

    // Logs far more than the queue and the system's buffers can hold.
    static void Flood() {
        // 3000 lines of 10,000 characters are 30 MB.
        const std::string line(10'000, 'x');
        for (int i = 0; i < 3000; ++i) Debug::Log(line);
    }

    LoggerNet net;
};

TEST_F(LoggerNetTest, SlowReaderReceivesEveryLineCompletely) {
    const std::unique_ptr<Stream> reader = Connect();
    EXPECT_EQ(ReadUpTo(*reader, "\n"), Format("启动监听127.0.0.1:{0}成功\n", net.port()));

    // The reader reads nothing until the system's buffers are full, so that lines are sent in parts.
    std::string expected;
    // The queue only grows like this once the system's buffers accept no more. Stopping at half
    // its limit ensures that no line is dropped for lack of space.
    for (int i = 0; i < 1000 && net.queuedBytes() < LoggerNet::kMostQueued / 2; ++i) {
        const std::string line = Format("{0} {1}", i, std::string(100'003, static_cast<char>('a' + i % 26)));
        Debug::Log(line);
        expected += line + '\n';
        std::this_thread::sleep_for(5ms);
    }
    Debug::Log("end");
    // The long lines repeat a single letter, so "end" can't occur in them and stop the reading
    // early. Comparing inside EXPECT_TRUE keeps megabytes of text out of a failure message.
    EXPECT_TRUE(ReadUpTo(*reader, "end\n") == expected + "end\n");
}

TEST_F(LoggerNetTest, UnresponsiveOrDisconnectedReaderDoesntBlockLogging) {
    std::unique_ptr<Stream> reader = Connect();
    ReadUpTo(*reader, "\n");
    Flood();
    EXPECT_LE(net.queuedBytes(), LoggerNet::kMostQueued);
    reader.reset();
    Flood();

    reader = Connect();
    std::string heard;
    // The service may need a while to notice the lost connection and accept the new one, so this
    // tries for about a minute. The line break in front shows that the line arrived as a separate
    // one.
    for (int tries = 0; tries < 6000 && heard.find("\nstill here\n") == heard.npos; ++tries) {
        Debug::Log("still here");
        reader->Wait(10ms);
        heard += reader->Receive();
    }
    EXPECT_NE(heard.find("\nstill here\n"), heard.npos);
}

TEST_F(LoggerNetTest, ListensOnlyOnLocalhost) {
    // This is a loopback address as well, so a service listening on all addresses would accept the
    // connection on Linux.
    EXPECT_EQ(Connect("127.0.0.2")->Advance(), Stream::State::refused);
}

TEST_F(LoggerNetTest, ServiceDoesntStartIfPortIsInUse) {
    LoggerNet second;
    second.StartNetService(net.port());
    EXPECT_EQ(second.port(), 0);
}

}  // namespace
}  // namespace hc
