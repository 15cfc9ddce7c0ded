#pragma once

#include "kernel/Curve3D.h"
#include "model/profiles/SectionProfile.h"

class MbArc3D;
class MbSolid;
struct MbCube;

namespace aec {

// What a column, a beam or a plate is: a section that goes along a way. It is the one place that says how a section
// stands on its axis; exports, imports and hosts all go by it.
struct SweptSection
{
    std::shared_ptr<const CAbstractSectionProfile> profile;
    // The profile's coordinates where the way begins. Z looks against the way of a beam, whose section is drawn as one
    // sees it who looks along the beam; a column and a plate are seen from the end of theirs.
    MbPlacement3D frame;
    SPtr<const MbCurve3D> way;

    void move(const MbVector3D& by);

    const MbArc3D* findArc() const; // null for a way that is no piece of a circle

    SPtr<MbSolid> makeBody() const; // null when there is none
    // Of the body; calculated without it where the way is straight, or an arc.
    double getVolume() const;
    MbCube getGabarit() const;
};

} // namespace aec
