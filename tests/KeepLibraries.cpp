// For the leak sanitizer, which looks when the program has ended. The graphics driver keeps what it takes at its start
// in its own variables; were it unloaded before, all of that would count as lost. So no library is unloaded.
extern "C" int dlclose(void*) {
    return 0;
}
