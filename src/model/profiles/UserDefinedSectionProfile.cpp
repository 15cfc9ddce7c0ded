/*
 * Keeps a section as outer and inner contours with constraints, and derives its regions and
 * parameters from them. Parameters aren't stored: each query works out afresh which dimensions are
 * independent and finds the one wanted by its id. Contours and constraints are held by pointer, so
 * whatever hands them on to another profile has to duplicate them first.
 */
#include "model/profiles/UserDefinedSectionProfile.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "model/profiles/SectionProfileConstraints.h"
#include "model/profiles/SectionProfileExpressionsCalculator.h"

#include <algorithm>

namespace aec {

namespace {

using Contours = CUserDefinedSectionProfile::Contours;
using Constraints = CUserDefinedSectionProfile::Constraints;

bool areSame(const Contours& a, const Contours& b)
{
    // Contours are compared place by place, so the same ones in another order count as different,
    // and so do lists of different lengths.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](const SPtr<MbContour>& x, const SPtr<MbContour>& y) {
        return x->IsSame(*y, aecmath::defaultTolerance);
    });
}

// Whatever the order. Equality needn't be mutual, so each of the first list takes the first match that is left.
bool areSame(const Constraints& a, Constraints b)
{
    // The second list is taken by value because matches are struck off it. Each can thus be used
    // only once: A, A against A, B fails, as the second A finds nothing left.
    return a.size() == b.size() && std::all_of(a.begin(), a.end(), [&](const auto& constraint) {
               const auto match =
                   std::find_if(b.begin(), b.end(), [&](const auto& other) { return constraint->isEqual(*other); });
               if (match == b.end())
                   return false;
               b.erase(match);
               return true;
           });
}

} // namespace

CUserDefinedSectionProfile::CUserDefinedSectionProfile(Contours outer, Contours inner)
    : m_outerContours(std::move(outer)), m_innerContours(std::move(inner))
{}

void CUserDefinedSectionProfile::setContours(Contours outer, Contours inner)
{
    // Both lists are replaced inside one changeShape call, so new outlines are never paired there
    // with old holes.
    changeShape([&] {
        m_outerContours = std::move(outer);
        m_innerContours = std::move(inner);
    });
}

void CUserDefinedSectionProfile::setContoursFromRegions(const std::vector<SPtr<MbRegion>>& regions)
{
    Contours outer, inner;
    for (const SPtr<MbRegion>& region : regions)
        for (size_t i = 0; region && i < region->GetContoursCount(); ++i)
            (i == 0 ? outer : inner).push_back(region->GetContour(i)->Duplicate());
    setContours(std::move(outer), std::move(inner));
}

bool CUserDefinedSectionProfile::areContoursClosed() const
{
    // A list without contours counts as closed, so a profile with none at all gives true.
    const auto isClosed = [](const SPtr<MbContour>& contour) { return contour->IsClosed(); };
    return std::all_of(m_outerContours.begin(), m_outerContours.end(), isClosed) &&
           std::all_of(m_innerContours.begin(), m_innerContours.end(), isClosed);
}

bool CUserDefinedSectionProfile::centerProfile(MbPlacement* placement)
{
    std::vector<SPtr<MbRegion>> regions;
    // The regions are copied while they still show the old position. Further down the copies get
    // the same matrix as the contours and are handed to setRegions, which spares cutting them out
    // again.
    for (const SPtr<const MbRegion>& region : getRegions())
        regions.push_back(region->Duplicate());
    const MbRect box = aecmath::getRegionsGabarit(regions);
    if (box.IsEmpty())
        return false;
    // For a box from (2, 1) to (6, 5) the centre is (4, 3). The contours move by (-4, -3), and the
    // placement returned stands at (4, 3).
    const MbPlacement center(box.GetCenter());
    const MbMatrix matrix = center.GetMatrixInto();
    setContours(aecmath::transformContours(m_outerContours, matrix),
                aecmath::transformContours(m_innerContours, matrix));
    for (const SPtr<MbRegion>& region : regions)
        region->Transform(matrix);
    setRegions(regions);
    if (placement)
        *placement = center;
    return true;
}

void CUserDefinedSectionProfile::setConstraints(const Constraints& constraints)
{
    // The new list is complete before the old one goes, so a caller may pass the reference that
    // getConstraints gave.
    Constraints copies;
    for (const auto& constraint : constraints)
        copies.push_back(constraint->clone());
    m_constraints = std::move(copies);
}

std::vector<Guid> CUserDefinedSectionProfile::getParameterIds() const
{
    // The calculator answers with places in m_constraints, which are turned into ids here. It runs
    // anew on each call, so a loop over parameters is better off keeping the list than asking
    // again for each id.
    SectionProfileExpressionsCalculator calculator(*this);
    calculator.calculate(false);
    std::vector<Guid> ids;
    for (const std::size_t index : calculator.getIndependentDimensions())
        ids.push_back(m_constraints[index]->getId());
    return ids;
}

