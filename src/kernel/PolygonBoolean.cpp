// Booleans of flat-faced bodies, plane by plane.
//
// The boundary of the result lies on the planes of the operands' faces. On one such plane P the question is plane
// geometry: a spot belongs to the boundary where the result fills the space just below P but not the space just above
// it, or the other way round. So for each plane we need to know, spot by spot, which operands fill the space below and
// above:
//
//   below  is the cross section of an operand just under P. Each face that passes through P adds one directed line with
//          the body on its left, and the winding number of all lines around a spot tells whether it is inside.
//   above  is below less the faces that lie in P and look up, plus those that look down (their outlines run clockwise
//          when seen from above, so their winding number counts -1): above = below - cover.
//
// All lines are split where they meet. Between two splits the same operands lie on the left and on the right all along,
// so one look from the middle of each piece decides whether it bounds the result. Pieces that do are joined into faces.
// Nothing is special about faces that touch, lie flush or look at each other; and pieces of one plane come out as one
// face.
//
// Points are shared through a table that makes near points one, so faces of different planes meet in the same corners.
//
// Of bodies with many faces, those that aren't cut are kept or dropped whole; see BooleanPatches.
#include "kernel/PolygonBoolean.h"

#include "kernel/BooleanPatches.h"
#include "kernel/PlaneRegion.h"
#include "kernel/PolygonTopology.h"

#include <numeric>
#include <ranges>

namespace {

using Index = BooleanOperands::Index;
using Face = BooleanOperands::Face;

// From here on it pays to look for faces that aren't cut.
constexpr size_t ManyFaces = 500;

// Of a piece: how often lines of each kind run along it from its lower to its higher point, less those that run back.
struct Net
{
    std::array<int, 2> below{}; // first operand, tools
    std::array<int, 2> cover{};

    Net& operator+=(const Net& other)
    {
        for (int i : {0, 1}) {
            below[i] += other.below[i];
            cover[i] += other.cover[i];
        }
        return *this;
    }
    Net operator*(int factor) const
    {
        return {{below[0] * factor, below[1] * factor}, {cover[0] * factor, cover[1] * factor}};
    }
    bool isZero() const { return !(below[0] | below[1] | cover[0] | cover[1]); }
};

struct Piece
{
    Index from, to; // from < to
    Net net;
};

// A point that cuts a piece, and where between its ends it does.
struct Split
{
    Index piece;
    double place;
    Index point;
};

// A spot of the plane in the result: what kind of face lies there, if any.
struct Spot
{
    int side = 0; // 1 looks up, -1 looks down, 0 no face
    Index tag = 0;

    friend bool operator==(const Spot&, const Spot&) = default;
};

// An edge of the result's faces, with what lies on its left.
struct BoundaryEdge
{
    Spot spot;
    DirectedEdge edge;
};

struct Ends
{
    MbCartPoint from, to;
};

// Finds the pieces that cross a level line without looking at all of them: the plane falls into strips, each with the
// pieces that reach into it.
class Strips
{
public:
    // The lines stand at one value of this coordinate.
    void fill(const std::vector<Ends>& pieces, double MbCartPoint::*coordinate)
    {
        if (pieces.size() <= 32) { // one strip costs less than many
            m_perLength = 0;
            m_begins = {0, pieces.size()};
            m_pieces.resize(pieces.size());
            std::iota(m_pieces.begin(), m_pieces.end(), 0);
            return;
        }
        double lowest = MB_MAXDOUBLE, highest = -MB_MAXDOUBLE, sum = 0;
        for (const auto& [from, to] : pieces) {
            lowest = std::min({lowest, from.*coordinate, to.*coordinate});
            highest = std::max({highest, from.*coordinate, to.*coordinate});
            sum += std::abs(from.*coordinate - to.*coordinate);
        }
        // As many as keep the memory within a few times that of the pieces.
        const double count = std::min(1., (highest - lowest) / std::max(sum, 1e-9)) * 4 * double(pieces.size());
        m_lowest = lowest;
        m_perLength = highest > lowest ? std::max(1., std::floor(count)) / (highest - lowest) : 0;
        m_begins.assign(stripOf(highest) + 2, 0);
        const auto forEachStrip = [&](auto act) {
            for (Index i = 0; i < pieces.size(); ++i) {
                const auto [first, last] = std::minmax(pieces[i].from.*coordinate, pieces[i].to.*coordinate);
                for (size_t strip = stripOf(first); strip <= stripOf(last); ++strip)
                    act(strip, i);
            }
        };
        forEachStrip([&](size_t strip, Index) { ++m_begins[strip + 1]; });
        std::partial_sum(m_begins.begin(), m_begins.end(), m_begins.begin());
        m_pieces.resize(m_begins.back());
        std::vector<size_t> ends(m_begins.begin(), m_begins.end() - 1);
        forEachStrip([&](size_t strip, Index i) { m_pieces[ends[strip]++] = i; });
    }

