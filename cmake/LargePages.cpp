// Most buildings fit into the first 32 MB that mimalloc takes from the system. In pages of 4 KB, handing these out
// takes a tenth of an import, so they come in pages of 2 MB. Memory after that doesn't: large pages are never given
// back, and an export of 10,000 products would need 139 MB in place of 98.
#include <mimalloc.h>

static void takeFirstMemory() {
    mi_option_enable(mi_option_large_os_pages);
    mi_free(mi_malloc(1));
    mi_option_disable(mi_option_large_os_pages);
}

// Before any library starts, for that would take the memory first.
[[gnu::section(".preinit_array"), gnu::used]] static void (*const kStart)() = takeFirstMemory;
