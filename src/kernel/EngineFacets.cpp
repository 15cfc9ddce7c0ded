// The quick way from exact shapes to polygons, for the faces that nearly all curved building parts are made of: flat
// ones, and pieces of cylinders, cones, tori and other surfaces that are cut along their own lines. Each edge is
// divided once, so neighbours share its points. A curved face becomes a net of flat quadrangles between the points of
// opposite edges; where all its lines meet in a pole, or where it twists, of triangles. A cylinder or cone that has
// windows becomes strips between its straight lines instead; for these, arcs about one axis are divided at the same
// angles.
#include "kernel/Engine.h"
#include "kernel/EngineShape.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepTools.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <BRep_Tool.hxx>
#include <GCPnts_TangentialDeflection.hxx>
#include <Geom2d_Curve.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Wire.hxx>

#include <array>
#include <map>
#include <numbers>
#include <set>

namespace {

using Index = MbPolygonShell::Index;

// Numbers that differ by more than rounding.
struct Apart
{
    // Used as the order of sets and maps, this makes keys within 1e-7 of each other count as one:
    // after 1.0, inserting 1.00000005 adds nothing.
    bool operator()(double a, double b) const { return a < b - 1e-7; }
};

// What arcs about one line have in common.
struct Axis
{
    explicit Axis(const gp_Ax2& place) : frame(place) {}

    // IsParallel also accepts the opposite direction, so arcs that turn the other way belong to
    // the same axis; divideArc makes up for that with its `sense`. The centre may lie anywhere
    // along the line, so arcs at different heights are joined too.
    bool isOf(const gp_Circ& circle) const
    {
        return circle.Axis().Direction().IsParallel(frame.Direction(), 1e-9) &&
               gp_Lin(frame.Axis()).Distance(circle.Location()) < 1e-6;
    }
    // The angle of the point round the axis, from the X direction of the frame; its height along
    // the axis drops out. The result runs from 0 to a full turn, so -90 degrees becomes 270.
    // Values a hair below 0 stay as they are, so that they still match 0 in `ends` and don't jump
    // to the far end of the turn.
    double getAngle(const gp_Pnt& point) const
    {
        const gp_Vec way(frame.Location(), point);
        const double angle = std::atan2(way * frame.YDirection(), way * frame.XDirection());
        return angle < -1e-7 ? angle + 2 * std::numbers::pi : angle;
    }

    // Taken from the first arc found on this line; its X direction is the zero for the angles of
    // all the others.
    gp_Ax2 frame;
    double radius = 0;            // the greatest
    std::set<double, Apart> ends; // of all arcs
};

// Works in a fixed order: points of the vertices, then the divisions of the edges, then the
// polygons of the faces, each step looking up the earlier ones by their index in the shape maps.
// An object serves for one run, since run() moves the result out and a failed run leaves a partial
// one behind.
class QuickFacets
{
public:
    // The maps hold a shape once whatever its orientation, so an edge between two faces has one
    // index and one division. Without `sharesAngles` no axes are gathered; then each arc is
    // divided on its own and addStrips refuses.
    QuickFacets(const TopoDS_Shape& shape, const MbStepData& step, bool sharesAngles) : m_step(step)
    {
        TopExp::MapShapes(shape, TopAbs_VERTEX, m_vertices);
        TopExp::MapShapes(shape, TopAbs_EDGE, m_edges);
        TopExp::MapShapes(shape, TopAbs_FACE, m_faces);
        // All axes must be complete before the first edge is divided, because divideArc stops at
        // the ends of every arc about the same line.
        for (int i = 1; sharesAngles && i <= m_edges.Extent(); ++i)
            addAxis(TopoDS::Edge(m_edges(i)));
    }

