// Runs native functions as jobs, each on its own thread. A job must not use the scene or the scripts. So if a job is a
// script's function, it runs on the main thread instead. After a job, onUpdate() calls its completion function on the
// main thread.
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
