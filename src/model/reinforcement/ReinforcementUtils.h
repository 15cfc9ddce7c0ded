#pragma once

#include "model/reinforcement/ReinforcementUnit.h"

namespace aec {

class IAecStyleSource;

namespace drawing {

using UnitItems = std::vector<std::shared_ptr<CReinforcementUnitItem>>;

// Gives every bar its position number, from 1: by the names of the styles, the longer bars first. Bars of one style,
// one length and one kind of shape have one number.
void numberBars(std::span<const std::shared_ptr<CReinforcementUnit>> units, const IAecStyleSource& styles,
                bool skipGridsAndCages);

// Reinforcement codes come in two orders: in one of them 2 and 3 are exchanged, and 4 and 5. From either to the other;
// 0 for an unknown code.
std::uint32_t convertReinforcementCode(std::uint32_t code);

// Cuts a length off the ends of the bars that are longer than twice as much and not closed.
void trimBarEnds(const UnitItems& items, double length, bool atStart, bool atEnd);

// Copies of which those with so many placements or more keep only the first and the last.
UnitItems makeDetailItems(const UnitItems& items, size_t count);

// Rows of placements whose origins follow each other at one distance.
std::vector<Matrices> splitIntoEquallySpacedRuns(const Matrices& placements);
// Of every row of five and more only the first and the last stay.
void thinPlacements(Matrices& placements);

// Turned about the vertical, then moved; and with X from the first point to the second.
MbMatrix3D rotationMoveMatrix(double x, double y, double angle);
MbMatrix3D placementFromPoints(double x1, double y1, double x2, double y2);

} // namespace drawing
} // namespace aec
