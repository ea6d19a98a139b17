// Measures a costly section of code, from here to the end of the block:
//
//     const ProfileTool section("PlayGround.GetArea");
//
// This works only while the thread has a profiler. Without one, a section costs the test of one pointer.
#pragma once

namespace hc {

class IProfiler {
public:
    virtual ~IProfiler() = default;
    // Sections nest: End belongs to the latest Begin that is still open.
    virtual void Begin(const char* name) = 0;
    virtual void End() = 0;
};

class ProfileTool {
public:
    // Sets this thread's profiler (not owned); nullptr stops profiling. Don't call this while a section is open.
    static void set_profiler(IProfiler* profiler) { s_profiler = profiler; }
    static IProfiler* profiler() { return s_profiler; }

    static void Begin(const char* name) {
        if (s_profiler) [[unlikely]]
            s_profiler->Begin(name);
    }
    static void End() {
        if (s_profiler) [[unlikely]]
            s_profiler->End();
    }

    explicit ProfileTool(const char* name) { Begin(name); }
    ~ProfileTool() { End(); }
    ProfileTool(const ProfileTool&) = delete;
    ProfileTool& operator=(const ProfileTool&) = delete;

    // Ends this section, and begins another in its place.
    void Next(const char* name) const {
        if (s_profiler) [[unlikely]] {
            s_profiler->End();
            s_profiler->Begin(name);
        }
    }

private:
    static constinit inline thread_local IProfiler* s_profiler = nullptr;
};

}  // namespace hc
