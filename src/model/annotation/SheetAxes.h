/*
 * Holds axes and section lines as flat elements on a sheet, each with an optional association to a
 * view. The base template compares, copies, moves and remaps these two, and passes each
 * comparison, copy and remapping on to the annotation class as well. Labels, names, offsets and
 * styles are not fields but attributes, written through setAttributeAndNotify. After a copy the
 * association still names the old view until remapIds has run.
 */
#pragma once

#include "aecmath/Element2D.h"
#include "aecmath/Rotation.h"
#include "model/annotation/AnnotationClass.h"
#include "model/annotation/TextStyle.h"
#include "model/annotation/ViewAssociation.h"
#include "model/core/NamedObject.h"
#include "values/Value.h"

#include <optional>

// Axes and section lines as sheets show them, in mm on the sheet. They may follow one of the model's as a view on the
// same sheet shows it.
namespace aec::drawing {

// A class of such lines. What it follows counts among its ids.
template <class Shape, const ShapeType& type>
class CSheetReferenceClass : public CAnnotationClass<Shape, CTextStyleAspect<CModelObject>, type>
{
    using Annotation = CAnnotationClass<Shape, CTextStyleAspect<CModelObject>, type>;

public:
    const aecmath::CElement2D& getElement() const { return m_element; }
    // A plain assignment: it neither notifies, as the attribute setters do, nor checks the
    // element. Ask isDegenerate afterwards.
    void setElement(const aecmath::CElement2D& element) { m_element = element; }

    const std::optional<ViewAssociation>& getAssociation() const { return m_association; }
    // Passing an empty optional ends the association; the element stays as it is.
    void setAssociation(const std::optional<ViewAssociation>& association) { m_association = association; }

    bool isEqualData(const IModelObject& other) const override
    {
        const auto* shape = shapeCast<Shape>(&other);
        // The cast gives null for an object of another class, which then counts as different. The
        // association is left out here, since isEqualIds compares it: two lines of the same shape
        // that follow different views have equal data but different ids.
        return shape && m_element == shape->getElement() && Annotation::isEqualData(other);
    }
    bool isEqualIds(const IModelObject& other) const override
    {
        const auto* shape = shapeCast<Shape>(&other);
        return shape && m_association == shape->getAssociation() && Annotation::isEqualIds(other);
    }
    void remapIds(const IdMap& ids) override // a copy follows in the copy of its view, or nothing
    {
        // The base remaps its own ids first; the association is not known to it and has to be
        // handled here.
        Annotation::remapIds(ids);
        // Only the id of the view is exchanged; anything else in the association stays as it was.
        if (m_association)
            m_association->viewId = ids(m_association->viewId);
        // ItemNoName as the new id means that there is no view to follow. The whole association is
        // dropped then, so that no line is left pointing to a view without a name; its element is
        // kept.
        if (m_association && m_association->viewId == ReservedItemId::ItemNoName)
            m_association.reset();
    }
    void copyDataTo(Shape& target) const
    {
        // Base data first, then the two fields of this class. A field added here has to be added
        // to this method and to one of the comparisons too, or copies lose it unnoticed.
        Annotation::copyDataTo(target);
        target.setElement(m_element);
        target.setAssociation(m_association);
    }

    // Moves the line alone. An association stays in place and is not adjusted.
    void move(const MbVector& by) { m_element.move(by); }

protected:
    using Annotation::Annotation;

private:
    aecmath::CElement2D m_element;
    // Empty for a line that follows nothing.
    std::optional<ViewAssociation> m_association;
};

class CSheetAxis final : public CSheetReferenceClass<CSheetAxis, ShapeTypes::SheetAxis>
{
public:
    // The text style id stands in this list and again in c_typeAttributes; a change to it has to
    // keep both in step.
    static constexpr NewAttribute c_attributes[] = {eAttribute::SheetAxisLabel, eAttribute::SheetAxisHeadOffset,
                                                    eAttribute::SheetAxisTextStyleId,
                                                    eAttribute::SheetAxisDisplayOption};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::SheetAxisTextStyleId};

    explicit CSheetAxis(const ObjectHost& host) : CSheetReferenceClass(host) {}

    bool isArc() const;

    std::wstring getLabel() const { return getAttribute(eAttribute::SheetAxisLabel).asString(); }
    void setLabel(const std::wstring& label) { setAttributeAndNotify(eAttribute::SheetAxisLabel, label); }
    double getHeadOffset() const { return getAttribute(eAttribute::SheetAxisHeadOffset).asDouble(); }
    void setHeadOffset(double offset) { setAttributeAndNotify(eAttribute::SheetAxisHeadOffset, offset); }
    int getDisplayOption() const { return getAttribute(eAttribute::SheetAxisDisplayOption).asInt(); } // for the host
    void setDisplayOption(int option) { setAttributeAndNotify(eAttribute::SheetAxisDisplayOption, option); }

    // In mm on the sheet. getPlanExtents counts it in addition to the head offset, so a bigger
    // head also widens the extents.
    static constexpr double getHeadRadius() { return 4; }

    // Of the line alone.
    MbRect getRect(const MbMatrix& matrix = {}) const { return getElement().getGabarit(matrix); }
    // The same rectangle as a box without height; heads are not part of it, unlike in
    // getPlanExtents.
    MbCube getCube(const MbMatrix& matrix = {}) const { return aecmath::toFlatBox(getRect(matrix)); }

    // Uses different limits for arcs and for segments.
    bool isDegenerate() const override;
    AttributeSet getConditionalAttributesB() const override;
    // With the room for heads, so it is larger than getRect and not a replacement for it.
    MbRect getPlanExtents() const;
};

class CSheetSection final : public CSheetReferenceClass<CSheetSection, ShapeTypes::SheetSection>, public INamedObject
{
public:
    static constexpr NewAttribute c_attributes[] = {{eAttribute::SheetSectionName, NewAttribute::Initial},
                                                    eAttribute::SheetSectionEndOffset,
                                                    eAttribute::SheetSectionTextStyleId};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::SheetSectionTextStyleId};
    static auto members(auto& section) { return std::tie(section.m_isStepped); }

    explicit CSheetSection(const ObjectHost& host) : CSheetReferenceClass(host) {}

    bool isStepped() const { return m_isStepped; } // see CSection
    void setStepped(bool isStepped) { m_isStepped = isStepped; }

    // Name and setter override INamedObject, so code that knows only that interface reads and
    // writes the same attribute.
    std::wstring getName() const override { return getAttribute(eAttribute::SheetSectionName).asString(); }
    void setName(const std::wstring& name) override { setAttributeAndNotify(eAttribute::SheetSectionName, name); }
    double getEndOffset() const { return getAttribute(eAttribute::SheetSectionEndOffset).asDouble(); }
    void setEndOffset(double offset) { setAttributeAndNotify(eAttribute::SheetSectionEndOffset, offset); }

    bool isValid() const;
    // Tied to isValid: a section whose element is no section line is degenerate whatever its
    // length.
    bool isDegenerate() const override { return !isValid(); }
    MbRect getPlanExtents() const;

private:
    // Kept as a field, not as an attribute, and therefore listed in members(); its setter sends no
    // notification.
    bool m_isStepped = false;
};

} // namespace aec::drawing
