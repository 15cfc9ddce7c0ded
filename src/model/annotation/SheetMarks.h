#pragma once

#include "model/annotation/AnnotationClass.h"
#include "model/annotation/TextStyle.h"

// Marks and callouts on sheets. Each is spanned by two points, in mm on the sheet; what its numbers mean is the host's
// business.
namespace aec::drawing {

class CSheetMark final : public CAnnotationClass<CSheetMark, CTextStyleAspect<CModelObject>, ShapeTypes::SheetMark>
{
public:
    static constexpr NewAttribute c_attributes[] = {eAttribute::SheetMarkStyleId, eAttribute::SheetMarkValue269,
                                                    eAttribute::SheetMarkTextStyleId, eAttribute::SheetMarkValue267,
                                                    eAttribute::SheetMarkValue270};
    static constexpr eAttribute c_typeAttributes[] = {eAttribute::SheetMarkTextStyleId, eAttribute::SheetMarkValue269};
    static auto members(auto& mark) { return std::tie(mark.m_firstCorner, mark.m_secondCorner); }

    explicit CSheetMark(const ObjectHost& host) : CAnnotationClass(host) {}

    const MbCartPoint& getFirstCorner() const { return m_firstCorner; }
    void setFirstCorner(const MbCartPoint& corner) { m_firstCorner = corner; }
    const MbCartPoint& getSecondCorner() const { return m_secondCorner; }
    void setSecondCorner(const MbCartPoint& corner) { m_secondCorner = corner; }

    int getValue267() const { return getAttribute(eAttribute::SheetMarkValue267).asInt(); }
    void setValue267(int value) { setAttributeAndNotify(eAttribute::SheetMarkValue267, value); }
    int getValue269() const { return getAttribute(eAttribute::SheetMarkValue269).asInt(); }
    void setValue269(int value) { setAttributeAndNotify(eAttribute::SheetMarkValue269, value); }
    int getValue270() const { return getAttribute(eAttribute::SheetMarkValue270).asInt(); }
    void setValue270(int value) { setAttributeAndNotify(eAttribute::SheetMarkValue270, value); }

    MarkStyleDescription getMarkStyle() const;

    void move(const MbVector& by);
    MbRect getPlanExtents() const;

private:
    MbCartPoint m_firstCorner;
    MbCartPoint m_secondCorner;
};

// Lines of text that point at something.
class CSheetCallout final
    : public CAnnotationClass<CSheetCallout, CTextStyleAspect<CModelObject>, ShapeTypes::SheetCallout>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::SheetCalloutValue274, eAttribute::SheetCalloutValue275, eAttribute::SheetCalloutValue272,
        eAttribute::SheetCalloutTextStyleId, eAttribute::SheetCalloutValue276};
    static constexpr eAttribute c_typeAttributes[] = {
        eAttribute::SheetCalloutValue274, eAttribute::SheetCalloutValue275, eAttribute::SheetCalloutTextStyleId,
        eAttribute::SheetCalloutValue272};
    static auto members(auto& callout)
    {
        return std::tie(callout.m_firstPoint, callout.m_secondPoint, callout.m_lines);
    }

    explicit CSheetCallout(const ObjectHost& host) : CAnnotationClass(host) {}

    const MbCartPoint& getFirstPoint() const { return m_firstPoint; }
    void setFirstPoint(const MbCartPoint& point) { m_firstPoint = point; }
    const MbCartPoint& getSecondPoint() const { return m_secondPoint; }
    void setSecondPoint(const MbCartPoint& point) { m_secondPoint = point; }
    const std::vector<std::wstring>& getLines() const { return m_lines; }
    void setLines(std::vector<std::wstring> lines) { m_lines = std::move(lines); }
    void clearLines() { m_lines.clear(); }

    int getValue272() const { return getAttribute(eAttribute::SheetCalloutValue272).asInt(); }
    void setValue272(int value) { setAttributeAndNotify(eAttribute::SheetCalloutValue272, value); }
    int getValue274() const { return getAttribute(eAttribute::SheetCalloutValue274).asInt(); }
    void setValue274(int value) { setAttributeAndNotify(eAttribute::SheetCalloutValue274, value); }
    int getValue275() const { return getAttribute(eAttribute::SheetCalloutValue275).asInt(); }
    void setValue275(int value) { setAttributeAndNotify(eAttribute::SheetCalloutValue275, value); }
    int getValue276() const { return getAttribute(eAttribute::SheetCalloutValue276).asInt(); }
    void setValue276(int value) { setAttributeAndNotify(eAttribute::SheetCalloutValue276, value); }

    void move(const MbVector& by);
    MbRect getPlanExtents() const;

private:
    MbCartPoint m_firstPoint;
    MbCartPoint m_secondPoint;
    std::vector<std::wstring> m_lines;
};

} // namespace aec::drawing
