// What sanitised programs may leave behind: the graphics driver keeps some memory to its end.
const char* __lsan_default_suppressions(void) { return "leak:libgallium\n"; }
