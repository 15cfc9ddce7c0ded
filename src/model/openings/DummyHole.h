#pragma once

#include "model/core/ShapeClass.h"
#include "model/openings/Hole.h"

#include <limits>

namespace aec::drawing {

// A door or window that is being moved: a copy of it, and the place on the level where its base would lie. The X axis
// of the placement points across the wall, the base runs at right angles to it.
class CDummyHole final : public CShapeClass<CDummyHole, CLevelBasedShape, ShapeTypes::DummyHole>
{
public:
    // The point of the base that lies at the origin.
    enum class eAnchor : std::uint32_t
    {
        None = 0,
        Start = 1,
        Middle = 2,
        End = 3,
    };

    struct Position
    {
        MbCartPoint3D origin;
        MbDirection direction;
        eAnchor anchor = eAnchor::None;
        // Whatever the mover wants to find again.
        std::uint32_t index = std::numeric_limits<std::uint32_t>::max();
        MbVector vector;
    };

    explicit CDummyHole(const ObjectHost& host) : CShapeClass(host) {}
    CDummyHole(const CDummyHole& other);
    CDummyHole& operator=(const CDummyHole& other); // leaves the mover's index and vector alone

    // An object that is no hole leaves nothing to hold.
    void initFromHole(const IModelObject& hole, std::uint32_t levelId, const Position& position);

    // Without an anchor it is empty. Not before there is a hole.
    aecmath::CElement2D getBaseElement() const;

    MbCartPoint getOrigin() const;
    MbDirection getDirection() const;
    eAnchor getAnchor() const { return m_anchor; }
    const CHole* getHeldHole() const { return m_hole.get(); }
    std::uint32_t getPositionIndex() const { return m_positionIndex; }
    const MbVector& getPositionVector() const { return m_positionVector; }

    double getElevationOffset() const override;      // that of the hole, which must be there
    void setElevationOffset(double offset) override; // fails

    std::unique_ptr<IModelObject> cloneData() const override; // fails
    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;

private:
    eAnchor m_anchor = eAnchor::None;
    std::unique_ptr<CHole> m_hole;
    std::uint32_t m_positionIndex = Position().index;
    MbVector m_positionVector;
};

} // namespace aec::drawing
