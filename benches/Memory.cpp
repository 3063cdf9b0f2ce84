/*
 * Replaces the global new and delete so that the calls of new, and the bytes asked for and not yet
 * freed, can be counted. A header before each block keeps its size, since delete may get only a
 * pointer.
 */
#include "benches/Bench.h"

#include <atomic>
#include <cstddef>
#include <cstdlib>
#include <new>

namespace {

std::atomic<long> count, bytes;

// Lies before each block.
struct alignas(std::max_align_t) Head {
    std::size_t size;
};

} // namespace

long bench::bytesOfObjects() { return bytes; }
long bench::allocations() { return count; }

void* operator new(std::size_t size)
{
    auto* head = static_cast<Head*>(std::malloc(sizeof(Head) + size));
    if (!head) throw std::bad_alloc();
    head->size = size;
    count.fetch_add(1, std::memory_order_relaxed);
    bytes.fetch_add(static_cast<long>(size), std::memory_order_relaxed);
    // The caller's block starts one Head further on. Head is as aligned as max_align_t, so the
    // block is too.
    return head + 1;
}

void operator delete(void* block) noexcept
{
    if (!block) return;
    Head* head = static_cast<Head*>(block) - 1;
    bytes.fetch_sub(static_cast<long>(head->size), std::memory_order_relaxed);
    std::free(head);
}

void operator delete(void* block, std::size_t) noexcept { operator delete(block); }
