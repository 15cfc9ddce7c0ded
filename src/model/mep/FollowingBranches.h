#pragma once

#include <vector>

namespace aec {

class ITransaction;
class RouteChange;

// A route that is drawn anew, and what becomes of those that branch off it, and off these. Branches that were put
// elsewhere by themselves stay. The tees slide along the main where the branches can't follow otherwise, unless they
// mustn't.
std::vector<RouteChange> followMain(const RouteChange& main, bool canTeesSlide, const ITransaction& model);

} // namespace aec