    // Nothing when some face needs the engine.
    std::optional<MbFaceShell::Facets> run()
    {
        // These points must be the first in the result: vertex i of the map, which counts from 1,
        // then has point i - 1, and the rest of the class relies on that.
        for (int i = 1; i <= m_vertices.Extent(); ++i)
            addPoint(BRep_Tool::Pnt(TopoDS::Vertex(m_vertices(i))));
        // One division is stored per edge in the order of the map, which is how getDivision finds
        // it.
        for (int i = 1; i <= m_edges.Extent(); ++i)
            if (!divideEdge(TopoDS::Edge(m_edges(i))))
                return {};
        for (int i = 1; i <= m_faces.Extent(); ++i) {
            const TopoDS_Face& face = TopoDS::Face(m_faces(i));
            // The polygons of a face run from its own entry up to the next one, and the entry
            // after the loop closes the last face. Faces with 1 and 12 polygons give 0, 1, 13.
            m_result.firstPolygons.push_back(m_result.polygons.faces.size());
            const BRepAdaptor_Surface surface(face, false);
            // Strips are tried only after the net was refused. For cylinders and cones that
            // refusal comes before anything is added, so no half-made net stays among the strips.
            // A free surface can be refused midway, but then addStrips refuses as well and the
            // whole result is dropped.
            if (surface.GetType() == GeomAbs_Plane ? !addFlat(face, surface)
                                                   : !addNet(face, surface) && !addStrips(face, surface))
                return {};
        }
        m_result.firstPolygons.push_back(m_result.polygons.faces.size());
        m_result.step = m_step;
        return std::move(m_result);
    }

private:
    Index addPoint(const gp_Pnt& p)
    {
        m_result.polygons.points.push_back(engine::FromPoint(p));
        return Index(m_result.polygons.points.size() - 1);
    }

    // The points of an edge, and where they lie between its ends: 0 at the first one, 1 at the last.
    struct Division
    {
        // In the direction of the curve, whatever the orientation of the edge. A pole has a single
        // point, which is how findSides recognises it; a closed edge has the same index first and
        // last.
        std::vector<Index> points;
        // As many as there are points, in proportion to the parameter of the curve and not to its
        // length.
        std::vector<double> places;
    };

    void addAxis(const TopoDS_Edge& edge)
    {
        // A degenerated edge has no curve in space to ask for.
        if (BRep_Tool::Degenerated(edge))
            return;
        const BRepAdaptor_Curve curve(edge);
        if (curve.GetType() != GeomAbs_Circle)
            return;
        const gp_Circ circle = curve.Circle();
        auto axis = std::find_if(m_axes.begin(), m_axes.end(), [&](const Axis& other) { return other.isOf(circle); });
        if (axis == m_axes.end())
            axis = m_axes.emplace(m_axes.end(), circle.Position());
        axis->radius = std::max(axis->radius, circle.Radius());
        // A full circle gives the same angle twice, and the set keeps one.
        for (const double end : {curve.FirstParameter(), curve.LastParameter()})
            axis->ends.insert(axis->getAngle(curve.Value(end)));
    }

    // Counted from the start of an arc.
    std::vector<double> divideArc(const gp_Circ& circle, const gp_Pnt& start, double turn) const
    {
        // The stops are where this arc must have a point: its start, the ends of other arcs about
        // its axis, and its own end. Each part between two stops is divided evenly. With steps of
        // 30 degrees, an arc of 360 with a stop at 90 gets 3 steps and then 9.
        std::vector<double> stops{0};
        double radius = circle.Radius();
        if (const auto axis = std::find_if(m_axes.begin(), m_axes.end(), [&](const Axis& a) { return a.isOf(circle); });
            axis != m_axes.end()) {
            const double sense = circle.Axis().Direction() * axis->frame.Direction() > 0 ? 1 : -1,
                         from = axis->getAngle(start);
            for (const double end : axis->ends) {
                // fmod keeps the sign, so a negative angle is moved up by a full turn. For an arc
                // that runs against the axis from 0.5, an end at 2.0 gives -1.5 and so about 4.78.
                double angle = std::fmod(sense * (end - from), 2 * std::numbers::pi);
                angle += angle < 0 ? 2 * std::numbers::pi : 0;
                // Stops at the start or the end of the arc itself are left out, as they would make
                // a part of no length.
                if (Apart()(0, angle) && Apart()(angle, turn))
                    stops.push_back(angle);
            }
            // The ends were ordered from the zero of the axis, not from the start of this arc.
            std::sort(stops.begin(), stops.end());
            // Arcs of different radius about one axis, such as the two rims of a cone, must get
            // equal counts for their points to lie on common straight lines; the greatest radius
            // needs the most.
            radius = axis->radius;
        }
        stops.push_back(turn);
        std::vector<double> angles;
        for (size_t i = 1; i < stops.size(); ++i) {
            const double part = stops[i] - stops[i - 1];
            const int count = countSteps(radius, part);
            for (int k = 0; k < count; ++k)
                angles.push_back(stops[i - 1] + part * k / count);
        }
        angles.push_back(turn);
        return angles;
    }

