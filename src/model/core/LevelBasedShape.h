#pragma once

#include "model/core/PlacementBasedShape.h"

namespace aec {

// A shape that stands on a storey. Level and elevation are attributes too, under the codes that the class's row of
// ShapeTypes names; a class without such an attribute has no elevation offset.
class CLevelBasedShape : public CPlacementBasedShape
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::LevelBasedShape;

    // ReservedItemId::ItemNoName when the shape stands on none.
    std::uint32_t getLevelId() const { return m_levelId; }
    virtual void setLevelId(std::uint32_t id);

    // Height above the level in mm, on top of the placement's.
    virtual double getElevationOffset() const;
    virtual void setElevationOffset(double offset);

    void setAttributes(const AttributeMap& attributes) override;

    bool isEqualData(const IModelObject& other) const override; // whatever the level
    bool isEqualIds(const IModelObject& other) const override;
    void remapIds(const IdMap& ids) override;
    void copyDataTo(CLevelBasedShape& target) const;

protected:
    explicit CLevelBasedShape(const ObjectHost& host, std::uint32_t levelId = ReservedItemId::ItemNoName)
        : CPlacementBasedShape(host), m_levelId(levelId)
    {}

private:
    std::uint32_t m_levelId;
};

} // namespace aec
