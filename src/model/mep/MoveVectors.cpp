/*
 * Keeps the ways something can move as independent vectors, whose number tells the case: none is
 * fixed, one a line, two a plane, three space. isIndependent() is the basis: add() uses it to keep
 * the set independent, and intersect() to see whether one set contains the other.
 */
#include "model/mep/MoveVectors.h"

#include "base/Assertion.h"
#include "kernel/LinkedPoints.h"

namespace aec {

CMoveVectors CMoveVectors::getFreeMoveVectors()
{
    return CMoveVectors({MbVector3D::xAxis, MbVector3D::yAxis, MbVector3D::zAxis});
}

bool CMoveVectors::isIndependent(const MbVector3D& vector) const
{
    AEC_ASSERT(!vector.IsZero());
    switch (m_vectors.size()) {
    case 0:
        return true;
    case 1:
        return !vector.Colinear(m_vectors[0], linked::c_parallel);
    case 2:
        // A vector lies in the plane when it is square to the plane's normal.
        return !vector.Orthogonal(getNormal(), linked::c_parallel);
    default:
        return false;
    }
}

bool CMoveVectors::add(const MbVector3D& vector)
{
    if (!isIndependent(vector))
        return false;
    m_vectors.push_back(vector);
    return true;
}

MbVector3D CMoveVectors::project(const MbVector3D& move) const
{
    switch (m_vectors.size()) {
    case 0:
        return {};
    case 1:
        return move.TangentComponent(m_vectors[0]);
    case 2:
        // Taking away the part along the normal leaves the part in the plane: (1, 2, 3) becomes
        // (1, 2, 0) for x and y.
        return move.NormalComponent(getNormal());
    default:
        return move;
    }
}

bool CMoveVectors::isWithin(const CMoveVectors& other) const
{
    return std::ranges::none_of(m_vectors, [&](const MbVector3D& vector) { return other.isIndependent(vector); });
}

CMoveVectors CMoveVectors::intersect(const CMoveVectors& other) const
{
    if (isWithin(other))
        return *this;
    if (other.isWithin(*this))
        return other;
    // Neither contains the other here. Two planes then share a line, square to both normals: xy
    // and yz, with normals z and x, share y. A line has only a point in common with the other set,
    // so nothing is left.
    const bool arePlanes = m_vectors.size() == 2 && other.m_vectors.size() == 2;
    return arePlanes ? CMoveVectors({getNormal() | other.getNormal()}) : CMoveVectors();
}

} // namespace aec
