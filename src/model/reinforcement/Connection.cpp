/*
 * Keeps a joint's records of joined elements, its place and its reinforcement attributes. The
 * parent ids are stored beside the records and not derived from them: setting and merging records
 * add to them, removeParentIds takes ids out, and remapIds maps both. Whether the base is a curve
 * decides which style attribute is read and written, so the base has to be set before the style.
 * The style source knows a connection by its address, from construction to destruction.
 */
#include "model/reinforcement/Connection.h"

#include "aecmath/Curves3D.h"
#include "base/Assertion.h"
#include "model/elements/ElementAspects.h"

namespace aec {

// --- Places

bool CConnectionBase::isEqual(const CConnectionBase& other) const
{
    if (isCurve() != other.isCurve())
        return false;
    // Points have to match by their own comparison, curves within the given tolerance.
    return isCurve() ? aecmath::areEqualCurves(getCurve().get(), other.getCurve().get(), true, 1e-7)
                     : getPoint() == other.getPoint();
}

double CConnectionBase::distance(const CConnectionBase& other) const
{
    AEC_ASSERT(isCurve() == other.isCurve());
    // Points give the squared distance and curves the plain one: 3 apart is 9 for points and 3 for
    // curves, so one limit can't serve both.
    if (!isCurve())
        return getPoint().DistanceToPoint2(other.getPoint());
    const auto nearest = NearestPoints(*getCurve(), false, *other.getCurve(), false);
    // Without a nearest pair the result is the largest double, which loses against a real distance
    // in a search for the closest.
    return nearest ? nearest->distance : MB_MAXDOUBLE;
}

void CConnectionBase::transform(const MbMatrix3D& matrix)
{
    if (!isCurve()) {
        std::get<0>(m_place).Transform(matrix);
        return;
    }
    // The curve is const and may be shared with copies of this place, so a duplicate is moved and
    // then takes its position here.
    const SPtr<MbCurve3D> moved = getCurve()->Duplicate();
    moved->Transform(matrix);
    m_place = SPtr<const MbCurve3D>(moved);
}

// --- Connections

CConnection::CConnection(const ObjectHost& host) : CShapeClass(host)
{
    registerStyleUser(ShapeTypes::Connection, getStyleSource(), this);
}

CConnection::CConnection(const CConnection& other)
    : CShapeClass(other), m_records(other.m_records), m_base(other.m_base), m_parentIds(other.m_parentIds)
{
    // A copy has an address of its own and must register it, since its destructor will unregister
    // that address.
    registerStyleUser(ShapeTypes::Connection, getStyleSource(), this);
}

CConnection::~CConnection()
{
    unregisterStyleUser(ShapeTypes::Connection, getStyleSource(), this);
}

void CConnection::setConnectedElements(std::vector<ConnectedElements> records)
{
    m_records = std::move(records);
    for (const ConnectedElements& record : m_records)
        m_parentIds |= record.getAllIds();
}

void CConnection::mergeConnectedElements(const CConnection& other)
{
    for (const ConnectedElements& record : other.m_records) {
        // Records that this loop has already added are searched too, so two records of the other
        // connection that can merge end up as one.
        const auto known = std::find_if(m_records.begin(), m_records.end(),
                                        [&](const ConnectedElements& own) { return own.canMerge(record); });
        if (known == m_records.end())
            m_records.push_back(record);
        else
            known->merge(record);
        m_parentIds |= record.getAllIds();
    }
}

const CItemIdSet& CConnection::getParentIds() const
{
    AEC_ASSERT(!m_parentIds.empty());
    return m_parentIds;
}

void CConnection::removeParentIds(const CItemIdSet& ids)
{
    m_parentIds -= ids;
    for (ConnectedElements& record : m_records)
        record.removeIds(ids);
    // From a record of walls {4, 9}, removing 9 leaves {4}, which joins nothing, so the record
    // goes. Id 4 stays among the parents.
    std::erase_if(m_records, [](const ConnectedElements& record) { return record.isDegenerate(); });
}

bool CConnection::isAffectedBy(const CItemIdSet& ids, bool all) const
{
    const auto connects = [&](const ConnectedElements& record) { return record.connects(ids); };
    const auto wouldLoseMeaning = [&](const ConnectedElements& record) { return record.wouldLoseMeaning(ids); };
    // Without records the answer is true for all and false otherwise, as all_of holds on an empty
    // range and any_of doesn't.
    return all ? std::all_of(m_records.begin(), m_records.end(), wouldLoseMeaning)
               : std::any_of(m_records.begin(), m_records.end(), connects);
}

ConnectionKind CConnection::getConnectionKind() const
{
    AEC_ASSERT(!m_records.empty());
    const ConnectionKind kind = m_records.front().getKind();
    const auto isOfKind = [&](const ConnectedElements& record) { return record.getKind() == kind; };
    // Walls in one record and beams in another give TwoGroups, although neither record has a
    // second group.
    return std::all_of(m_records.begin(), m_records.end(), isOfKind) ? kind : ConnectionKind::TwoGroups;
}

// --- Styles

eAttribute CConnection::getStyleAttribute() const
{
    // Without a base isCurve is false, so the point attribute is used.
    return isCurve() ? eAttribute::CurveConnectionReinforcementStyleId
                     : eAttribute::PointConnectionReinforcementStyleId;
}

std::uint32_t CConnection::getReinforcementStyleId() const
{
    AEC_ASSERT(attributeExists(getStyleAttribute()));
    return getAttribute(getStyleAttribute()).asUInt();
}

void CConnection::setReinforcementStyleId(std::uint32_t id)
{
    AEC_ASSERT(attributeExists(getStyleAttribute()));
    setAttributeAndNotify(getStyleAttribute(), static_cast<int>(id));
}

bool CConnection::isReinforced(const IObjectProvider&) const
{
    // Existence is tested first because getReinforcementStyleId asserts it.
    return attributeExists(getStyleAttribute()) && getReinforcementStyleId() != c_emptyStyleId;
}

void CConnection::resetReinforcementAttributes()
{
    resetAttributeToDefault(getStyleAttribute());
    if (isCurve())
        resetAttributeToDefault(eAttribute::CurveConnectionLength);
}

std::optional<double> CConnection::getCurveConnectionLength() const
{
    return attributeExists(eAttribute::CurveConnectionLength)
               ? std::optional(getAttribute(eAttribute::CurveConnectionLength).asDouble())
               : std::nullopt;
}

void CConnection::setCurveConnectionLength(double length)
{
    setAttributeAndNotify(eAttribute::CurveConnectionLength, length);
}

void CConnection::copyAttributesFrom(const IModelObject& source)
{
    // Copied before the own attributes are removed, so that they survive when the source is this
    // very object.
    const AttributeMap attributes = source.getAttributes();
    for (const auto& [attribute, value] : getAttributes())
        removeAttribute(attribute);
    for (const auto& [attribute, value] : attributes)
        setAttributeWithoutNotification(attribute, value);
    setUserAttributes(source.getUserAttributes());
}

std::map<eStyleType, std::uint32_t> CConnection::getStyles() const
{
    return {{eStyleType::eReinforcementStyle, getReinforcementStyleId()}};
}

// --- Comparing

bool CConnection::isSameType(const IModelObject& other) const
{
    const auto* connection = shapeCast<CConnection>(&other);
    // The getters for kind and style assert, so connections that are compared here need records
    // and a style attribute.
    return connection && aecmath::isEqual(getCurveConnectionLength(), connection->getCurveConnectionLength()) &&
           getConnectionKind() == connection->getConnectionKind() &&
           getReinforcementStyleId() == connection->getReinforcementStyleId();
}

bool CConnection::isEqualData(const IModelObject& other) const
{
    const auto countIds = [](const CConnection& connection) {
        CItemIdSet ids;
        for (const ConnectedElements& record : connection.m_records)
            ids |= record.getAllIds();
        // An element in several records counts once: {1, 2} and {2, 3} give 3. Which ids they are
        // is left to isEqualIds.
        return ids.size();
    };
    const auto* connection = shapeCast<CConnection>(&other);
    return connection && aecmath::isEqual(getCurveConnectionLength(), connection->getCurveConnectionLength()) &&
           (m_base && connection->m_base ? m_base->isEqual(*connection->m_base) : !m_base && !connection->m_base) &&
           m_records.size() == connection->m_records.size() && countIds(*this) == countIds(*connection) &&
           CModelObject::isEqualData(other);
}

bool CConnection::isEqualIds(const IModelObject& other) const
{
    const auto* connection = shapeCast<CConnection>(&other);
    // Records are compared one by one in their order, so the same records in another order are
    // unequal.
    return connection && getReinforcementStyleId() == connection->getReinforcementStyleId() &&
           m_records == connection->m_records && CModelObject::isEqualIds(other);
}

void CConnection::remapIds(const IdMap& ids)
{
    CModelObject::remapIds(ids);
    m_parentIds = mapIds(m_parentIds, ids);
    for (ConnectedElements& record : m_records) {
        record.first.ids = mapIds(record.first.ids, ids);
        if (record.second)
            record.second->ids = mapIds(record.second->ids, ids);
    }
    // Ids can fall together: when both walls of {4, 9} become 7, the set is {7} and the record
    // goes.
    std::erase_if(m_records, [](const ConnectedElements& record) { return record.isDegenerate(); });
}

void CConnection::copyDataTo(CConnection& target) const
{
    CModelObject::copyDataTo(target);
    target.m_records = m_records;
    target.m_base = m_base;
    target.m_parentIds = m_parentIds;
}

} // namespace aec
