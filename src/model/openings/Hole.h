#pragma once

#include "model/core/Aspects.h"
#include "model/core/CopyOnWrite.h"
#include "model/core/LevelBasedShape.h"
#include "model/openings/HoleRepresentation.h"
#include "model/openings/HoleSpreadingData.h"

namespace aec {

class IObjectProvider;

namespace drawing {

struct HolePositionParam;

// An opening in walls: the base of doors and windows. Its form and cutting mode are attributes like any other, under
// the codes that its class has for them. It owns the ids of its walls, and they own its id.
class CHole : public CLevelBasedShape, public IReinforcedAperture
{
public:
    static constexpr TypeCode c_typeCode = BaseTypes::Hole;

    // Throws InvalidArgException when the attributes hold a form or cutting mode that doesn't exist.
    CHoleParametricRepresentation getRepresentation() const;
    void setRepresentation(const CHoleParametricRepresentation& representation);
    eCuttingMode getCuttingMode() const;
    void mirrorForm();

    double getFormWidth() const;
    double getFormHeight() const;
    MbRect1D getVerticalExtent() const; // measured from the level
    // The outline on the wall: x from 0 along the opening, y from the level up. Null for a form without area.
    SPtr<MbContour> getFormContour() const;

    // What stands in the opening. Without a style it is the opening alone.
    std::uint32_t getStyleId() const;
    void setStyleId(std::uint32_t id);
    bool hasPlaceholder() const;
    double getPlaceholderOffset() const; // of its body from the right face of the walls; see HolePlaceholder.h
    void setPlaceholderOffset(double offset);
    // Doors: 1, or 2 for one that opens to the other side. Windows: 1, or 2 for one whose left and right are exchanged.
    int getOpeningSide() const;
    void setOpeningSide(int side);

    std::uint32_t getReinforcementStyleId() const override;
    void setReinforcementStyleId(std::uint32_t id) override;
    bool hasReinforcementStyle() const override;

    // Where the opening runs through its walls; empty until it is coupled with them.
    const CHoleSpreadingData& getBaseData() const { return *m_baseData; }
    void setBaseData(CHoleSpreadingData data) { m_baseData.write() = std::move(data); }
    // Couples the opening with the walls at a position. Without a way to do so the base data is empty.
    void updateBaseData(const HolePositionParam& position, const IObjectProvider& provider);

    // Where the opening cuts, in the coordinates of the level: the centre lines of its walls, or the chord between
    // their ends.
    SPtr<MbContour> getCuttingBaseline() const;
    MbCartPoint getBaseMiddlePoint() const; // half way along the centre lines; not for empty base data

    // The wall in which its middle lies; where that lies in none, all that it cuts. They take it along.
    CItemIdSet getMainWallIds() const;
    CItemIdSet getCarrierIds() const override;
    void remapIds(const IdMap& ids) override; // an opening without its wall stays in that

    // Not coupled, outside all walls, running into itself, or not as wide in the walls as its form.
    bool isDegenerate() const override;

    void setAttributes(const AttributeMap& attributes) override; // nothing when canSetAttributes refuses them
    bool canSetAttributes(const AttributeMap& attributes) const override;
    AttributeSet getConditionalAttributesC() const override; // what the form or the missing style doesn't use

    bool isSameType(const IModelObject& other) const override;
    bool isEqualData(const IModelObject& other) const override;
    void copyDataTo(CHole& target) const;

protected:
    using CLevelBasedShape::CLevelBasedShape;

private:
    struct Attributes;
    const Attributes& getHoleAttributes() const;
    void fitFormToHeight();

    CopyOnWrite<CHoleSpreadingData> m_baseData;
};

// Heights in the building that a hole, a wall or another linear shape takes up.
MbRect1D getAbsoluteVerticalExtent(const CLevelBasedShape& shape, const IObjectProvider& provider);

} // namespace drawing
} // namespace aec