    // Counted from the start of a curve. One of kilometres gets no more points than one of a large building.
    std::vector<double> divideFreely(const BRepAdaptor_Curve& curve) const
    {
        const double first = curve.FirstParameter(), range = curve.LastParameter() - first;
        // The greatest distance from the start to four points along the curve. The ones in between
        // matter for a closed curve, whose end lies at no distance from its start.
        double size = 0;
        for (const double part : {0.25, 0.5, 0.75, 1.0})
            size = std::max(size, curve.Value(first).Distance(curve.Value(first + part * range)));
        // The sag is allowed to grow with the size: a curve that reaches 1 km from its start may
        // deviate by 1 cm even if the step asks for less.
        const GCPnts_TangentialDeflection points(curve, m_step.angle, std::max(m_step.sag, 1e-5 * size));
        std::vector<double> steps;
        for (int i = 1; i <= points.NbPoints(); ++i)
            steps.push_back(points.Parameter(i) - first);
        return steps;
    }

    bool divideEdge(const TopoDS_Edge& edge)
    {
        if (BRep_Tool::Degenerated(edge)) { // a pole
            // One point only, that of the vertex, and the place 0. It isn't added again, so all
            // faces round the pole share it.
            m_divisions.push_back({{Index(m_vertices.FindIndex(TopExp::FirstVertex(edge)) - 1)}, {0}});
            return true;
        }
        const BRepAdaptor_Curve curve(edge);
        const double first = curve.FirstParameter(), turn = curve.LastParameter() - first;
        // A line keeps just its two ends.
        std::vector<double> steps{0, 1};
        if (curve.GetType() == GeomAbs_Circle)
            steps = divideArc(curve.Circle(), curve.Value(first), turn);
        else if (curve.GetType() != GeomAbs_Line)
            steps = divideFreely(curve);
        Division& division = m_divisions.emplace_back();
        for (const double step : steps)
            division.places.push_back(step / steps.back());
        // The ends are the points of the vertices and aren't calculated from the curve, so edges
        // that meet in a corner share one index. Only the points between them are new.
        division.points.push_back(m_vertices.FindIndex(TopExp::FirstVertex(edge)) - 1);
        for (size_t i = 1; i + 1 < steps.size(); ++i)
            division.points.push_back(addPoint(curve.Value(first + steps[i])));
        division.points.push_back(m_vertices.FindIndex(TopExp::LastVertex(edge)) - 1);
        return true;
    }

    // No circle needs more than 360, which keep one of 50 m within 2 mm. Those of kilometres come from files that have
    // lost their unit.
    int countSteps(double radius, double turn) const
    {
        // A chord over the angle a leaves an arc by radius * (1 - cos(a / 2)); solved for a, this
        // gives the widest step that keeps the sag. Radius 1000 and sag 1 give about 0.0894, so a
        // full turn takes 71 steps unless the step's own angle is smaller. The inner minimum keeps
        // acos in its range when the sag exceeds the radius.
        const double angle = std::min(m_step.angle, 2 * std::acos(1 - std::min(m_step.sag / radius, 1.0)));
        // The small subtraction keeps rounding from adding a step when the turn is an exact
        // multiple. At least two steps keep an arc from falling together with its chord, which
        // would leave a segment of a disc without area.
        return int(std::clamp(std::ceil(turn / angle - 1e-6), 2.0, 360.0));
    }

    const Division& getDivision(const TopoDS_Shape& edge) const { return m_divisions[m_edges.FindIndex(edge) - 1]; }

