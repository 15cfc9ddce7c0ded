#pragma once

#include <algorithm>
#include <atomic>
#include <exception>
#include <system_error>
#include <thread>
#include <vector>

namespace common {

// Calls the function with all numbers below `count`, on all cores and in no order. Throws what a loop would throw.
template <class Function>
void forEachInParallel(std::size_t count, const Function& function)
{
    std::atomic<std::size_t> next = 0;
    std::vector<std::exception_ptr> errors(count);
    const auto work = [&] {
        for (std::size_t i = next++; i < count; i = next++)
            try {
                function(i);
            } catch (...) {
                errors[i] = std::current_exception();
                next = count;
            }
    };
    {
        std::vector<std::jthread> others;
        try {
            for (std::size_t i = 1; i < std::min<std::size_t>(count, std::thread::hardware_concurrency()); ++i)
                others.emplace_back(work);
        } catch (const std::system_error&) { // no more threads are to be had
        }
        work();
    }
    for (const std::exception_ptr& error : errors)
        if (error)
            std::rethrow_exception(error);
}

} // namespace common
