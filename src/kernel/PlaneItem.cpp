/*
 * Expresses moves and turns as one matrix each, so that an item only has to implement Transform.
 */
#include "kernel/PlaneItem.h"

void MbPlaneItem::Move(const MbVector& v)
{
    Transform(MbMatrix(MbVector::xAxis, MbVector::yAxis, {v.x, v.y}));
}

void MbPlaneItem::Rotate(const MbCartPoint& centre, const MbDirection& turn)
{
    // Where the turn takes (0, 0) is the matrix's translation: a quarter turn about (1, 0) gives
    // (1, -1).
    MbCartPoint origin;
    origin.Rotate(centre, turn);
    Transform(MbMatrix(turn, turn.Perpendicular(), origin));
}

MbRect MbPlaneItem::GetGabarit() const
{
    MbRect rect;
    AddYourGabaritTo(rect);
    return rect;
}
