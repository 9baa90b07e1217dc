// Takes the first 32 MB of memory in pages of 2 MB. Most buildings fit into these, and to provide them in pages of 4 KB
// would take a tenth of an import's time. Further memory is in small pages, because large ones are never given back: an
// export of 10,000 products would need 139 MB instead of 98.
#include <mimalloc.h>

static void takeFirstMemory() {
    mi_option_enable(mi_option_large_os_pages);
    mi_free(mi_malloc(1));
    mi_option_disable(mi_option_large_os_pages);
}

// Runs before any library is initialised, because libraries allocate memory then.
[[gnu::section(".preinit_array"), gnu::used]] static void (*const kStart)() = takeFirstMemory;
