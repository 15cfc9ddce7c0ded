/*
 * Builds a project from a seed, for tests that want unusual models in large variety. Styles come
 * first, then two levels and two walls, then random objects and openings, and at the end walls,
 * area openings and rooms may be worked out. This order matters, since later steps draw ids that
 * are meant to hit what earlier ones made. The random choices share one generator, so adding or
 * moving a draw changes what follows for the same seed. Setters that may reject a value run inside
 * attempt(), and the object is used with whatever it accepted.
 */
#pragma once

#include "aecmath/Contours.h"
#include "kernel/Arc.h"
#include "kernel/Line3D.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/elements/Beam.h"
#include "model/elements/BuildingElementStyle.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Roof.h"
#include "model/elements/Wall.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/MepPipeStyleDescription.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"
#include "model/mepstyles/PipeAccessoryStyle.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Hole.h"
#include "model/openings/WindowStyleDesc.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/RebarGeometrySource.h"
#include "refhost/Project.h"

#include <random>

namespace refhost::test {

using namespace aec;
using namespace aec::drawing;

// A project of random objects of every kind that the host can make, most of them odd: without level, style or body,
// with sizes of nothing, on walls and routes that are gone, and owning each other.
class CRandomProject
{
public:
    explicit CRandomProject(unsigned seed) : m_random(seed)
    {
        addStyles();
        // These come before anything that calls drawId(), which counts from the first level.
        for (const double elevation : {0., 3000.})
            m_levels.push_back(project.add<CLevel>([&](CLevel& level) { level.setElevation(elevation); }));
        addWall({0, 0}, {5000, 0});
        addWall({5000, 0}, {5000, 4000});
        for (int i = draw(5, 25); i > 0; --i)
            addObject();
        for (int i = draw(0, 4); i > 0; --i)
            addOpening();
        if (draw(0, 1) == 0)
            project.connectWalls();
        if (draw(0, 1) == 0)
            project.connectAreaOpenings();
        if (draw(0, 1) == 0)
            project.findRooms();
    }

    Project project{L"Random"};

private:
    static constexpr TypeCode c_lastTypeCode = 120;
    static constexpr int c_styles = 3; // of each kind, from id 2 on

    // Both ends are included.
    int draw(int from, int to) { return std::uniform_int_distribution(from, to)(m_random); }
    template <class Value>
    Value pick(std::initializer_list<Value> values)
    {
        // The whole list is worked out before one value is taken, so entries that draw numbers
        // themselves do so even when they are not picked. The list must not be empty.
        return values.begin()[draw(0, int(values.size()) - 1)];
    }
    // 300 stands twice and so comes up in 2 of 11 draws, which keeps some sizes ordinary among the
    // zero, negative and tiny ones.
    double drawSize() { return pick({0., -1., 1e-7, 0.5, 1., 90., 300., 300., 1000., 3000., 2e4}); }
    std::uint32_t drawId()
    {
        // Either no object, a low number, or one counted from the first level on. The last range
        // may reach past the objects that exist, and nothing checks the kind of what is hit.
        return pick({0u, ReservedItemId::ItemNoName, std::uint32_t(draw(1, 12)),
                     m_levels.front() + std::uint32_t(draw(0, 30))});
    }
    CItemIdSet drawIds()
    {
        CItemIdSet ids;
        for (int i = draw(0, 3); i > 0; --i)
            ids.insert(drawId());
        return ids;
    }
    // A grid of 500 with 13 steps each way, coarse enough for points to coincide and lines to
    // overlap now and then.
    MbCartPoint drawPoint() { return {500. * draw(0, 12), 500. * draw(0, 12)}; }
    MbCartPoint3D drawPoint3D() { return {500. * draw(0, 12), 500. * draw(0, 12), 500. * draw(0, 6)}; }
    MbPlacement3D drawPlacement()
    {
        // Upright in half the cases, otherwise lying or upside down. The X axis is at right angles
        // to each of these, so the placement itself stays valid.
        const MbVector3D axis = pick({MbVector3D::zAxis, MbVector3D::zAxis, MbVector3D::yAxis, -MbVector3D::zAxis});
        return {drawPoint3D(), axis, MbVector3D::xAxis};
    }
    // Covers an empty text, a quote and backslashes, which have to be escaped in a STEP file,
    // characters beyond ASCII and a line break.
    std::wstring drawText() { return pick<const wchar_t*>({L"", L"A'\\X\\1", L"\x6F22\x1F600", L"\n", L"Wall"}); }

