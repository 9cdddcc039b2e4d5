#pragma once

#include <cstddef>

#ifdef SANITIZED
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                         void (*)(const volatile void*));
#endif

// How often this thread allocates and frees within `work`; only a build with sanitizers can tell.
template <class F>
int CountAllocations(F work) {
  [[maybe_unused]] static thread_local bool counting = false;
  static thread_local int count = 0;
#ifdef SANITIZED
  static const int installed =
      __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { count += counting; },
                                                [](const volatile void*) { count += counting; });
  EXPECT_GT(installed, 0);
#endif
  count = 0;
  counting = true;
  work();
  counting = false;
  return count;
}
