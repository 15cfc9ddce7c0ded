#pragma once

namespace aec {

class ITransaction;

// Lets pipes, ducts and cables, and devices that are mounted on nothing, go with storeys that have got other heights.
// All stay joined. Upright pipes between storeys stretch or shorten. What was put at another height itself stays there.
void liftServices(ITransaction& transaction);

} // namespace aec
