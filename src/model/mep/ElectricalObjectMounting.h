#pragma once

#include <cstdint>

namespace activity {
class ITerminalMounter;
}

namespace aec {

class ITransaction;

// Mounts a device on what it came to when it was moved by itself, and turns it to face out of that. One that has cables
// isn't turned; where it would have to be, and where there is nothing to mount it on, it hangs free as it is.
void remountElectricalObject(std::uint32_t id, const ::activity::ITerminalMounter& mounter, ITransaction& transaction);

} // namespace aec