    bool addFlat(const TopoDS_Face& face, const BRepAdaptor_Surface& surface)
    {
        MbPolygonShell& polygons = m_result.polygons;
        const gp_Pln plane = surface.Plane();
        // The axis of a left-handed plane points against the normal of its surface, and a reversed
        // face turns the normal again; both together cancel out.
        const int sense = (plane.Direct() ? 1 : -1) * (face.Orientation() == TopAbs_REVERSED ? -1 : 1);
        const MbVector3D outwards = engine::FromVector(plane.Axis().Direction()) * sense;

        std::vector<Index> loop;
        const auto addLoop = [&](const TopoDS_Wire& wire, bool isOutline) {
            loop.clear();
            // This explorer goes from edge to edge where they connect, which the loop needs;
            // TopExp_Explorer gives no such order.
            for (BRepTools_WireExplorer it(wire, face); it.More(); it.Next()) {
                const std::vector<Index>& points = getDivision(it.Current()).points;
                const Index from = m_vertices.FindIndex(it.CurrentVertex()) - 1;
                // An edge is walked forward if its first point is the vertex at which the explorer
                // enters it. A closed edge begins and ends at one vertex, so there its orientation
                // decides.
                const bool isForward = points.front() != points.back() ? points.front() == from
                                                                       : it.Current().Orientation() == TopAbs_FORWARD;
                // The last point of each edge is left out, because the next edge begins with it
                // and the last edge ends where the loop began.
                if (isForward)
                    loop.insert(loop.end(), points.begin(), points.end() - 1);
                else
                    loop.insert(loop.end(), points.rbegin(), points.rend() - 1);
            }
            if (loop.size() < 3)
                return false;
            // The sum of the cross products of a fan from the first corner: twice the area, along
            // the normal. In a concave loop, triangles outside it count negatively, so the sign
            // still holds.
            MbVector3D area;
            const auto at = [&](size_t corner) { return polygons.points[loop[corner]]; };
            for (size_t k = 2; k < loop.size(); ++k)
                area += (at(k - 1) - at(0)) | (at(k) - at(0));
            // Outlines end up counterclockwise as seen from outside and holes clockwise, whichever
            // way the wires ran.
            if ((area * outwards > 0) != isOutline)
                std::reverse(loop.begin(), loop.end());
            isOutline ? void(polygons.AddFace(loop)) : polygons.AddHole(loop);
            return true;
        };
        const std::vector<TopoDS_Wire> wires = engine::ListWires(face);
        // The first wire is taken as the outline and the others as holes.
        for (size_t i = 0; i < wires.size(); ++i)
            if (!addLoop(wires[i], i == 0))
                return false;
        return !wires.empty();
    }

    // A point on a side of the face's rectangle of parameters.
    struct SidePoint
    {
        // The u on the first two sides, the v on the other two.
        double place;
        Index point;
    };
    using Side = std::vector<SidePoint>;

    static bool isSamePlace(const SidePoint& a, const SidePoint& b) { return std::abs(a.place - b.place) < 1e-6; }

    // The rectangle of parameters that a curved face covers. Its sides lie at the least and the greatest v, then at the
    // least and the greatest u. Where all lines of the surface meet, a side has a pole instead of points.
    struct Frame
    {
        double uMin, uMax, vMin, vMax;
        std::array<Side, 4> sides;
        std::array<std::optional<Index>, 4> poles;
    };

    // Free surfaces may bulge between their edges.
    bool isNearlyFlat(const BRepAdaptor_Surface& surface, double u1, double u2, double v1, double v2) const
    {
        // The mean of the corners is compared with the surface at the middle of the parameters. A
        // merely twisted piece with straight sides passes, since there the two agree;
        // addQuadrangle splits it.
        const gp_XYZ corners = surface.Value(u1, v1).XYZ() + surface.Value(u2, v1).XYZ() + surface.Value(u1, v2).XYZ() +
                               surface.Value(u2, v2).XYZ();
        return surface.Value((u1 + u2) / 2, (v1 + v2) / 2).Distance(corners / 4) <= 2 * m_step.sag;
    }

    bool isTwisted(const std::array<Index, 4>& quadrangle) const
    {
        const auto side = [&](int corner) {
            return m_result.polygons.points[quadrangle[corner]] - m_result.polygons.points[quadrangle[0]];
        };
        // The normal of the first three corners; its product with the way to the fourth is that
        // corner's distance from their plane times the length of the normal. Multiplying the
        // tolerance instead of dividing also copes with three corners in one line, where both
        // sides are 0.
        const MbVector3D normal = side(1) | side(2);
        return std::abs(normal * side(3)) > Math::bodyPrecision * normal.Length();
    }

