/*
 * Counts allocations with a malloc hook of the sanitizer, which the first call installs; what was
 * taken before that call is not in the count.
 */
#include "support/allocations.h"

#ifdef CHECKED
#include <atomic>
#include <cstddef>

// GCC brings no header for it.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*taken)(const volatile void*, std::size_t),
                                                         void (*freed)(const volatile void*));

// Atomic, because the hook runs in whichever thread allocates.
static std::atomic<int> count;

int allocationCount() {
    static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++count; }, [](const volatile void*) {});
    (void)installed;
    return count;
}
#else
int allocationCount() { return 0; }
#endif
