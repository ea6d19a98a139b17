// Keeps all libraries loaded, for the leak sanitizer, which looks for leaks when the program has ended. The graphics
// driver stores what it allocates at its start in its own variables. If the driver were unloaded by then, all of that
// would count as leaked.
extern "C" int dlclose(void*) {
    return 0;
}

// Leaks that are ignored: newer versions of these two libraries leak a little with each real window.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libGLX_mesa.so\nleak:libdbus-1.so\n";
}
