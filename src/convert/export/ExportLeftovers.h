#pragma once

#include <vector>

class IfcPPModel;

namespace aec {

// The instance numbers of what one attempt to write an object has put into a model.
struct AttemptedEntities
{
    int first, last;
};

// Takes out what attempts that failed have left: their products, with all that only these needed. What others have come
// to use, such as types, materials and shared bodies, stays. The attempts come in ascending order.
void removeLeftovers(IfcPPModel& model, const std::vector<AttemptedEntities>& failed);

} // namespace aec
