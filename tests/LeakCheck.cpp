// Settings for the leak sanitizer, which looks for leaks when a test program has ended.

// Keeps all libraries loaded. The graphics driver stores what it allocates at its start in its own variables. If the
// driver were unloaded by then, all of that would count as leaked.
extern "C" int dlclose(void*) {
    return 0;
}

// Leaks that are ignored: newer versions of these two libraries leak a little with each real window.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libGLX_mesa.so\nleak:libdbus-1.so\n";
}

// The sanitizer sometimes guesses a wrong address for the `thread_local` variables of a loaded library, and the leak
// check then crashes. It doesn't need the guess, because these variables are on the heap, where it looks anyway.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}
