#pragma once

namespace aec {

class ITransaction;

// Lets pipes, ducts and cables go with storeys that have got other heights, and stay joined. Upright ones between
// storeys stretch or shorten. What was put at another height itself stays there.
void liftServices(ITransaction& transaction);

} // namespace aec
