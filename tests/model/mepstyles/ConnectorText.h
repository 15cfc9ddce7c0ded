/*
 * Turns placements and connectors into short text, so that a test can compare a whole set of ports
 * with one string. The overloads for lists format their items with the one for a single placement
 * and join them by "; ", so the order of the ports counts and an empty list gives an empty text.
 */
#pragma once

#include "model/mepstyles/Connector.h"

#include <cmath>
#include <sstream>
#include <string>
#include <vector>

// A port as text: where it is and where it points to, in whole millimetres and, for what isn't along an axis,
// hundredths:
//
//     (300, 150, -25) -Z
inline std::string placementText(const MbPlacement3D& placement)
{
    // Adding 0. turns a negative zero into a plain one; otherwise a tiny negative value would
    // print as "-0".
    const auto round = [](double value) { return std::round(value * 100) / 100 + 0.; };
    const MbCartPoint3D& at = placement.GetOrigin();
    const MbVector3D& to = placement.GetAxisZ();
    std::ostringstream text;
    text << '(' << round(at.x) << ", " << round(at.y) << ", " << round(at.z) << ") ";
    // The product with a unit axis is 1 or -1 when the direction lies along it, provided the
    // direction has unit length.
    for (const auto& [name, axis] :
         {std::pair('X', MbVector3D::xAxis), {'Y', MbVector3D::yAxis}, {'Z', MbVector3D::zAxis}})
        if (std::abs(std::abs(to * axis) - 1) < 1e-9) {
            text << (to * axis > 0 ? '+' : '-') << name;
            return text.str();
        }
    text << round(to.x) << ' ' << round(to.y) << ' ' << round(to.z);
    return text.str();
}

inline std::string placementText(const std::vector<MbPlacement3D>& placements)
{
    std::string text;
    for (const MbPlacement3D& placement : placements)
        text += (text.empty() ? "" : "; ") + placementText(placement);
    return text;
}

inline std::string placementText(const std::vector<aec::Connector>& connectors)
{
    std::string text;
    for (const aec::Connector& connector : connectors)
        text += (text.empty() ? "" : "; ") + placementText(connector.placement);
    return text;
}
