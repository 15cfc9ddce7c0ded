#include "base/RandomDevice.h"

#include <array>

namespace common {

namespace {

// Fills the whole state of the engine from as many words.
template <class NextWord>
std::mt19937 seededEngine(NextWord nextWord)
{
    std::array<std::uint32_t, std::mt19937::state_size> words;
    for (std::uint32_t& word : words)
        word = nextWord();
    std::seed_seq seeds(words.begin(), words.end());
    return std::mt19937(seeds);
}

} // namespace

CDeterministicRandomDevice::CDeterministicRandomDevice(const aec::Guid& seed)
    : m_engine(seededEngine([&seed, i = 0u]() mutable { return seed.bytes[i++ % 16]; }))
{}

// 256 random bits. The operating system would take milliseconds to fill the whole state, and each process pays it anew.
CRandomDevice::CRandomDevice()
{
    std::random_device source;
    std::seed_seq seeds{source(), source(), source(), source(), source(), source(), source(), source()};
    m_engine.seed(seeds);
}

IRandomDevice& getRandomDevice()
{
    thread_local CRandomDevice device; // projects may be imported side by side
    return device;
}

IRandomDevice& getDeterministicRandomDevice()
{
    static CDeterministicRandomDevice device{aec::Guid{}};
    return device;
}

} // namespace common