    bool addNet(const TopoDS_Face& face, const BRepAdaptor_Surface& surface)
    {
        Frame frame;
        BRepTools::UVBounds(face, frame.uMin, frame.uMax, frame.vMin, frame.vMax);
        const auto& [low, high, left, right] = frame.sides;
        // A net needs the same places on opposite sides, or its rows and columns would have no
        // partner across the face.
        const auto agree = [](const Side& a, const Side& b) {
            return a.size() > 1 && std::equal(a.begin(), a.end(), b.begin(), b.end(), isSamePlace);
        };
        // The order matters: findSides fills the sides, spreadPoles completes those at poles, and
        // only then can they be compared. No point or polygon is added before all of this has
        // succeeded.
        return findSides(face, frame) && spreadPoles(surface, frame) && agree(low, high) && agree(left, right) &&
               addQuadrangles(face, surface, frame.sides);
    }

    // False when some edge doesn't run along a side.
    bool findSides(const TopoDS_Face& face, Frame& frame) const
    {
        // A seam is visited twice, once in each orientation, and each visit gets its own curve in
        // the parameters. So it fills both the side at the least u and that at the greatest.
        for (TopExp_Explorer it(face, TopAbs_EDGE); it.More(); it.Next()) {
            const TopoDS_Edge& edge = TopoDS::Edge(it.Current());
            double first = 0, last = 0;
            const Handle(Geom2d_Curve) curve = BRep_Tool::CurveOnSurface(edge, face, first, last);
            if (curve.IsNull())
                return false;
            // The middle is checked as well, to refuse an edge that starts and ends on a side but
            // bows away from it.
            const gp_Pnt2d from = curve->Value(first), middle = curve->Value((first + last) / 2),
                           to = curve->Value(last);
            const auto runsAt = [](double value, double a, double b, double c) {
                return std::max({std::abs(a - value), std::abs(b - value), std::abs(c - value)}) < 1e-6;
            };
            int side = -1;
            for (const int s : {0, 1})
                if (runsAt(s ? frame.vMax : frame.vMin, from.Y(), middle.Y(), to.Y()))
                    side = s;
                else if (runsAt(s ? frame.uMax : frame.uMin, from.X(), middle.X(), to.X()))
                    side = 2 + s;
            // The edge of a window inside the face ends here, which leaves cylinders and cones to
            // addStrips.
            if (side < 0)
                return false;
            const auto& [points, places] = getDivision(edge);
            if (points.size() == 1) {
                frame.poles[side] = points[0];
                continue;
            }
            // Places are spread evenly between the ends in the parameters: an edge from u = 3 to u
            // = 1 with places 0, 0.5, 1 gives 3, 2, 1. Sorting puts them in rising order later.
            const double start = side < 2 ? from.X() : from.Y(), end = side < 2 ? to.X() : to.Y();
            for (size_t i = 0; i < points.size(); ++i)
                frame.sides[side].push_back({start + places[i] * (end - start), points[i]});
        }
        for (Side& side : frame.sides) {
            std::sort(side.begin(), side.end(), [](auto& a, auto& b) { return a.place < b.place; });
            // Several edges may follow each other on one side, and the vertex between two of them
            // comes from both.
            side.erase(std::unique(side.begin(), side.end(), isSamePlace), side.end());
        }
        return true;
    }

    // Gives a pole as many places as the side across from it has. False for poles at the ends of u.
    bool spreadPoles(const BRepAdaptor_Surface& surface, Frame& frame) const
    {
        auto& [uMin, uMax, vMin, vMax, sides, poles] = frame;
        if (poles[2] || poles[3])
            return false;
        if (poles[0] && poles[1]) { // a whole ball: nothing says yet how many lines lead from pole to pole
            double radius = 0;
            // The derivative by u is as long as the radius of the circle through that row, so the
            // widest row sets the number of steps.
            for (const SidePoint& row : sides[2]) {
                gp_Pnt point;
                gp_Vec along, across;
                surface.D1(uMin, row.place, point, along, across);
                radius = std::max(radius, along.Magnitude());
            }
            const int count = radius > 0 ? countSteps(radius, uMax - uMin) : 0;
            // Filling the side at the greatest v is enough: the loop below first copies its places
            // to the other pole, then back again, each time putting in the point of the pole
            // itself.
            for (int i = 0; i <= count; ++i)
                sides[1].push_back({uMin + (uMax - uMin) * i / std::max(count, 1), *poles[1]});
        }
        for (const int s : {0, 1})
            if (poles[s]) {
                sides[s] = sides[1 - s];
                for (SidePoint& point : sides[s])
                    point.point = *poles[s];
            }
        return true;
    }

