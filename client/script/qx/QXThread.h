// Runs each job on its own thread, and then the job's completion on the main thread, in onUpdate(). A job must not use
// the scene or the scripts. So a job that is a script's function runs on the main thread, just before its completion.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <vector>

#include "base/StepThread.h"
#include "client/script/qx/QXContainer.h"

namespace hc {

struct QXThreadFunction {
    using QXThreadVoidDelegate = std::function<void()>;

    QXThreadFunction(QXThreadVoidDelegate native) : doneDelegate(std::move(native)) {}
    QXThreadFunction(std::shared_ptr<QXFunction> scripted) : doneFunction(std::move(scripted)) {}

    void CallNative() const;
    void CallScripted() const;
    void call() const;

    QXThreadVoidDelegate doneDelegate;
    std::shared_ptr<QXFunction> doneFunction;
};

class QXThreadData {
public:
    QXThreadData(QXThreadFunction job, QXThreadFunction done)
        : callFunction(std::move(job)), doneFunction(std::move(done)) {}

    void start();
    void quit();

    float time = 0;  // start time in seconds; after the end, the duration
    std::atomic<bool> isDone = false;

private:
    void threadCall();

    QXThreadFunction callFunction;
    QXThreadFunction doneFunction;
    StepThread thread;
};

class QXThread : public QXSystemBase {
public:
    void startThread(QXThreadFunction call, QXThreadFunction done);
    void onUpdate(float seconds) override;

private:
    std::vector<std::shared_ptr<QXThreadData>> mThreads;
};

}  // namespace hc
