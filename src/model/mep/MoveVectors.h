#pragma once

#include "kernel/Point3D.h"

#include <vector>

namespace aec {

// The ways that something may be moved: not at all, along a line, in a plane, or anywhere.
class CMoveVectors
{
public:
    static CMoveVectors getFixedMoveVectors() { return {}; }
    static CMoveVectors getFreeMoveVectors();

    CMoveVectors() = default;
    explicit CMoveVectors(std::vector<MbVector3D> vectors) : m_vectors(std::move(vectors)) {} // independent ones

    const std::vector<MbVector3D>& getVectors() const { return m_vectors; }

    // Whether the vector leads out of what the others span. Fails for a zero vector.
    bool isIndependent(const MbVector3D& vector) const;
    bool add(const MbVector3D& vector); // only an independent one

    MbVector3D project(const MbVector3D& move) const; // what is allowed of a move
    CMoveVectors intersect(const CMoveVectors& other) const;

private:
    bool isWithin(const CMoveVectors& other) const;
    MbVector3D getNormal() const { return m_vectors[0] | m_vectors[1]; } // of a plane

    std::vector<MbVector3D> m_vectors;
};

} // namespace aec