    // The points of the net row by row, those between the sides made anew.
    std::vector<Index> addNetPoints(const BRepAdaptor_Surface& surface, const std::array<Side, 4>& sides)
    {
        const auto& [low, high, left, right] = sides;
        std::vector<Index> net;
        net.reserve(low.size() * left.size());
        // Rows follow v and columns follow u. The first and the last row take the corners, so the
        // side columns serve only for the rows between. On a row at a pole all entries are the
        // same index.
        for (size_t row = 0; row < left.size(); ++row)
            for (size_t column = 0; column < low.size(); ++column)
                net.push_back(row == 0                   ? low[column].point
                              : row == left.size() - 1   ? high[column].point
                              : column == 0              ? left[row].point
                              : column == low.size() - 1 ? right[row].point
                                                         : addPoint(surface.Value(low[column].place, left[row].place)));
        return net;
    }

    // False where the surface leaves them by too much.
    bool addQuadrangles(const TopoDS_Face& face, const BRepAdaptor_Surface& surface, const std::array<Side, 4>& sides)
    {
        // Relies on the order of GeomAbs_SurfaceType, where plane, cylinder, cone, sphere and
        // torus come first.
        const bool isFree = surface.GetType() > GeomAbs_Torus && surface.GetType() != GeomAbs_SurfaceOfRevolution;
        const Side &us = sides[0], &vs = sides[2];
        const std::vector<Index> net = addNetPoints(surface, sides);
        for (size_t row = 0; row + 1 < vs.size(); ++row)
            for (size_t column = 0; column + 1 < us.size(); ++column) {
                if (isFree &&
                    !isNearlyFlat(surface, us[column].place, us[column + 1].place, vs[row].place, vs[row + 1].place))
                    return false;
                const Index *corner = &net[row * us.size() + column], *above = corner + us.size();
                // Counterclockwise in u and v, so that it faces along the normal of the surface; a
                // reversed face needs the opposite order.
                std::array<Index, 4> quadrangle{corner[0], corner[1], above[1], above[0]};
                if (face.Orientation() == TopAbs_REVERSED)
                    std::reverse(quadrangle.begin(), quadrangle.end());
                addQuadrangle(quadrangle, isFree);
            }
        return true;
    }

    // As two triangles when it is twisted, as one beside a pole.
    void addQuadrangle(std::array<Index, 4> quadrangle, bool mayBeTwisted)
    {
        // At a pole two neighbouring corners have the same index: 7, 7, 12, 11 becomes 7, 12, 11.
        // The first and the last may also be equal, which unique doesn't see, so that one is taken
        // off the size. What has fewer than three corners left is dropped.
        const auto end = std::unique(quadrangle.begin(), quadrangle.end());
        const bool isClosing = end[-1] == quadrangle.front();
        const auto size = size_t(end - quadrangle.begin()) - isClosing;
        if (size == 4 && mayBeTwisted && isTwisted(quadrangle)) {
            const Index other[] = {quadrangle[0], quadrangle[2], quadrangle[3]};
            m_result.polygons.AddFace({quadrangle.data(), 3});
            m_result.polygons.AddFace(other);
        } else if (size > 2) {
            m_result.polygons.AddFace({quadrangle.data(), size});
        }
    }