    CValue drawValue(const CValue& old)
    {
        // The new value keeps the type of the old one; types not listed here are left unchanged.
        switch (old.getTypeId()) {
        case eValueType::Integer:
            return 2; // the highest alignment, and the first style
        case eValueType::Unsigned:
            // From 1 to 4, while the styles start at 2, so one in four names none of those added
            // here.
            return unsigned(draw(1, c_styles + 1));
        case eValueType::Real:
            return drawSize();
        case eValueType::Boolean:
            return draw(0, 1) == 0;
        case eValueType::Text:
            return drawText();
        default:
            return old;
        }
    }

    aecmath::CElement2D drawBaseline()
    {
        // The shapes range from nothing and a line without length to a plain rectangle of 3000 by
        // 2000. Polylines may cross or fold back on themselves, and the radius of the arc may be
        // zero or negative.
        const MbCartPoint a = drawPoint(), b = drawPoint(), c = drawPoint();
        switch (draw(0, 6)) {
        case 0:
            return aecmath::Empty;
        case 1:
            return aecmath::LineSegment(a, a);
        case 2:
            return aecmath::LineSegment(a, b);
        case 3:
            return aecmath::CElement2D(MbContour::Polyline(std::vector{a, b, c}, draw(0, 1) == 0));
        case 4:
            return aecmath::CElement2D(MbContour::Polyline(std::vector{a, b, c, drawPoint()}, true));
        case 5:
            return aecmath::CElement2D(new MbArc(a, drawSize()));
        default:
            return aecmath::CElement2D(aecmath::createRectContour({a.x, a.y, a.x + 3000, a.y + 2000}));
        }
    }
    SPtr<const MbContour3D> drawPath()
    {
        std::vector<SPtr<MbCurve3D>> pieces;
        // Each piece starts where the last one ended, so the path has no gaps. It may have no
        // pieces at all.
        MbCartPoint3D from = drawPoint3D();
        for (int i = draw(0, 3); i > 0; --i) {
            const MbCartPoint3D to = drawPoint3D();
            pieces.emplace_back(new MbLineSegment3D(from, to));
            from = to;
        }
        return new MbContour3D(std::move(pieces));
    }

    // The model may refuse what is odd.
    template <class Change>
    static void attempt(Change change)
    {
        try {
            // Only standard exceptions are swallowed; what the change did before it threw stays
            // done.
            change();
        } catch (const std::exception&) {
        }
    }

    template <class Shape, class Change>
    static void change(IModelObject& object, Change change)
    {
        // Does nothing for an object of another kind, so fill() can go through all the kinds
        // without asking first.
        if (auto* shape = dynamic_cast<Shape*>(&object))
            attempt([&] { change(*shape); });
    }

    void addStyles();

    void addWall(const MbCartPoint& from, const MbCartPoint& to)
    {
        project.add<CWall>([&](CWall& wall) {
            // On the upper of the two levels. The two walls made by the constructor meet at (5000,
            // 0).
            wall.setLevelId(m_levels.back());
            wall.setGlobalBaseline(aecmath::LineSegment(from, to));
        });
    }

    void addObject()
    {
        std::unique_ptr<IModelObject> object;
        // Not each code gives an object, so it draws until one does.
        while (!object)
            object = project.createObject(TypeCode(draw(1, c_lastTypeCode)));
        // Filled before it enters the model, so the setters work on an object that is not yet part
        // of it.
        fill(*object);
        project.edit([&](ITransaction& model) { model.create(std::move(object)); });
    }
    void fill(IModelObject& object);

    void addOpening()
    {
        const MbCartPoint point = drawPoint();
        // The wall comes from drawId() and may be no wall, or nothing at all.
        project.addOpening({.point = {point.x, point.y, 0}, .offset = drawSize(), .supportWallId = drawId()},
                           {{.kind = aecmath::ePrimitiveForm(draw(1, 4)), .height = drawSize(), .width = drawSize()},
                            pick({eCuttingMode::Straight, eCuttingMode::Along})},
                           drawSize(), {pick({ShapeTypes::Door.code, ShapeTypes::Window.code}), drawId(), drawSize()});
    }

