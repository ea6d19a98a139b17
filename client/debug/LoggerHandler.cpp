#include "client/debug/LoggerHandler.h"

#include <filesystem>

#include "base/LocalTime.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/session/Client.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

constexpr uintmax_t kLargestFile = 200 << 20;

void Trace(LogType type, std::string_view message) {
    const GameMatch* const match = Client::Current() ? Client::Current()->mCurMatch() : nullptr;
    if (!match || !match->tracer) return;
    match->tracer->LogText(type == LogType::Exception ? TraceType::LogException : TraceType::LogError, message);
}

}  // namespace

void LoggerHandler::Init() {
    if (writer.is_open()) return;
    const std::filesystem::path file =
        GlobalConst::PersistentDataPath() / "marllog" / LocalTimeText("%Y_%m_%d_%H_%M_%S.txt");
    Debug::LogWarningFormat("日志路径:{0}", file.string());
    std::error_code failure;
    std::filesystem::create_directories(file.parent_path(), failure);
    const uintmax_t size = std::filesystem::file_size(file, failure);
    writer.open(file, !failure && size > kLargestFile ? std::ios::trunc : std::ios::app);
    if (!writer) return Debug::LogWarning("The log file can't be written.");

    writer << std::string(40, '=') << "启动时间：" << LocalTimeText("%Y-%m-%d %H:%M:%S") << std::string(35, '=') << '\n'
           << std::endl;
    LoggerCoreAdapter::AddListener(*this);
}

void LoggerHandler::CloseStreamWriter() {
    LoggerCoreAdapter::RemoveListener(*this);
    if (writer.is_open()) writer.close();
}

void LoggerHandler::OnLog(std::string_view message, std::string_view stackTrace, LogType type) {
    const bool isMainThread = ClientStatus::Instance().isMainThread();
    if (type == LogType::Error || type == LogType::Exception) {
        if (isMainThread) {
            Trace(type, message);
        } else {
            const std::lock_guard guard(m_lock);
            m_waitingErrors.emplace_back(type, message);
        }
    }
    const World* const world = isMainThread ? World::Existing() : nullptr;
    writer.clear();  // clears the error state, so that writing resumes after the disk was full
    writer << Format("[{0}][{1}][{2}] {3} \n {4} \n", type, LocalTimeOfDay(), world ? world->time().frame : 0, message,
                     stackTrace)
           << std::endl;
}

void LoggerHandler::TraceWaitingErrors() {
    const std::lock_guard guard(m_lock);
    for (const auto& [type, message] : m_waitingErrors) Trace(type, message);
    m_waitingErrors.clear();
}

}  // namespace hc
