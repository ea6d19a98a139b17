// For the leak sanitizer, which looks when the program has ended. The graphics driver keeps what it takes at its start
// in its own variables; were it unloaded before, all of that would count as lost. So no library is unloaded.
extern "C" int dlclose(void*) {
    return 0;
}

// In newer versions these lose a little with each real window.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libGLX_mesa.so\nleak:libdbus-1.so\n";
}