    std::mt19937 m_random;
    // The lower level is first, the upper one last.
    std::vector<std::uint32_t> m_levels;
};

inline void CRandomProject::addStyles()
{
    const StyleSource& styles = project.styles();
    const auto drawMaterialId = [&] { return MaterialId(draw(1, c_styles + 1)); };
    // Three materials and three sandwiches of one layer, which get the ids 2 to 4 of their kind. A
    // layer may name a material that is added only in a later round, or none of them.
    for (int i = 0; i < c_styles; ++i) {
        styles.add(Material{.name = drawText(), .massDensity = drawSize()});
        styles.add(Sandwich{._layers = {{drawMaterialId(), std::nullopt}},
                            .name = drawText(),
                            .sandwichType = Sandwich::c_oneLayerTypes});
    }
    for (int i = 0; i < c_styles; ++i) {
        // These follow the three above and so get the ids 5 to 7, which fill() relies on. They
        // have from no layers to three, each with or without a thickness.
        Sandwich sandwich{.name = drawText()};
        for (int layer = draw(0, 3); layer > 0; --layer)
            sandwich._layers.push_back({drawMaterialId(), draw(0, 1) == 0 ? std::nullopt : std::optional(drawSize())});
        styles.add(sandwich);

        CDoorStyleDesc door;
        // One leaf ends at 0.5 and the other starts there, so they meet in the middle.
        door.setLeafs({{.end = 0.5, .kind = eDoorLeafKind(draw(0, 7))}, {.start = 0.5}});
        door.leaf.depth = drawSize();
        door.lining = {draw(0, 1) == 0, drawSize(), drawSize()};
        door.transom = {unsigned(draw(0, 3)), drawSize(), drawSize()};
        door.setParametric(draw(0, 2) > 0);
        styles.add(door);
        CWindowStyleDesc window;
        // Dividing by 2. gives 0, 0.5 or 1, so the sash may have no width and the impost may stand
        // right at an edge.
        window.sashes = {{{0, 0, draw(0, 2) / 2., 1}, eSashType(draw(0, 10))}};
        window.verticalImposts = {{draw(0, 2) / 2., 0, 1}};
        window.frameThickness = drawSize();
        window.setParametric(draw(0, 2) > 0);
        styles.add(window);

        for (const eStyleType type : {eStyleType::eColumnStyle, eStyleType::eBeamStyle, eStyleType::ePlateStyle})
            attempt([&] {
                // The drawn sizes may not leave room for the fixed 8 and 12, and a section can be
                // refused. There may then be fewer than three styles of that type.
                const aecmath::ProfileIShapeDesc section{drawSize(), drawSize(), 8, 12, drawSize()};
                styles.getSectionStyles(type).registerStyle(
                    {getStyleTypeGuid(type), 0, drawText(), CParametrizedSectionProfile(section)});
            });

        CBuildingElementStyle element;
        element.setName(drawText());
        // Half of these styles have a model, though an empty one; the others have none.
        if (draw(0, 1) == 0)
            element.setModelId(project.styles().modelStorage().addModel(SPtr<MbModel>(new MbModel)));
        element.setUniformScale(drawSize());
        styles.add(element);

        styles.add(CPipeAccessoryStyle(ePipeAccessoryCategory(draw(0, 17))));
        styles.add(CAirComponentStyle(eAirComponentCategory(draw(0, 7))));
        styles.add(CMepEquipment2Style(eMepEquipment2Category(draw(0, 9))));
        // The two diameters are drawn apart, so the inner one may be the larger.
        styles.add(CMepPipeStyleDescription(0, drawText(), {.outerDiameter = drawSize(), .innerDiameter = drawSize()}));
        styles.add(CAirDuctStyleDescription(
            0, drawText(), {.section = eDuctSection(draw(0, 1)), .width = drawSize(), .wallThickness = drawSize()}));
        styles.add(CLineElectricalCircuitStyleDescription(0, drawText(),
                                                          {unsigned(draw(0, 7)), unsigned(draw(1, c_styles + 1))}));
    }
}

inline void CRandomProject::fill(IModelObject& object)
{
    // One attribute in six, on average, gets a new value. This comes first, so the calls further
    // down may replace what it set.
    for (const auto& [code, value] : object.getAttributes())
        if (draw(0, 5) == 0)
            attempt([&] { object.setAttributeAndNotify(code, drawValue(value)); });
    if (draw(0, 3) == 0)
        attempt([&] { object.setOwnedIds(drawIds()); });
    // Three in four stand on one of the two real levels; the rest take an id that may be no level.
    change<CLevelBasedShape>(
        object, [&](auto& shape) { shape.setLevelId(draw(0, 3) == 0 ? drawId() : m_levels[std::size_t(draw(0, 1))]); });
    change<CPlacementBasedShape>(object, [&](auto& shape) { shape.setPlacement(drawPlacement()); });
    change<CBaselineBasedShape>(object, [&](auto& shape) { shape.setGlobalBaseline(drawBaseline()); });
    change<CAreaShape>(object, [&](auto& shape) { shape.setAreaShapeValue(drawSize()); });
    // Adds up to 5 to 7, the sandwiches with a varying number of layers, and not the one-layer
    // ones at 2 to 4.
    if (shapeCast<CWall>(&object) || shapeCast<CAreaShape>(&object))
        change<ILayeredMaterialObject>(
            object, [&](auto& element) { element.setMaterialId(std::uint32_t(c_styles + draw(2, c_styles + 1))); });
    change<CRoof>(object, [&](auto& roof) {
        // The baseline must be set by now, as there is one slope for each segment of the outline.
        // Without an outline the list is empty. The angles go from 0 to 90 in steps of 15, and
        // about one in four is left out.
        const SPtr<MbContour> outline = roof.getGlobalBaseline().asContour();
        std::vector<SlopeInfo> slopes;
        for (std::size_t i = outline ? outline->GetSegmentsCount() : 0; i > 0; --i)
            slopes.push_back({draw(0, 3) == 0 ? std::nullopt : std::optional(15. * draw(0, 6)), drawSize(), 0});
        roof.setSlopesInfo(slopes);
    });
    change<CBeam>(object, [&](auto& beam) { beam.setBaseline3D(new MbLineSegment3D(drawPoint3D(), drawPoint3D())); });
    change<CRebar>(object, [&](auto& bar) {
        CRebarBaselineData way;
        const auto path = drawPath();
        // Limit points 1 and 2 are the start and end of a piece. Each vertex draws its own size,
        // so two that share a point may differ in it.
        for (std::size_t i = 0; i < path->GetSegmentsCount(); ++i)
            way.append(RebarSegment(RebarVertex{path->GetSegment(i)->GetLimitPoint(1), drawSize()},
                                    RebarVertex{path->GetSegment(i)->GetLimitPoint(2), drawSize()}));
        CRebarGeometrySource(*project.getServices().rebarGeometryProvider, way).applyTo(bar);
    });
    change<CIfcMeshShape>(object, [&](auto& mesh) {
        // Type and class name are drawn apart, so they may contradict each other, such as a floor
        // called IfcWall.
        mesh.init(pick<Guid>({ShapeTypes::Wall, ShapeTypes::Floor, ShapeTypes::UndefinedType}),
                  pick<const wchar_t*>({L"IfcCovering", L"IfcStair", L"IfcFlowTerminal", L"IfcWall"}), {});
    });
    change<CMepRoute>(object, [&](auto& route) {
        route.setPath(drawPath());
        // The first end has a number with its id, the second has none; either id may lead nowhere.
        route.setTerminals({{drawId(), draw(0, 9)}, {drawId(), std::nullopt}});
    });
    change<CRouteBasedShape>(object, [&](auto& shape) {
        shape.setPlacement(drawPlacement());
        // From no routes to three, and the ids may belong to other things than routes.
        shape.setRoutes(drawIds(), eRoutePlacement(draw(0, 3)));
    });
    change<CFlowSegment>(object, [&](auto& segment) { segment.setRoutedPosition(drawId(), drawId(), drawId()); });
}

} // namespace refhost::test
