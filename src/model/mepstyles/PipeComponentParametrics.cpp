/*
 * Places the reducer's inlet at the origin and its outlet at the far end, higher or lower if the
 * reducer is eccentric.
 */
#include "model/mepstyles/PipeComponentParametrics.h"

namespace aec {

Placements PipeComponentReducerParametrics::getConnectorPlacements() const
{
    const double length = inletLength + transitionLength + outletLength;
    // By default (25 - 20) / 2 = 2.5, and the tops meet at 12.5 = 2.5 + 10.
    const double rise = isEccentric ? (inletDiameter - outletDiameter) / 2 : 0;
    return {{MbCartPoint3D(), -MbVector3D::xAxis}, {{length, 0, rise}, MbVector3D::xAxis}};
}

} // namespace aec