    std::span<const Index> at(double place) const
    {
        const size_t strip = stripOf(place);
        return {m_pieces.data() + m_begins[strip], m_begins[strip + 1] - m_begins[strip]};
    }

private:
    size_t stripOf(double place) const { return size_t((place - m_lowest) * m_perLength); }

    double m_lowest = 0, m_perLength = 0;
    std::vector<size_t> m_begins; // of each strip's pieces
    std::vector<Index> m_pieces;
};

class PlaneByPlane
{
public:
    // The result may begin with faces of the operands that are done.
    explicit PlaneByPlane(BooleanOperands& operands, MbPolygonShell result = {})
        : m_operands(operands), m_result(std::move(result))
    {}
    // The result may have open edges up to this length. A sheet encloses nothing; its faces are only cut.
    std::optional<MbPolygonShell> run(double gaps, bool isSheet);

private:
    bool doPlane(const Face& seed);
    void choosePlane(const Face& seed);
    void findNearFaces();
    MbCube addCovers();
    bool liesInPlane(const Face& face) const;
    void addCover(const Face& face);
    void addSections(const MbCube& covered);
    void addSection(const Face& face);
    void addLine(Index from, Index to, Net net);
    void joinEqualPieces();
    void splitPieces();
    void findSplits();
    void splitWhereMeeting(Index one, Index two);
    bool splitAt(Index piece, Index point);
    std::vector<BoundaryEdge> findBoundary();
    Net lookFrom(const Piece& piece) const;
    Spot spotOf(const Net& net, const MbCartPoint& place) const;
    bool addFaces(std::vector<BoundaryEdge> edges);

    double heightOf(Index point) const { return (m_table.GetPoints()[point] - m_origin) * m_normal; }
    MbCartPoint at(Index point) const { return m_view(m_table.GetPoints()[point]); }

    BooleanOperands& m_operands;
    PointTable& m_table = m_operands.table;
    const double m_tolerance = m_operands.tolerance;
    bool m_isSheet = false;
    MbPolygonShell m_result;

