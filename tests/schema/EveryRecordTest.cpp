// Tests each of the nearly thousand records, which are found by their descriptions.
#include <gtest/gtest.h>

#include <random>
#include <string>
#include <vector>

#include "base/Errors.h"
#include "schema/codec/Codec.h"
#include "schema/codec/RecordInfo.h"
#include "schema/config/ConfigRecords.h"
#include "schema/msg/MsgRecords.h"
#include "tests/base/Seed.h"
#include "tests/schema/RecordFiller.h"

namespace hc {
namespace {

std::vector<const RecordInfo*> AllRecords() {
    std::vector<const RecordInfo*> all(MsgRecords().begin(), MsgRecords().end());
    all.insert(all.end(), ConfigRecords().begin(), ConfigRecords().end());
    return all;
}

std::string FilledBody(const RecordInfo& info, uint32_t seed) {
    const AnyRecord record = info.Create();
    RecordFiller(seed).Fill(info, record.get());
    std::string body;
    EncodeRecord(info, record.get(), body);
    return body;
}

// Decodes a body, and returns the encoded record; nullopt if the body can't be decoded.
std::optional<std::string> RoundTrip(const RecordInfo& info, std::string_view body) {
    const AnyRecord record = info.Create();
    try {
        DecodeRecord(info, record.get(), body);
    } catch (const FormatError&) {
        return std::nullopt;
    }
    std::string again;
    try {
        EncodeRecord(info, record.get(), again);
    } catch (const ArgumentError&) {
        // The body lacked a required enumeration field, so the field is 0. The record can't be encoded, because the
        // enumeration has no enumerator with this value.
    }
    return again;
}

TEST(EveryRecord, GivesTheSameBytesAfterDecoding) {
    EXPECT_GE(MsgRecords().size(), 789u);
    EXPECT_GE(ConfigRecords().size(), 161u);
    for (const RecordInfo* info : AllRecords()) {
        const std::string body = FilledBody(*info, 1);
        EXPECT_EQ(RoundTrip(*info, body), body) << info->name;
    }
}

TEST(EveryRecord, SurvivesBrokenBodies) {
    std::mt19937 random(FirstSeed());
    for (const RecordInfo* info : AllRecords()) {
        const std::string body = FilledBody(*info, 2).substr(0, 4096);
        if (body.empty()) continue;
        for (int i = 0; i < 20; ++i) {
            RoundTrip(*info, std::string_view(body).substr(0, random() % body.size()));
            std::string broken = body;
            for (int changes = 1 + i % 4; changes > 0; --changes) {
                broken[random() % broken.size()] = static_cast<char>(random());
            }
            RoundTrip(*info, broken);
            std::string noise(random() % 64, 0);
            for (char& byte : noise) byte = static_cast<char>(random());
            RoundTrip(*info, noise);
        }
    }
}

}  // namespace
}  // namespace hc