    // Each flat piece reaches from one straight line of the surface to the next, and has the corners of its neighbours.
    bool addStrips(const TopoDS_Face& face, const BRepAdaptor_Surface& surface)
    {
        // Without shared angles the arcs above and below a window needn't have points on the same
        // lines, so the first attempt stops here and CalculateQuickFacets starts the second.
        if (m_axes.empty() || (surface.GetType() != GeomAbs_Cylinder && surface.GetType() != GeomAbs_Cone))
            return false;
        struct Strip
        {
            double end;
            std::set<double, Apart> edges;
        };
        // For each straight line of the surface, by its u, the points of edges on it, ordered by
        // v.
        std::map<double, std::map<double, Index, Apart>, Apart> lines;
        // By the u at which a strip starts; `edges` has the v of each arc that crosses it.
        std::map<double, Strip, Apart> strips;
        for (TopExp_Explorer it(face, TopAbs_EDGE); it.More(); it.Next()) {
            const TopoDS_Edge& edge = TopoDS::Edge(it.Current());
            double first = 0, last = 0;
            const Handle(Geom2d_Curve) curve = BRep_Tool::CurveOnSurface(edge, face, first, last);
            if (curve.IsNull() || BRep_Tool::Degenerated(edge))
                return false;
            const gp_Pnt2d from = curve->Value(first), middle = curve->Value((first + last) / 2),
                           to = curve->Value(last);
            const auto isSame = [](double a, double b, double c) {
                return std::max(std::abs(a - b), std::abs(a - c)) < 1e-6;
            };
            const bool isArc = isSame(from.Y(), middle.Y(), to.Y());
            if (!isArc && !isSame(from.X(), middle.X(), to.X()))
                return false;
            const auto& [points, places] = getDivision(edge);
            const auto getU = [&](size_t i) { return from.X() + places[i] * (to.X() - from.X()); };
            for (size_t i = 0; i < points.size(); ++i)
                lines[getU(i)][from.Y() + places[i] * (to.Y() - from.Y())] = points[i];
            for (size_t i = 1; isArc && i < points.size(); ++i) {
                const auto [start, end] = std::minmax({getU(i - 1), getU(i)});
                Strip& strip = strips.try_emplace(start, Strip{end, {}}).first->second;
                // All arcs over a strip must end at the same line, and two at the same v can't
                // bound a piece between them.
                if (std::abs(strip.end - end) > 1e-6 || !strip.edges.insert(from.Y()).second)
                    return false;
            }
        }
        std::vector<Index> corners;
        for (const auto& [start, strip] : strips) {
            // Going up in v, each arc leads into the face or out of it, so they are taken in
            // pairs. Arcs at v = 0, 1, 2, 3 give pieces from 0 to 1 and from 2 to 3, with an
            // opening between.
            if (strip.edges.size() % 2 != 0)
                return false;
            const auto &left = lines[start], &right = lines[strip.end];
            for (auto edge = strip.edges.begin(); edge != strip.edges.end(); ++edge) {
                // Moves the iterator on to the second arc of the pair, which is why the count has
                // to be even.
                const double low = *edge, high = *++edge;
                corners.clear();
                // Takes in every point on the line between the two arcs, ends included, so the
                // corner of a window beside this piece becomes a corner here too and no gap opens.
                for (auto it = left.lower_bound(low); it != left.upper_bound(high); ++it)
                    corners.push_back(it->second);
                // Down the left line and then up the right one is counterclockwise in u and v, as
                // in the net.
                std::reverse(corners.begin(), corners.end());
                for (auto it = right.lower_bound(low); it != right.upper_bound(high); ++it)
                    corners.push_back(it->second);
                if (face.Orientation() == TopAbs_REVERSED)
                    std::reverse(corners.begin(), corners.end());
                m_result.polygons.AddFace(corners);
            }
        }
        return true;
    }

    const MbStepData m_step;
    TopTools_IndexedMapOfShape m_vertices, m_edges, m_faces;
    std::vector<Axis> m_axes; // when arcs are to share their angles
    // In the order of m_edges.
    std::vector<Division> m_divisions;
    MbFaceShell::Facets m_result;
};

} // namespace

namespace engine {

std::optional<MbFaceShell::Facets> CalculateQuickFacets(const TopoDS_Shape& shape, const MbStepData& step)
{
    // The second attempt needs a new object, because the first has already added points, and its
    // arcs were divided without regard to each other. If that fails too, the result is empty.
    auto facets = QuickFacets(shape, step, false).run();
    return facets ? std::move(facets) : QuickFacets(shape, step, true).run();
}

} // namespace engine
