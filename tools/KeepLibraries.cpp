/// Part of the checked build. Graphics drivers leave blocks behind that only their own variables point to, and the leak check
/// takes these for lost, with no name to tell them by, once the driver is unloaded. So libraries stay until the program ends.
extern "C" int dlclose(void*) { return 0; }
