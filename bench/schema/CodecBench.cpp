// Compares our codec with the classes that stock Protocol Buffers generates. It uses the two messages whose speed
// matters: every turn brings a PlayFrame, and every check for a desync encodes a CheckFrame.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <string>

#include "Stock.pb.h"
#include "schema/Namespaces.h"
#include "schema/codec/Codec.h"
#include "schema/codec/RecordInfo.h"
#include "schema/msg/MatchTurns.h"

namespace hc {
namespace {

constexpr uint32_t kPlayers = 6;

// One turn of a full match.
std::string PlayFrameBody() {
    msg::FrameInfo turn{.frame_num = 1234};
    for (uint32_t i = 0; i < kPlayers; ++i) {
        // The shift binds tighter than the `|`, so player 2 gets 7 * 256 + 2 = 1794.
        turn.inputs.push_back(7 << 8 | i);
        turn.client_states.push_back(i << 16);
    }
    return Encode(msg::PlayFrame{.frames = {turn}});
}

// Six players and one ball. The coordinates 1.5 and -3.25 have exact binary forms, so no rounding
// can make the two codecs differ.
std::string CheckFrameBody() {
    const msg::SVector3 position{.x = 1.5, .y = 0, .z = -3.25};
    msg::CheckFrame check{.frameNum = 1234, .matchState = 3, .randomState = 918273645};
    for (uint32_t i = 0; i < kPlayers; ++i) {
        check.roleDatas.push_back({.index = i, .position = position, .hori_angle = -700, .state = 12});
    }
    check.ballDatas.push_back({.index = 0, .position = position, .state = 2});
    return Encode(check);
}

// The body is encoded once, before the loop. Each pass creates and destroys a record, so the time
// includes the memory for its lists.
template <class T, std::string (*Body)()>
void DecodeOurs(benchmark::State& state) {
    const std::string body = Body();
    for (auto _ : state) {
        const T record = Decode<T>(body);
        benchmark::DoNotOptimize(&record);
    }
}

// Gets its record by decoding the body, as EncodeWithProtobuf does, so both encode the same
// content.
template <class T, std::string (*Body)()>
void EncodeOurs(benchmark::State& state) {
    const std::string body = Body();
    const T record = Decode<T>(body);
    for (auto _ : state) benchmark::DoNotOptimize(Encode(record));
}

// Creates a new message in each pass, as DecodeOurs does. A reused message would keep its memory
// and make the comparison uneven.
template <class T, std::string (*Body)()>
void DecodeWithProtobuf(benchmark::State& state) {
    const std::string body = Body();
    for (auto _ : state) {
        T message;
        benchmark::DoNotOptimize(message.ParseFromString(body));
    }
}

template <class T, std::string (*Body)()>
void EncodeWithProtobuf(benchmark::State& state) {
    const std::string body = Body();
    T message;
    // Both codecs must give exactly the same bytes, or the comparison would be between different
    // work. A mismatch ends the whole program, so no misleading times are reported.
    if (!message.ParseFromString(body) || message.SerializeAsString() != body) std::abort();
    for (auto _ : state) benchmark::DoNotOptimize(message.SerializeAsString());
}

// Each pair runs our codec and then the stock one on the same body. The stock class must describe
// the same message as ours, or the check in EncodeWithProtobuf aborts.
BENCHMARK_TEMPLATE(DecodeOurs, msg::PlayFrame, PlayFrameBody);
BENCHMARK_TEMPLATE(DecodeWithProtobuf, stock::PlayFrame, PlayFrameBody);
BENCHMARK_TEMPLATE(EncodeOurs, msg::PlayFrame, PlayFrameBody);
BENCHMARK_TEMPLATE(EncodeWithProtobuf, stock::PlayFrame, PlayFrameBody);
BENCHMARK_TEMPLATE(DecodeOurs, msg::CheckFrame, CheckFrameBody);
BENCHMARK_TEMPLATE(DecodeWithProtobuf, stock::CheckFrame, CheckFrameBody);
BENCHMARK_TEMPLATE(EncodeOurs, msg::CheckFrame, CheckFrameBody);
BENCHMARK_TEMPLATE(EncodeWithProtobuf, stock::CheckFrame, CheckFrameBody);

}  // namespace
}  // namespace hc
