/*
 * Moves objects in a transaction, brings along what depends on them and asks the host to validate
 * the outcome. A table of rows links each movable class to the function that shifts its data and
 * tells whether height applies to it. A move first widens the set by its followers and lets the
 * terminal solver decide how far equipment can go; only then are openings, shapes, mountings,
 * rooms, route components and associations changed, in that order. Validation comes last, since it
 * has to see the finished state. The mover itself holds only the host's validators and mounter.
 */
#include "model/activities/ShapesMover.h"

#include "aecmath/Curves3D.h"
#include "base/Exceptions.h"
#include "hostapi/IShapeValidator.h"
#include "kernel/Matrix3D.h"
#include "model/activities/ClassRows.h"
#include "model/activities/Followers.h"
#include "model/annotation/AssociativityManager.h"
#include "model/annotation/DrawnShapes.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/SheetAxes.h"
#include "model/annotation/SheetElevationMark.h"
#include "model/annotation/SheetLayerObjects.h"
#include "model/annotation/SheetMarks.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/Beam.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Room.h"
#include "model/elements/Wall.h"
#include "model/mep/ElectricalObjectMounting.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteComponentsMover.h"
#include "model/mep/TerminalPositionSolver.h"
#include "model/openings/AreaOpenings.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePositionParamSolver.h"
#include "model/openings/WallOpenings.h"
#include "model/profiles/LogicConstraintShape.h"
#include "model/reinforcement/Connection.h"
#include "model/reinforcement/Curve3DBasedShape.h"
#include "model/rooms/AutomaticRooms.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/OperationEnvironment.h"
#include "model/storage/ValidationResult.h"