const constraint::CDimension* CUserDefinedSectionProfile::findParameter(const Guid& id) const
{
    const std::vector<Guid> ids = getParameterIds();
    // A dimension that follows from others isn't in the list, so its id gives null just as an
    // unknown one does.
    if (std::count(ids.begin(), ids.end(), id) != 1)
        return nullptr;
    const auto found = std::find_if(m_constraints.begin(), m_constraints.end(),
                                    [&](const auto& constraint) { return constraint->getId() == id; });
    // The id was read from m_constraints, so the search has found an entry and can be
    // dereferenced.
    return dynamic_cast<const constraint::CDimension*>(found->get());
}

bool CUserDefinedSectionProfile::getParameterName(const Guid& id, std::wstring& name) const
{
    const constraint::CDimension* dimension = findParameter(id);
    // Without a parameter the caller's string stays as it was.
    if (dimension)
        name = dimension->getName();
    return dimension;
}

bool CUserDefinedSectionProfile::getParameterValue(const Guid& id, double& value) const
{
    const constraint::CDimension* dimension = findParameter(id);
    if (dimension)
        value = dimension->getValue();
    return dimension;
}

bool CUserDefinedSectionProfile::setParameterValue(const Guid&, double)
{
    AEC_FAIL("Implement this");
}

bool CUserDefinedSectionProfile::isEqual(const CAbstractSectionProfile& other) const
{
    // Another kind of profile gives null here and is unequal. Name, profile id and guid don't
    // count, so two profiles can be equal in shape and constraints and still be different entries.
    const auto* profile = dynamic_cast<const CUserDefinedSectionProfile*>(&other);
    return profile && areSame(m_outerContours, profile->m_outerContours) &&
           areSame(m_innerContours, profile->m_innerContours) && areSame(m_constraints, profile->m_constraints);
}

std::shared_ptr<CAbstractSectionProfile> CUserDefinedSectionProfile::clone() const
{
    auto profile = std::make_shared<CUserDefinedSectionProfile>(*this);
    // The copy constructor has copied only pointers. Passing the contours through an identity
    // matrix gives the clone its own, so that changing one profile leaves the other alone.
    profile->m_outerContours = aecmath::transformContours(m_outerContours, MbMatrix());
    profile->m_innerContours = aecmath::transformContours(m_innerContours, MbMatrix());
    profile->setConstraints(m_constraints);
    // The clone starts with no constraints marked as dependent; they have to be set on it again if
    // they are needed.
    profile->m_dependentConstraints.clear();
    return profile;
}

std::shared_ptr<CAbstractSectionProfile> CUserDefinedSectionProfile::copy() const
{
    const auto profile = std::static_pointer_cast<CUserDefinedSectionProfile>(clone());
    // Unlike a clone, a copy has an identity of its own, so ids of the original's parameters
    // aren't meant to find anything in it. The name stays.
    for (auto& constraint : profile->m_constraints)
        constraint = constraint->copyWithNewId();
    profile->m_profileId = 0;
    profile->m_profileGuid = {};
    return profile;
}

// What stands in a hollow, like the core of a filled tube, isn't cut by it.
std::vector<SPtr<MbRegion>> CUserDefinedSectionProfile::makeRegions() const
{
    std::vector<SPtr<MbRegion>> parts;
    for (const SPtr<MbContour>& part : m_outerContours) {
        // Each part starts with all holes and drops those it stands in, provided another outer
        // contour surrounds the hole. Take a tube of radius 10 with a hole of 8 and a core of 5.
        // For the core the hole is dropped, so it stays a full disc; the tube doesn't lie in the
        // hole, so it is cut to a ring. A hole with no outer contour around it still cuts.
        Contours holes = m_innerContours;
        std::erase_if(holes, [&](const SPtr<MbContour>& hole) {
            return aecmath::isCurveInContour(*part, *hole) &&
                   std::any_of(m_outerContours.begin(), m_outerContours.end(), [&](const SPtr<MbContour>& around) {
                       return around != part && aecmath::isCurveInContour(*hole, *around);
                   });
        });
        const auto rest = aecmath::regionDifference({&part, 1}, holes);
        parts.insert(parts.end(), rest.begin(), rest.end());
    }
    // A single outline without holes has nothing to merge with. Otherwise parts may touch or
    // overlap, and the union keeps shared area from counting twice.
    const bool isOnePart = m_outerContours.size() == 1 && m_innerContours.empty();
    return isOnePart ? parts : aecmath::unionRegions(parts);
}

} // namespace aec
