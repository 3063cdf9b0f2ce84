// What libraries lose or keep until the process ends, and what the leak check is not to report: tables of fontconfig,
// D-Bus where there is a display but no session, and in Debian 13 some memory of the graphics driver when its cache has
// no shaders yet.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\nleak:libdbus\nleak:libgallium"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