namespace aec {

namespace {

// Works on a copy of the placement, so the shape has not moved until the setter is called.
void move(CPlacementBasedShape& shape, const MbVector3D& by)
{
    MbPlacement3D placement = shape.getPlacement();
    placement.Move(by);
    shape.setPlacement(placement);
}

void move(drawing::CCurve3DBasedShape& shape, const MbVector3D& by)
{
    MbMatrix3D matrix = shape.getMatrix();
    matrix.Move(by);
    shape.setMatrix(matrix);
}

// Its place is that of its axis.
void move(drawing::CBeam& beam, const MbVector3D& by)
{
    if (beam.getBaseline3D())
        beam.setBaseline3D(aecmath::makeOffset(*beam.getBaseline3D(), by));
    std::vector<drawing::BeamConnection> connections = beam.getConnections();
    // The connection points are stored apart from the baseline, so they need the same shift or
    // they would stay behind at the old place.
    for (drawing::BeamConnection& connection : connections)
        connection.point += by;
    beam.setConnections(std::move(connections));
}

void move(drawing::CLogicConstraintShape& shape, const MbVector3D& by)
{
    // The positions are points in plan, so by.z has no effect here; the row of this class says
    // Space::Plan to match.
    std::vector<MbCartPoint> positions = shape.getPositions();
    for (MbCartPoint& position : positions)
        position.Move({by.x, by.y});
    shape.setPositions(std::move(positions));
}

void move(drawing::CRoom& room, const MbVector3D& by)
{
    room.movePoints({by.x, by.y});
    // The outline points and the placement are stored separately and both have to move. The cast
    // selects the overload for placements; without it this function would call itself without end.
    move(static_cast<CPlacementBasedShape&>(room), by);
}

// What drawings are made of moves itself.
template <class Shape>
requires requires(Shape& shape, MbVector by)
{
    shape.move(by);
}
// Drops the height, since these classes take a vector in plan. A class that is moved by this
// overload needs a row with Space::Plan, or the matrix given to the transaction would hold a
// height that the object itself did not get.
void move(Shape& shape, const MbVector3D& by)
{
    shape.move(MbVector(by.x, by.y));
}
void move(drawing::CLine3D& line, const MbVector3D& by)
{
    line.move(by);
}
// It goes where its stair or ramp goes.
void move(drawing::CRailingByObject&, const MbVector3D&) {}

void move(CConnection& joint, const MbVector3D& by)
{
    // A joint without a base has no place of its own to shift.
    if (!joint.getBase())
        return;
    MbMatrix3D matrix;
    matrix.Move(by);
    CConnectionBase base = *joint.getBase();
    base.transform(matrix);
    joint.setBase(base);
}

// Tells whether a class takes the height of a move. A move by (1, 2, 3) reaches a Plan class as
// (1, 2, 0).
enum class Space
{
    Plan,
    All
};

// Links a class to its move. The function does not look at space itself: whoever calls it has to
// clear the height first.
struct Row
{
    TypeCode type;
    Space space;
    void (*move)(IModelObject&, const MbVector3D&);
};

// The cast is unchecked, so a row may only be used on an object that findClassRow matched with it.
// The cast also picks the overload, by the class of the row and not by the object's actual class.
// As the call is qualified, an overload of move has to be declared above this template to be
// found.
template <class Shape, Space space = Space::All>
constexpr Row row{Shape::c_typeCode, space,
                  [](IModelObject& object, const MbVector3D& by) { aec::move(static_cast<Shape&>(object), by); }};

// A row for each class that keeps a place beside its placement, and for each that has no placement.
constexpr Row c_rows[] = {
    row<drawing::CCurve3DBasedShape>,
    row<CPlacementBasedShape>,
    row<drawing::CLogicConstraintShape, Space::Plan>,
    row<drawing::CBeam>,
    row<drawing::CRoom>,
    row<drawing::CLine3D>,
    row<drawing::CAxis, Space::Plan>,
    row<drawing::CSection, Space::Plan>,
    row<drawing::CFacade, Space::Plan>,
    row<drawing::CRegionShape, Space::Plan>,
    row<drawing::CSectionProfileShape, Space::Plan>,
    row<drawing::CEmbeddedShape, Space::Plan>,
    row<drawing::CEmbeddedTabularShape, Space::Plan>,
    row<CEmbeddedView, Space::Plan>,
    row<CSheetHatch, Space::Plan>,
    row<CSheetLine, Space::Plan>,
    row<CSheetText, Space::Plan>,
    row<drawing::CSheetAxis, Space::Plan>,
    row<drawing::CSheetSection, Space::Plan>,
    row<drawing::CSheetMark, Space::Plan>,
    row<drawing::CSheetCallout, Space::Plan>,
    row<drawing::CSheetElevationMark, Space::Plan>,
    row<drawing::CRailingByObject>,
    row<CConnection>,
};

// The kinds that a host checks, in this order: first those that stand alone and the objects as a whole, then others
// that stand alone, at last those that depend on others.
constexpr TypeCode c_mainTypes[] = {ShapeTypes::Axis.code,       ShapeTypes::Wall.code,
                                    ShapeTypes::Beam.code,       ShapeTypes::Railing.code,
                                    ShapeTypes::Column.code,     ShapeTypes::Floor.code,
                                    ShapeTypes::Roof.code,       ShapeTypes::Room.code,
                                    ShapeTypes::SheetHatch.code, ShapeTypes::SectionProfileShape.code};
constexpr TypeCode c_otherTypes[] = {ShapeTypes::Stairway.code,
                                     ShapeTypes::Section.code,
                                     ShapeTypes::Facade.code,
                                     ShapeTypes::Ramp.code,
                                     ShapeTypes::IfcMeshShape.code,
                                     ShapeTypes::BuildingElementShape.code,
                                     ShapeTypes::SingleFooting.code,
                                     ShapeTypes::WallFooting.code,
                                     ShapeTypes::SheetLine.code,
                                     ShapeTypes::EmbeddedView.code,
                                     ShapeTypes::SheetText.code,
                                     ShapeTypes::LinearDimension.code,
                                     ShapeTypes::SheetElevationMark.code,
                                     ShapeTypes::RadialDimension.code,
                                     ShapeTypes::DiametralDimension.code,
                                     ShapeTypes::AngularDimension.code,
                                     ShapeTypes::SheetAxis.code,
                                     ShapeTypes::SheetSection.code,
                                     ShapeTypes::SheetMark.code,
                                     ShapeTypes::SheetCallout.code,
                                     ShapeTypes::Rebar.code,
                                     39, // a class that only hosts have
                                     ShapeTypes::EmbeddedShape.code,
                                     ShapeTypes::RoutePoint.code,
                                     ShapeTypes::PlumbingFixture.code,
                                     ShapeTypes::AssemblyShape.code,
                                     ShapeTypes::Line3D.code,
                                     ShapeTypes::Hatch.code,
                                     ShapeTypes::MepEquipment2.code,
                                     ShapeTypes::AirEquipment.code,
                                     ShapeTypes::TextShape.code,
                                     ShapeTypes::Plate.code};
constexpr TypeCode c_dependentTypes[] = {BaseTypes::Hole,
                                         ShapeTypes::Opening.code,
                                         ShapeTypes::RailingByObject.code,
                                         ShapeTypes::PipeAccessory.code,
                                         ShapeTypes::AirAccessory.code,
                                         ShapeTypes::PipeComponent.code,
                                         ShapeTypes::AirComponent.code,
                                         ShapeTypes::MepPipe.code,
                                         ShapeTypes::AirDuct.code,
                                         ShapeTypes::LineElectricalCircuit.code,
                                         ShapeTypes::DistributionBoard.code,
                                         ShapeTypes::LightFixture.code,
                                         ShapeTypes::WiringAccessory.code};

// Throws when a linear shape in the set is joined with an existing shape outside it. If wall 1 is
// joined with 2 and 3, moving 1 and 2 fails as long as 3 exists. Shapes that are not linear are
// passed over.
void checkThatJointsMoveWhole(const CObjectSet& objects)
{
    for (const IModelObject* object : objects) {
        const auto* shape = shapeCast<drawing::CLinearShape>(object);
        for (const std::uint32_t id : shape ? shape->getConnectedShapeIds() : CItemIdSet())
            if (!objects.has(id) && objects.getProvider().get(id)) // those that are gone don't hold it
                AEC_THROW(AecException, L"Objects relations are not in consistent state");
    }
}

// Openings that move by themselves.
CItemIdSet findLoneHoles(const CObjectSet& objects)
{
    CItemIdSet holes;
    for (const IModelObject* object : objects)
        if (const auto* hole = shapeCast<drawing::CHole>(object))
            if (!hole->getMainWallIds().intersects(objects.getIds()))
                holes.insert(hole->getId());
    return holes;
}

// They stay in their walls and go along them.
void moveAlongWalls(const CItemIdSet& holes, const MbVector3D& by, ITransaction& transaction)
{
    const drawing::CHolePositionParamSolver solver(transaction);
    for (const std::uint32_t id : holes) {
        auto& hole = *shapeCast<drawing::CHole>(transaction.getForModify(id));
        // The height is applied directly, as the solver below is given only the plan part of the
        // move.
        hole.setPlacementZ(hole.getPlacementZ() + by.z);
        // The solver turns the wanted shift into a position for the opening. When it finds none,
        // the opening keeps its place in plan, but the change of height above remains.
        if (const auto position = solver.calculateFromBaseData(hole, {by.x, by.y}))
            drawing::applyHolePosition(hole, position, transaction);
    }
    // Done once for all openings after the last has its new place, against all the walls in the
    // transaction. Without lone openings there is nothing to check.
    if (!holes.empty())
        drawing::validateAfterChange(holes, transaction.getIdsByType(drawing::CWall::c_typeCode), {}, transaction);
}

} // namespace

void moveAlone(IModelObject& object, const MbVector3D& by)
{
    // An object whose class has no row is left as it is, without an error. That is how levels stay
    // in place.
    if (const Row* row = findClassRow(c_rows, object))
        row->move(object, {by.x, by.y, row->space == Space::All ? by.z : 0});
}

std::shared_ptr<IValidationResult> CShapesMover::move(const CItemIdSet& ids, const MbVector3D& by,
                                                      ITransaction& transaction) const
{
    // Looks only at the ids that were asked for, before followers are added. A joined shape has to
    // be named by the caller, even if it would have come along as a follower. The check precedes
    // every change, so a throw leaves the transaction as it was.
    checkThatJointsMoveWhole({transaction, ids});
    return moveApart(ids, by, transaction);
}

std::shared_ptr<IValidationResult> CShapesMover::moveApart(const CItemIdSet& ids, const MbVector3D& by,
                                                           ITransaction& transaction) const
{
    CObjectSet objects(transaction, ids);
    // Lone openings are left out of the search, so they bring no followers of their own.
    objects |= findFollowers(objects.getIds() - findLoneHoles(objects), transaction);
    activity::CTerminalPositionSolver terminals;
    // Has to come before the first change: null tells the caller that nothing has moved.
    if (!terminals.solve(objects.getIds(), by, transaction))
        return nullptr;

    // Asked again because the set may have grown. An opening whose wall has joined as a follower
    // is no longer lone and now moves with the wall.
    const CItemIdSet loneHoles = findLoneHoles(objects);
    moveAlongWalls(loneHoles, by, transaction);
    for (const IModelObject* object : objects) {
        const Row* row = findClassRow(c_rows, *object);
        if (!row || loneHoles.has(object->getId()))
            continue;
        const auto terminal = terminals.getMoves().find(object->getId());
        // The solver may have set a different way for an object, such as equipment that its routes
        // hold back; the rest go by the full vector.
        const MbVector3D& way = terminal == terminals.getMoves().end() ? by : terminal->second;
        // The height is cleared here although moveAlone does it too, because the same vector also
        // goes into the matrix for the transaction, and both must tell of the same move.
        const MbVector3D vector(way.x, way.y, row->space == Space::All ? way.z : 0);
        // The stored object is const here, so a copy is moved and then handed to the transaction.
        const std::unique_ptr<IModelObject> moved = object->clone();
        moveAlone(*moved, vector);
        // Only openings that move with a wall get here, the lone ones were skipped above. Their
        // base data holds a place in plan of its own, which would otherwise still point to where
        // the wall was.
        if (auto* hole = shapeCast<drawing::CHole>(moved.get())) {
            drawing::CHoleSpreadingData data = hole->getBaseData();
            data.move({vector.x, vector.y});
            hole->setBaseData(std::move(data));
        }
        MbMatrix3D matrix;
        matrix.Move(vector);
        transaction.transform(*moved, matrix);
    }
    if (m_terminalMounter)
        for (const std::uint32_t id : filterElectricalObjects(objects.getIds(), transaction))
            if (!terminals.isCarried(id) && terminals.getMoves().at(id).Length2() > 0)
                remountElectricalObject(id, *m_terminalMounter, transaction);
    drawing::updateAutomaticRoomsAfterMove(objects.getIds(), transaction);
    CItemIdSet followed = terminals.getFollowedIds();
    const CItemIdSet routes = filterByTypes(transaction, objects.getIds(), {CMepRoute::c_typeCode}).getIds();
    // What already followed through the solver is taken out of the moved objects and passed along
    // with the routes instead. The ids that come back join followed, so that they are validated
    // too.
    followed |= moveRouteComponents(objects.getIds() - followed, routes | followed, by, transaction);
    // A move by zero leaves associations intact, but the objects are still validated.
    if (!by.IsZero())
        CAssociativityManager(transaction).breakAssociationsOfMovedShapes(objects.getIds());
    return validate(objects.getIds() | followed, transaction);
}

std::shared_ptr<IValidationResult> CShapesMover::validate(const CItemIdSet& ids, ITransaction& transaction) const
{
    // Built from the final state and shared by all the checks by type below, so nothing may be
    // moved after this point.
    const COperationEnvironment environment(ids, eRelationsEnvironment::All, transaction);
    const auto result = std::make_shared<CValidationComplexResult>();
    for (const TypeCode type : c_mainTypes)
        result->addResult(m_shapeValidator.validate(type, environment, transaction));
    if (m_objectsValidator)
        result->addResult(m_objectsValidator->validateObjects(ids, transaction));
    for (const TypeCode type : c_otherTypes)
        result->addResult(m_shapeValidator.validate(type, environment, transaction));

    // Taken after the independent kinds and the host's check of whole objects, so that the
    // dependents can be judged knowing what has failed. It is a copy: what the loop below finds
    // invalid is not passed on to later dependent kinds.
    const CItemIdSet invalid = result->getInvalidObjects();
    for (const TypeCode type : c_dependentTypes)
        result->addResult(m_shapeValidator.validateDependents(type, environment, invalid, transaction));
    return result;
}

} // namespace aec
