#pragma once

// Counts each thread's allocations, for benchmarks. It replaces the global operator new, so only one source file of a
// program may include it.

#include <cstdlib>
#include <new>

namespace zr {
inline thread_local size_t allocations = 0;
}

[[gnu::noinline]] void* operator new(size_t size) {
  ++zr::allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
