#include "base/StepThread.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Debug.h"

namespace hc {

struct StepThread::Job {
    std::string name;
    std::function<void()> step;
    std::optional<Clock::Duration> pause;  // nullopt for a single step

    std::mutex lock;
    std::condition_variable changed;
    std::atomic<bool> isOver = false;
    bool isWoken = false;
    std::thread thread;     // only with the machine's clock
    Clock::Duration due{};  // time of the next step, only with a ManualClock

    // The thread is still joinable here only if its own step called Stop(). A thread can't join itself, so it is
    // detached.
    ~Job() {
        if (thread.joinable()) thread.detach();
    }

    void Step() {
        try {
            step();
        } catch (const std::exception& exception) {
            Debug::LogErrorFormat("Thread {0}: {1}", name, exception.what());
        }
        if (!pause) isOver = true;
    }

    void Repeat() {
        while (!isOver) {
            Step();
            std::unique_lock guard(lock);
            changed.wait_for(guard, pause.value_or(Clock::Duration::zero()), [this] { return isOver || isWoken; });
            isWoken = false;
        }
    }

    // The jobs under a ManualClock, in order of starting. Only the thread that moves that clock uses them.
    static std::vector<std::shared_ptr<Job>>& manualJobs() {
        static std::vector<std::shared_ptr<Job>> jobs;
        return jobs;
    }
    static std::shared_ptr<Job> NextManual() {
        auto& jobs = manualJobs();
        std::erase_if(jobs, [](const auto& job) { return job->isOver.load(); });
        const auto next = std::ranges::min_element(jobs, {}, [](const auto& job) { return job->due; });
        return next == jobs.end() ? nullptr : *next;
    }
};

void StepThread::Start(std::string name, Clock::Duration pause, std::function<void()> step) {
    auto job = std::make_shared<Job>();
    job->name = std::move(name);
    job->step = std::move(step);
    // A pause of 0 would keep a ManualClock at the same moment for ever.
    job->pause = std::max<Clock::Duration>(pause, std::chrono::microseconds(100));
    Begin(std::move(job));
}

void StepThread::StartOnce(std::string name, std::function<void()> work) {
    auto job = std::make_shared<Job>();
    job->name = std::move(name);
    job->step = std::move(work);
    Begin(std::move(job));
}

void StepThread::Begin(std::shared_ptr<Job> job) {
    Stop();
    m_job = job;
    if (Clock::isManual()) {
        job->due = Clock::Now();
        Job::manualJobs().push_back(job);
        return;
    }
    // Holds the new thread back until job->thread is set, because the first step may call Stop().
    const std::lock_guard guard(job->lock);
    job->thread = std::thread([job] {
        { const std::lock_guard started(job->lock); }
        job->Repeat();
    });
}

void StepThread::Stop() {
    const std::shared_ptr<Job> job = m_job;
    if (!job) return;
    std::thread thread;
    {
        const std::lock_guard guard(job->lock);
        job->isOver = true;
        if (job->thread.get_id() != std::this_thread::get_id()) thread = std::move(job->thread);
    }
    job->changed.notify_all();
    if (thread.joinable()) thread.join();
    if (Clock::isManual()) std::erase(Job::manualJobs(), job);
}

void StepThread::Wake() {
    if (!m_job) return;
    {
        const std::lock_guard guard(m_job->lock);
        m_job->isWoken = true;
        m_job->due = std::min(m_job->due, Clock::Now());
    }
    m_job->changed.notify_all();
}

bool StepThread::isRunning() const {
    return m_job && !m_job->isOver;
}

std::optional<Clock::Duration> StepThread::NextManualStep() {
    const std::shared_ptr<Job> job = Job::NextManual();
    return job ? std::optional(job->due) : std::nullopt;
}

void StepThread::TakeManualStep() {
    const std::shared_ptr<Job> job = Job::NextManual();
    if (job->pause) job->due = Clock::Now() + *job->pause;
    job->Step();
}

}  // namespace hc
