/*
 * Lets work be split by the kind of model object without casts at the place of use. The accept of
 * an object, in CShapeClass, calls visit with the object itself, and overload resolution picks the
 * operation at compile time; the virtual call then reaches the visitor's override. One template
 * yields two interfaces, one that gets objects as const and one that may change them. The object
 * classes are only declared, since references to them need no more.
 */
#pragma once

#include <type_traits>

namespace aec {

class CAirAccessory;
class CAirComponent;
class CAirEquipment;
class CDistributionBoard;
class CEmbeddedView;
class CFlowSegment;
class CLightFixture;
class CMepEquipment2;
class CMepRoute;
class CPipeAccessory;
class CPipeComponent;
class CPlumbingFixture;
class CRoutePoint;
class CSheetHatch;
class CSheetLine;
class CSheetText;
class CWiringAccessory;

namespace drawing {
class CAngularDimension;
class CAreaShape;
class CAssemblyShape;
class CAxis;
class CBeam;
class CBuildingElementShape;
class CColumn;
class CDiametralDimension;
class CEmbeddedShape;
class CEmbeddedTabularShape;
class CFacade;
class CHole;
class CIfcMeshShape;
class CLevel;
class CLine3D;
class CLinearDimension;
class CLinearShape;
class CLogicConstraintShape;
class CPlate;
class CRadialDimension;
class CRailingByObject;
class CRamp;
class CRebar;
class CRegionShape;
class CRoof;
class CRoom;
class CSection;
class CSectionProfileShape;
class CSheetAxis;
class CSheetCallout;
class CSheetElevationMark;
class CSheetMark;
class CSheetSection;
class CSingleFooting;
class CStairway;
class CTextShape;
} // namespace drawing

// Work that depends on the kind of object. An object calls the operation of its class or of the nearest base that has
// one: a wall that of linear shapes, a door that of holes. What a visitor doesn't override does nothing.
template <template <class> class Access>
class ShapeVisitorOf
{
public:
    // Virtual, so that a visitor can be deleted through its interface.
    virtual ~ShapeVisitorOf() = default;

    // CShapeClass calls nothing, and reports nothing, for an object that fits no operation here by
    // its class or a base. A new class that visitors should see therefore needs a line of its own
    // or a base that has one.
    virtual void visit(Access<drawing::CLevel>&) {}
    virtual void visit(Access<drawing::CAxis>&) {}
    virtual void visit(Access<drawing::CSection>&) {}
    virtual void visit(Access<drawing::CFacade>&) {}
    virtual void visit(Access<drawing::CLinearShape>&) {} // walls, wall footings, railings
    virtual void visit(Access<drawing::CHole>&) {}        // doors, windows
    virtual void visit(Access<drawing::CColumn>&) {}
    virtual void visit(Access<drawing::CStairway>&) {}
    virtual void visit(Access<drawing::CAreaShape>&) {} // floors, openings
    // Roofs and rooms are area shapes in ShapeTypes, but their own operations are the closer
    // match. A visitor for all area shapes has to override these two as well as that of
    // CAreaShape.
    virtual void visit(Access<drawing::CRoof>&) {}
    virtual void visit(Access<drawing::CRailingByObject>&) {}
    virtual void visit(Access<drawing::CRoom>&) {}
    virtual void visit(Access<drawing::CRamp>&) {}
    virtual void visit(Access<drawing::CIfcMeshShape>&) {}
    virtual void visit(Access<drawing::CSingleFooting>&) {}
    virtual void visit(Access<CSheetLine>&) {}
    virtual void visit(Access<CEmbeddedView>&) {}
    virtual void visit(Access<CSheetHatch>&) {}
    virtual void visit(Access<CSheetText>&) {}
    // There is no operation for dimensions in general, so a visitor has to override each kind that
    // it handles.
    virtual void visit(Access<drawing::CLinearDimension>&) {}
    virtual void visit(Access<drawing::CRadialDimension>&) {}
    virtual void visit(Access<drawing::CSheetElevationMark>&) {}
    virtual void visit(Access<drawing::CDiametralDimension>&) {}
    virtual void visit(Access<drawing::CAngularDimension>&) {}
    virtual void visit(Access<drawing::CSheetAxis>&) {}
    virtual void visit(Access<drawing::CSheetSection>&) {}
    virtual void visit(Access<drawing::CSheetMark>&) {}
    virtual void visit(Access<drawing::CSheetCallout>&) {}
    virtual void visit(Access<drawing::CEmbeddedTabularShape>&) {}
    virtual void visit(Access<drawing::CEmbeddedShape>&) {}
    virtual void visit(Access<drawing::CSectionProfileShape>&) {}
    virtual void visit(Access<drawing::CRegionShape>&) {}
    virtual void visit(Access<drawing::CLogicConstraintShape>&) {}
    virtual void visit(Access<drawing::CRebar>&) {}
    virtual void visit(Access<drawing::CBuildingElementShape>&) {}
    virtual void visit(Access<drawing::CBeam>&) {}
    virtual void visit(Access<CFlowSegment>&) {} // pipes, ducts, electrical circuits
    virtual void visit(Access<drawing::CAssemblyShape>&) {}
    virtual void visit(Access<CMepRoute>&) {}
    virtual void visit(Access<CRoutePoint>&) {}
    virtual void visit(Access<CPlumbingFixture>&) {}
    virtual void visit(Access<drawing::CLine3D>&) {}
    virtual void visit(Access<CMepEquipment2>&) {}
    virtual void visit(Access<CAirEquipment>&) {}
    virtual void visit(Access<drawing::CTextShape>&) {}
    virtual void visit(Access<CPipeAccessory>&) {}
    virtual void visit(Access<CAirAccessory>&) {}
    virtual void visit(Access<CPipeComponent>&) {}
    virtual void visit(Access<CAirComponent>&) {}
    virtual void visit(Access<drawing::CPlate>&) {}
    virtual void visit(Access<CLightFixture>&) {}
    virtual void visit(Access<CWiringAccessory>&) {}
    virtual void visit(Access<CDistributionBoard>&) {}
};

// Overriding one operation hides the other overloads of visit in the derived visitor. Since accept
// takes the interface, it still finds them all.
class IConstShapeVisitor : public ShapeVisitorOf<std::add_const_t>
{};
// Not related to IConstShapeVisitor, as the two arguments make two separate templates classes. An
// override has to match in const: one that takes a const object doesn't override an operation of
// this interface.
class IShapeVisitor : public ShapeVisitorOf<std::type_identity_t>
{};

} // namespace aec
