#include "client/script/qx/QXThread.h"

#include "base/Debug.h"
#include "client/script/qx/QXFunction.h"

namespace hc {

void QXThreadFunction::CallNative() const {
    if (doneDelegate) doneDelegate();
}

void QXThreadFunction::CallScripted() const {
    if (doneFunction) doneFunction->call();
}

void QXThreadFunction::call() const {
    CallNative();
    CallScripted();
}

void QXThreadData::start() {
    time = static_cast<float>(Clock::Seconds());
    try {
        thread.StartOnce("QXThread", [this] { threadCall(); });
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("QXThread error : {0}", exception.what());
    }
}

void QXThreadData::threadCall() {
    callFunction.CallNative();
    isDone.store(true, std::memory_order_release);
}

void QXThreadData::quit() {
    thread.Stop();
    callFunction.CallScripted();
    time = static_cast<float>(Clock::Seconds()) - time;
    Debug::LogWarningFormat("线程经历: {0}", time);
    doneFunction.call();
}

void QXThread::startThread(QXThreadFunction call, QXThreadFunction done) {
    mThreads.emplace_back(std::make_shared<QXThreadData>(std::move(call), std::move(done)))->start();
}

// Ends the jobs whose threads have finished. Removes each job from the list before calling quit(), because the job's
// completion function may throw an exception or start another job.
void QXThread::onUpdate(float seconds) {
    QXSystemBase::onUpdate(seconds);
    for (const std::shared_ptr<QXThreadData>& job : std::vector(mThreads)) {
        if (!job->isDone.load(std::memory_order_acquire)) continue;
        std::erase(mThreads, job);
        job->quit();
    }
}

}  // namespace hc