    // The plane at hand.
    int m_plane = 0;
    MbCartPoint3D m_origin;
    MbVector3D m_normal;
    PlaneView m_view{MbVector3D::zAxis};
    std::vector<Face*> m_near; // faces of the operands that reach the plane
    std::vector<const Face*> m_covers;
    bool m_hasOneTag = true;
    std::vector<Piece> m_pieces;
    std::vector<Split> m_splits;
    std::vector<Ends> m_ends; // of the pieces
    Strips m_byX, m_byY;
};

std::optional<MbPolygonShell> PlaneByPlane::run(double gaps, bool isSheet)
{
    m_isSheet = isSheet;
    // Great faces first: they give their plane its exact place.
    std::vector<const Face*> order;
    for (const Face& face : m_operands.faces)
        if (face.plane == 0 && m_operands.isNearOthers(face))
            order.push_back(&face);
    std::stable_sort(order.begin(), order.end(),
                     [](auto* a, auto* b) { return a->areaVector.Length2() > b->areaVector.Length2(); });
    for (const Face* face : order)
        if (face->plane == 0 && !(isSheet && face->operand != 0) && !doPlane(*face))
            return {};

    m_result.points = m_table.GetPoints();
    for (const Face& face : m_operands.faces)
        if (face.plane == 0 && m_operands.isKeptFarAway(face))
            m_operands.copyFace(face, false, m_result);
    if (!closeSeams(m_result, m_tolerance) && !isSheet && (gaps == 0 || getOpenLength(m_result) > gaps))
        return {};
    if (!joinCoplanarFaces(m_result, m_tolerance)) { // faces that were kept whole may go on in others
        removeStraightCorners(m_result, m_tolerance);
        m_result.RemoveUnusedPoints();
    }
    return std::move(m_result);
}

void PlaneByPlane::addLine(Index from, Index to, Net net)
{
    if (from < to)
        m_pieces.push_back({from, to, net});
    else if (from > to)
        m_pieces.push_back({to, from, net * -1});
}

void PlaneByPlane::addCover(const Face& face)
{
    Net net;
    net.cover[m_operands.groupOf(face)] = 1;
    for (Index i = 0; i < face.loopsCount; ++i) {
        const auto loop = m_operands.loopOf(face.firstLoop + i);
        Index from = loop.back();
        for (const Index to : loop) {
            addLine(from, to, net);
            from = to;
        }
    }
}

// The lines in which a face passes through the plane. They begin where the face's boundary goes down and end where it
// comes up. A corner in the plane counts as above it, because the section lies just below.
void PlaneByPlane::addSection(const Face& face)
{
    struct Crossing
    {
        Index point;
        bool isUp;
        double place;
    };
    std::array<Crossing, 16> few;
    std::vector<Crossing> many;
    size_t count = 0;
    for (Index i = 0; i < face.loopsCount; ++i) {
        const auto loop = m_operands.loopOf(face.firstLoop + i);
        Index from = loop.back();
        double fromHeight = heightOf(from);
        for (const Index to : loop) {
            const double toHeight = heightOf(to);
            const bool isUp = fromHeight < -m_tolerance;
            if (isUp != (toHeight < -m_tolerance)) {
                const auto [low, lowHeight] = isUp ? std::pair(from, fromHeight) : std::pair(to, toHeight);
                const auto [high, highHeight] = isUp ? std::pair(to, toHeight) : std::pair(from, fromHeight);
                Index point = high;
                if (highHeight > m_tolerance) {
                    const MbCartPoint3D &a = m_table.GetPoints()[low], &b = m_table.GetPoints()[high];
                    point = m_table.Add(a + (b - a) * (lowHeight / (lowHeight - highHeight)));
                }
                if (count < few.size())
                    few[count] = {point, isUp, 0};
                else
                    many.push_back({point, isUp, 0});
                ++count;
            }
            from = to;
            fromHeight = toHeight;
        }
    }
    if (count < 2)
        return;

    Net net;
    net.below[m_operands.groupOf(face)] = 1;
    if (count == 2) {
        const auto& [down, up] = few[0].isUp ? std::pair(few[1], few[0]) : std::pair(few[0], few[1]);
        addLine(down.point, up.point, net);
        return;
    }
    many.insert(many.begin(), few.begin(), few.begin() + std::min(count, few.size()));
    const MbVector3D along = m_normal | face.areaVector;
    for (Crossing& crossing : many)
        crossing.place = (m_table.GetPoints()[crossing.point] - m_origin) * along;
    std::sort(many.begin(), many.end(), [](auto& a, auto& b) { return a.place < b.place; });
    for (size_t i = 0; i + 1 < many.size(); i += 2)
        addLine(many[i].point, many[i + 1].point, net);
}

void PlaneByPlane::joinEqualPieces()
{
    std::sort(m_pieces.begin(), m_pieces.end(),
              [](auto& a, auto& b) { return a.from != b.from ? a.from < b.from : a.to < b.to; });
    size_t count = 0;
    for (size_t i = 0; i < m_pieces.size();) {
        Piece sum = m_pieces[i];
        for (++i; i < m_pieces.size() && m_pieces[i].from == sum.from && m_pieces[i].to == sum.to; ++i)
            sum.net += m_pieces[i].net;
        // A line between faces of different names stays, even if both sides are covered alike.
        if (!m_hasOneTag || !sum.net.isZero())
            m_pieces[count++] = sum;
    }
    m_pieces.resize(count);
}

void PlaneByPlane::splitPieces()
{
    findSplits();
    if (m_splits.empty())
        return;
    std::sort(m_splits.begin(), m_splits.end(),
              [](auto& a, auto& b) { return a.piece != b.piece ? a.piece < b.piece : a.place < b.place; });
    const auto whole = std::move(m_pieces);
    m_pieces.clear();
    auto split = m_splits.begin();
    for (Index i = 0; i < whole.size(); ++i) {
        Index from = whole[i].from;
        for (; split != m_splits.end() && split->piece == i; ++split) {
            addLine(from, split->point, whole[i].net);
            from = split->point;
        }
        addLine(from, whole[i].to, whole[i].net);
    }
    joinEqualPieces();
}

// Compares only pieces whose extents touch.
void PlaneByPlane::findSplits()
{
    struct Extent
    {
        double left, right, bottom, top;
        Index piece;
    };
    std::vector<Extent> extents;
    extents.reserve(m_pieces.size());
    for (Index i = 0; i < m_pieces.size(); ++i) {
        const MbCartPoint a = at(m_pieces[i].from), b = at(m_pieces[i].to);
        extents.push_back({std::min(a.x, b.x) - m_tolerance, std::max(a.x, b.x) + m_tolerance,
                           std::min(a.y, b.y) - m_tolerance, std::max(a.y, b.y) + m_tolerance, i});
    }
    std::sort(extents.begin(), extents.end(), [](auto& a, auto& b) { return a.left < b.left; });

    m_splits.clear();
    for (size_t i = 0; i < extents.size(); ++i)
        for (size_t j = i + 1; j < extents.size() && extents[j].left <= extents[i].right; ++j)
            if (extents[j].bottom <= extents[i].top && extents[j].top >= extents[i].bottom)
                splitWhereMeeting(std::min(extents[i].piece, extents[j].piece),
                                  std::max(extents[i].piece, extents[j].piece));
}

// Where an end of one lies on the other, or else where they cross.
void PlaneByPlane::splitWhereMeeting(Index one, Index two)
{
    const Piece &a = m_pieces[one], &b = m_pieces[two];
    const bool touches =
        int(splitAt(one, b.from)) | int(splitAt(one, b.to)) | int(splitAt(two, a.from)) | int(splitAt(two, a.to));
    if (touches || a.from == b.from || a.from == b.to || a.to == b.from || a.to == b.to)
        return;
    const MbCartPoint fromA = at(a.from), fromB = at(b.from);
    const MbVector alongA = at(a.to) - fromA, alongB = at(b.to) - fromB;
    const double startB = (fromB - fromA) | alongA, endB = (at(b.to) - fromA) | alongA; // beside a
    const double startA = (fromA - fromB) | alongB, endA = (at(a.to) - fromB) | alongB; // beside b
    if ((startB < 0) == (endB < 0) || (startA < 0) == (endA < 0))
        return;
    const double placeOnA = startA / (startA - endA), placeOnB = startB / (startB - endB);
    const MbCartPoint3D from = m_table.GetPoints()[a.from], to = m_table.GetPoints()[a.to];
    const Index point = m_table.Add(from + (to - from) * placeOnA);
    if (point != a.from && point != a.to)
        m_splits.push_back({one, placeOnA, point});
    if (point != b.from && point != b.to)
        m_splits.push_back({two, placeOnB, point});
}

// False when the point doesn't lie on the piece, or is one of its ends.
bool PlaneByPlane::splitAt(Index piece, Index point)
{
    const auto& [from, to, net] = m_pieces[piece];
    if (point == from || point == to)
        return false;
    const MbCartPoint a = at(from), p = at(point);
    const MbVector along = at(to) - a;
    const double place = (p - a) * along / along.Length2();
    if (place <= 0 || place >= 1 || std::abs((p - a) | along) > m_tolerance * along.Length())
        return false;
    m_splits.push_back({piece, place, point});
    return true;
}

// The pieces that have the result on one side only, or other faces of it on both.
std::vector<BoundaryEdge> PlaneByPlane::findBoundary()
{
    m_ends.clear();
    for (const Piece& piece : m_pieces)
        m_ends.push_back({at(piece.from), at(piece.to)});
    m_byX.fill(m_ends, &MbCartPoint::x);
    m_byY.fill(m_ends, &MbCartPoint::y);

    std::vector<BoundaryEdge> edges;
    for (size_t i = 0; i < m_pieces.size(); ++i) {
        const Piece& piece = m_pieces[i];
        const Net onRight = lookFrom(piece);
        Net onLeft = onRight;
        onLeft += piece.net;
        const auto& [from, to] = m_ends[i];
        MbVector step = (to - from).Perpendicular();
        step.Normalize();
        const MbCartPoint middle = (from + to) * 0.5;
        const Spot left = spotOf(onLeft, middle + step * (2 * m_tolerance));
        const Spot right = spotOf(onRight, middle - step * (2 * m_tolerance));
        if (left == right)
            continue;
        if (left.side != 0)
            edges.push_back({left, {piece.from, piece.to}});
        if (right.side != 0)
            edges.push_back({right, {piece.to, piece.from}});
    }
    return edges;
}

// The winding numbers on the right of a piece. We look from its middle along the axis to which it is steeper, and count
// the pieces that lie ahead.
Net PlaneByPlane::lookFrom(const Piece& piece) const
{
    const auto& [from, to] = m_ends[&piece - m_pieces.data()];
    const MbCartPoint middle = (from + to) * 0.5;
    const bool isSteep = std::abs(to.y - from.y) >= std::abs(to.x - from.x);
    Net sum;
    for (const Index i : isSteep ? m_byY.at(middle.y) : m_byX.at(middle.x)) {
        const auto& [a, b] = m_ends[i];
        if (isSteep ? (a.y <= middle.y) == (b.y <= middle.y) : (a.x <= middle.x) == (b.x <= middle.x))
            continue;
        if (&m_pieces[i] == &piece)
            continue;
        if (isSteep) {
            if (a.x + (middle.y - a.y) / (b.y - a.y) * (b.x - a.x) > middle.x)
                sum += m_pieces[i].net * (b.y > a.y ? 1 : -1);
        } else {
            if (a.y + (middle.x - a.x) / (b.x - a.x) * (b.y - a.y) > middle.y)
                sum += m_pieces[i].net * (b.x < a.x ? 1 : -1);
        }
    }
    // The piece itself lies ahead of what is behind it.
    const bool rightIsBehind = isSteep ? to.y < from.y : to.x > from.x;
    if (rightIsBehind)
        sum += piece.net * -1;
    return sum;
}

Spot PlaneByPlane::spotOf(const Net& net, const MbCartPoint& place) const
{
    bool below = m_operands.isFilled(net.below);
    bool above = m_operands.isFilled({net.below[0] - net.cover[0], net.below[1] - net.cover[1]});
    if (m_isSheet) { // as if the face had a body behind it
        below = net.cover[0] > 0 && m_operands.isFilled({1, net.below[1]});
        above = net.cover[0] < 0 && m_operands.isFilled({1, net.below[1] - net.cover[1]});
    }
    if (below == above)
        return {};

    Spot spot{below ? 1 : -1, m_covers.front()->tag};
    if (m_hasOneTag)
        return spot;
    for (const Face* face : m_covers) {
        bool isCovered = false;
        for (Index i = 0; i < face->loopsCount; ++i) {
            const auto getPlace = [this](Index corner) { return at(corner); };
            isCovered ^= isInside(place, m_operands.loopOf(face->firstLoop + i) | std::views::transform(getPlace));
        }
        if (isCovered) {
            spot.tag = face->tag;
            break;
        }
    }
    return spot;
}

// One face for all edges that have the same kind of spot on their left.
bool PlaneByPlane::addFaces(std::vector<BoundaryEdge> edges)
{
    std::stable_sort(edges.begin(), edges.end(), [](const BoundaryEdge& a, const BoundaryEdge& b) {
        return a.spot.tag != b.spot.tag ? a.spot.tag < b.spot.tag : a.spot.side > b.spot.side;
    });
    std::vector<DirectedEdge> region;
    for (size_t i = 0; i < edges.size();) {
        const Spot spot = edges[i].spot;
        region.clear();
        for (; i < edges.size() && edges[i].spot == spot; ++i)
            region.push_back(edges[i].edge);
        if (!addPlaneFaces(m_result, m_table.GetPoints(), region, m_view, spot.side < 0, m_operands.tags[spot.tag]))
            return false;
    }
    return true;
}

void PlaneByPlane::choosePlane(const Face& seed)
{
    ++m_plane;
    m_normal = seed.areaVector;
    m_normal.Normalize();
    m_view = PlaneView(m_normal);
    m_origin = m_table.GetPoints()[m_operands.loopOf(seed.firstLoop)[0]];
    m_covers.clear();
    m_pieces.clear();
    m_hasOneTag = true;
}

void PlaneByPlane::findNearFaces()
{
    m_near.clear();
    const MbVector3D reach(std::abs(m_normal.x), std::abs(m_normal.y), std::abs(m_normal.z));
    for (size_t i = 0; i < m_operands.cubes.size(); ++i) {
        const MbCube& cube = m_operands.cubes[i];
        const MbVector3D size = cube.pmax - cube.pmin;
        if (std::abs((cube.pmin + size * 0.5 - m_origin) * m_normal) <= size * reach / 2 + 2 * m_tolerance)
            for (size_t face = i == 0 ? 0 : m_operands.facesEnds[i - 1]; face < m_operands.facesEnds[i]; ++face)
                m_near.push_back(&m_operands.faces[face]);
    }
}

bool PlaneByPlane::liesInPlane(const Face& face) const
{
    const auto isNear = [this](Index corner) { return std::abs(heightOf(corner)) <= m_tolerance; };
    const Index begin = face.firstLoop == 0 ? 0 : m_operands.loopEnds[face.firstLoop - 1];
    const Index end = m_operands.loopEnds[face.firstLoop + face.loopsCount - 1];
    return std::all_of(m_operands.corners.begin() + begin, m_operands.corners.begin() + end, isNear);
}

// The faces that lie in the plane. Returns their extents.
MbCube PlaneByPlane::addCovers()
{
    MbCube covered;
    for (Face* const face : m_near) {
        if (face->plane != 0 || !liesInPlane(*face))
            continue;
        face->plane = m_plane;
        m_covers.push_back(face);
        m_hasOneTag &= face->tag == m_covers.front()->tag;
        covered |= face->cube;
        addCover(*face);
    }
    return covered;
}

// What lies behind, below or beside the covered part can't be met by a look from there; see lookFrom.
void PlaneByPlane::addSections(const MbCube& covered)
{
    const MbCartPoint least = m_view(covered.pmin) - MbVector(m_tolerance, m_tolerance);
    const MbCartPoint greatest = m_view(covered.pmax) + MbVector(m_tolerance, m_tolerance);
    for (const Face* const face : m_near) {
        const MbCartPoint low = m_view(face->cube.pmin), high = m_view(face->cube.pmax);
        if (high.x < least.x || high.y < least.y || (low.x > greatest.x && low.y > greatest.y))
            continue;
        if (face->plane != m_plane && m_operands.cubes[face->operand].IsIntersect(covered, m_tolerance))
            addSection(*face);
    }
}

bool PlaneByPlane::doPlane(const Face& seed)
{
    choosePlane(seed);
    findNearFaces();
    addSections(addCovers());
    joinEqualPieces();
    splitPieces();
    return addFaces(findBoundary());
}

} // namespace

std::optional<MbPolygonShell> combinePolygons(const MbPolygonShell& first, std::span<const MbPolygonShell* const> tools,
                                              OperationType type, double tolerance)
{
    const double gaps = 1.001 * getOpenLength(first);
    size_t count = first.faces.size();
    for (const MbPolygonShell* tool : tools)
        count += tool->faces.size();
    if (count > ManyFaces && gaps == 0) {
        BooleanOperands operands(first, tools, type, tolerance);
        if (auto result = PlaneByPlane(operands, settlePatches(operands)).run(0, false))
            return result;
    }
    BooleanOperands operands(first, tools, type, tolerance);
    return PlaneByPlane(operands).run(gaps, false);
}

std::optional<MbPolygonShell> cutSheet(const MbPolygonShell& sheet, std::span<const MbPolygonShell* const> tools,
                                       OperationType type, double tolerance)
{
    BooleanOperands operands(sheet, tools, type, tolerance);
    return PlaneByPlane(operands).run(0, true);
}
