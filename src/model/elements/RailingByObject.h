#pragma once

#include "model/core/LevelBasedShape.h"
#include "model/core/ShapeClass.h"
#include "model/elements/ElementAspects.h"

namespace aec::drawing {

// The line of a stairway or a ramp along which a railing stands.
struct RailingHostReference
{
    std::uint32_t hostId = ReservedItemId::ItemNoName;
    std::int32_t segmentName = -1; // in the baseline of a stairway
    std::int32_t side = 1;         // 0 the left edge, 1 the centre line, 2 the right edge

    friend auto operator<=>(const RailingHostReference&, const RailingHostReference&) = default;
};

// A railing without a line of its own: it follows its stairway or ramp. RailingByObjectBaselineGetter.h tells where.
// The class of the objects themselves is one of the application that uses the library.
class CRailingByObject : public CMarkAspect<CLevelBasedShape>
{
public:
    static constexpr TypeCode c_typeCode = ShapeTypes::RailingByObject.code;

    const RailingHostReference& getHostReference() const { return m_host; }
    void setHostReference(const RailingHostReference& host) { m_host = host; }
    bool hasNoHost() const { return m_host.hostId == ReservedItemId::ItemNoName; }

    // In mm.
    double getHeight() const { return getAttribute(eAttribute::RailingHeight).asDouble(); }
    void setHeight(double height) { setAttributeAndNotify(eAttribute::RailingHeight, height); }
    // From the edge of the host inwards; 0 on its centre line.
    double getOffset() const { return m_host.side == 1 ? 0 : getAttribute(eAttribute::RailingOffset).asDouble(); }
    void setOffset(double offset) { setAttributeAndNotify(eAttribute::RailingOffset, offset); }

    // Objects of the host; ReservedItemId::ItemNoName for none.
    std::uint32_t getFirstLinkedId() const { return m_firstLinkedId; }
    void setFirstLinkedId(std::uint32_t id) { m_firstLinkedId = id; }
    bool hasFirstLinkedId() const { return m_firstLinkedId != ReservedItemId::ItemNoName; }
    std::uint32_t getSecondLinkedId() const { return m_secondLinkedId; }
    void setSecondLinkedId(std::uint32_t id) { m_secondLinkedId = id; }
    bool hasSecondLinkedId() const { return m_secondLinkedId != ReservedItemId::ItemNoName; }

    bool isEqualData(const IModelObject& other) const override;
    bool isEqualIds(const IModelObject& other) const override;
    CItemIdSet getCarrierIds() const override { return hasNoHost() ? CItemIdSet() : CItemIdSet{m_host.hostId}; }
    void remapIds(const IdMap& ids) override;
    void copyDataTo(CRailingByObject& target) const;

protected:
    explicit CRailingByObject(const ObjectHost& host); // with the host's default height and offset
    CRailingByObject(const ObjectHost& host, double height, double offset);

private:
    RailingHostReference m_host;
    std::uint32_t m_firstLinkedId = ReservedItemId::ItemNoName;
    std::uint32_t m_secondLinkedId = ReservedItemId::ItemNoName;
};

} // namespace aec::drawing
