// A chunk is something with a name that takes part in every frame and hears the scripts' broadcasts, for as long as it
// is registered. The static functions are the registry. It shares a chunk's ownership, so make chunks with make_shared.
//
// Chunks may come and go while the registry is walked: a new one is reached in the same pass, a removed one is only
// marked, and is dropped after the next update pass.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Errors.h"
#include "base/Ref.h"

namespace hc {

class LuaValue;

// Bits of a chunk's type.
struct QXChunkType {
    static constexpr int32_t _ChunkType_Normal = 1;
    static constexpr int32_t _ChunkType_LuaInterface = 2;
    static constexpr int32_t _ChunkType_Container = 4;
    static constexpr int32_t _ChunkType_ContainerSub = 8;
    static constexpr int32_t _ChunkType_UIBase = 16;
    static constexpr int32_t _ChunkType_SystemBase = 32;
};

// Messages come from the scripts: a table with a function getMsgType, and whatever else they put there.
using IQXMessage = LuaValue;

class QXChunk : public Referable, public std::enable_shared_from_this<QXChunk> {
public:
    QXChunk() = default;
    QXChunk(const QXChunk&) = delete;
    QXChunk& operator=(const QXChunk&) = delete;

    // --- the registry
    static std::shared_ptr<QXChunk> sGetChunk(std::string_view name);
    // Made and registered if there is none. Throws ArgumentError when the name is that of a chunk of another class.
    template <class T>
    static std::shared_ptr<T> sGetChunk(const std::string& name) {
        std::shared_ptr<QXChunk> chunk = sGetChunk(name);
        if (!chunk) sRegister(name, *(chunk = std::make_shared<T>()));
        if (auto wanted = std::dynamic_pointer_cast<T>(chunk)) return wanted;
        throw ArgumentError("The chunk " + name + " is of another class.");
    }
    static bool sRegister(const std::string& name, QXChunk& chunk);
    static void sUnregister(std::string_view name);
    static void sUnregister(QXChunk& chunk) { chunk.unregister(); }
    static void sClear();

    // --- to all chunks
    // Only here an exception is logged, and the other chunks go on.
    static void sUpdate(float seconds);
    static void sLateUpdate(float seconds);
    static void sFixUpdate(float seconds);
    static void sPostLoadWorld(const std::string& world);
    static void sPostEnterWorld(const std::string& world);
    static void sPostLeaveWorld(const std::string& world);
    static void sPostClearWorldRes(const std::string& world);
    static void sPostLanguageChange();
    static void sReset();
    static void sBroadcastMessage(const IQXMessage& message);
    static void sSendMessage(std::string_view name, const IQXMessage& message);
    static void sSendMessage(QXChunk* chunk, const IQXMessage& message);

    // --- one chunk
    const std::string& getName() const { return mName; }
    int32_t getType() const { return mType; }
    bool isRemoved() const { return mIsRemoved; }
    bool isRegister() const { return !mIsRemoved; }
    void markRemove() { mIsRemoved = true; }
    bool Register(const std::string& name);
    void unregister();

    virtual void onEnterWorld(const std::string& world) {}
    virtual void onLoadWorld(const std::string& world) {}
    virtual void onLeaveWorld(const std::string& world) {}
    virtual void onClearWorldRes(const std::string& world) {}
    virtual void onLanguageChange() {}
    virtual void onUpdate(float seconds) {}
    virtual void onLateUpdate(float seconds) {}
    virtual void onFixedUpdate(float seconds) {}
    virtual bool onRegister(const std::string& name);
    virtual void onUnregister() { mIsRemoved = true; }
    virtual bool canReceiveMsg() const { return mIsCanReceiveMsg; }
    virtual void onReceiveMsg(const IQXMessage& message) {}
    virtual void deleteObject();
    virtual void onDeleted() {}
    virtual void onReset() {}

    bool mIsCanReceiveMsg = false;  // takes part in broadcasts

protected:
    std::string mName;
    int32_t mType = QXChunkType::_ChunkType_Normal;
    bool mIsRemoved = true;
};

}  // namespace hc
