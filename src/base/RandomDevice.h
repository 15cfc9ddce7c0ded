#pragma once

#include "base/Guid.h"

#include <cstdint>
#include <random>

// Sources of random numbers for GUIDs and ordinal ids. Drawing isn't synchronised.
namespace common {

class IRandomDevice
{
public:
    virtual ~IRandomDevice() = default;
    virtual std::uint32_t draw() = 0;
    virtual std::uint32_t drawNext() = 0;
};

// Equal seeds give equal numbers, on every machine.
class CDeterministicRandomDevice : public IRandomDevice
{
public:
    explicit CDeterministicRandomDevice(const aec::Guid& seed);
    std::uint32_t draw() override { return m_engine(); }
    std::uint32_t drawNext() override { return m_engine(); }

private:
    std::mt19937 m_engine;
};

// Seeded by the operating system.
class CRandomDevice : public IRandomDevice
{
public:
    CRandomDevice();
    std::uint32_t draw() override { return m_engine(); }
    std::uint32_t drawNext() override { return m_engine(); }

private:
    std::mt19937 m_engine;
};

// The devices for everyone who was given none: one for each thread, and one for all that is seeded with the nil GUID.
IRandomDevice& getRandomDevice();
IRandomDevice& getDeterministicRandomDevice();

} // namespace common
