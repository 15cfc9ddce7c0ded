/*
 * Holds the faces of a body in one of two forms: flat polygons that carry their own tags, or an
 * engine shape with a parallel list of tags. A null m_exact means polygons, and the methods branch
 * on that first or leave it to one that does. An Exact is replaced rather than edited when the
 * geometry changes, and with it go the facets cached inside. Faces count from 0 here but from 1 in
 * the engine's maps, and the tags rely on both having the same order.
 */
#include "kernel/FaceShell.h"

#include "kernel/EngineShape.h"
#include "kernel/PolygonTopology.h"

#include <BRepBuilderAPI_Copy.hxx>
#include <BRepLib.hxx>
#include <BRep_Tool.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <Standard_Failure.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Shape.hxx>

#include <mutex>

// The engine's shape of a body that isn't all flat.
struct MbFaceShell::Exact
{
    // The faces are listed last, from the shape in its final state. Their order in this map
    // defines the face indices of the shell.
    explicit Exact(const TopoDS_Shape& exact) : shape(exact)
    {
        engine::AddPlaneCurves(shape);
        TopExp::MapShapes(shape, TopAbs_FACE, faces);
    }

    // Faces of one surface meet without a bend. To ask costs far less than to try to join them.
    bool hasSmoothEdges() const
    {
        // Counts only edges between two different faces. A seam, as on a cylinder, lists the same
        // face twice and says nothing about joining. C0 means that the faces meet at a bend, with
        // 0.01 radians as the tolerance.
        TopTools_IndexedDataMapOfShapeListOfShape edges;
        TopExp::MapShapesAndAncestors(shape, TopAbs_EDGE, TopAbs_FACE, edges);
        for (int i = 1; i <= edges.Extent(); ++i)
            if (edges(i).Extent() == 2 && !edges(i).First().IsSame(edges(i).Last()) &&
                BRepLib::ContinuityOfFaces(TopoDS::Edge(edges.FindKey(i)), TopoDS::Face(edges(i).First()),
                                           TopoDS::Face(edges(i).Last()), 0.01) != GeomAbs_C0)
                return true;
        return false;
    }

    TopoDS_Shape shape;
    TopTools_IndexedMapOfShape faces;

    // The facets that were asked for last: exporters ask face by face.
    mutable std::mutex mutex;
    // Held by shared pointer, so that a caller can go on using its facets after a request with
    // another step has replaced them here.
    mutable std::shared_ptr<const Facets> facets;
};

MbFaceShell::MbFaceShell(MbPolygonShell polygons) : m_polygons(std::move(polygons)) {}

MbFaceShell::MbFaceShell(const TopoDS_Shape& shape, std::vector<MbFaceTag> tags)
{
    // Where the shape can be read as polygons, that form is preferred, and m_exact stays null and
    // m_tags empty.
    if (auto polygons = engine::ReadPolygons(shape, tags)) {
        m_polygons = std::move(*polygons);
        return;
    }
    m_exact = std::make_shared<Exact>(shape);
    m_tags = std::move(tags);
    // Faces without a tag get an empty one and surplus tags are dropped. GetFacesCount relies on
    // this, as it returns the number of tags.
    m_tags.resize(m_exact->faces.Extent());
}

MbFaceShell::~MbFaceShell() = default;

SPtr<MbFaceShell> MbFaceShell::Duplicate() const
{
    return new MbFaceShell(*this);
}

size_t MbFaceShell::GetFacesCount() const
{
    return m_exact ? m_tags.size() : m_polygons.faces.size();
}

// An index out of range gives null.
SPtr<MbFace> MbFaceShell::GetFace(size_t index)
{
    return index < GetFacesCount() ? new MbFace(this, index) : nullptr;
}

SPtr<const MbFace> MbFaceShell::GetFace(size_t index) const
{
    return const_cast<MbFaceShell*>(this)->GetFace(index); // a face that can't be changed doesn't change its shell
}

// If several faces share the name, the one with the lowest index is found.
SPtr<const MbFace> MbFaceShell::FindFaceByName(const MbName& name) const
{
    for (size_t i = 0; i < GetFacesCount(); ++i)
        if (GetTag(i).name == name)
            return GetFace(i);
    return nullptr;
}

const MbFaceTag& MbFaceShell::GetTag(size_t face) const
{
    return m_exact ? m_tags[face] : m_polygons.faces[face].tag;
}

MbFaceTag& MbFaceShell::SetTag(size_t face)
{
    return m_exact ? m_tags[face] : m_polygons.faces[face].tag;
}

bool MbFaceShell::IsClosed() const
try {
    if (!m_exact)
        return m_polygons.IsClosed();
    // Shape types are ordered from compound down to vertex, so the second test catches loose
    // faces, wires, edges and vertices, which enclose nothing. Anything above a shell is closed if
    // all its parts are, which makes an empty compound closed. It is a std::function so that the
    // lambda can call itself.
    const std::function<bool(const TopoDS_Shape&)> isClosed = [&](const TopoDS_Shape& shape) {
        if (shape.ShapeType() == TopAbs_SHELL)
            return BRep_Tool::IsClosed(shape);
        if (shape.ShapeType() >= TopAbs_FACE)
            return false;
        for (TopoDS_Iterator it(shape); it.More(); it.Next())
            if (!isClosed(it.Value()))
                return false;
        return true;
    };
    return isClosed(m_exact->shape);
} catch (const Standard_Failure& failure) {
    engine::Rethrow(failure);
}

// Tells whether any faces were joined. For an engine shape this includes curved faces that lie on
// one surface, not just plane ones.
bool MbFaceShell::UnifyOwnComplanarFaces()
{
    if (!m_exact)
        return joinCoplanarFaces(m_polygons, Math::bodyPrecision);
    if (!IsClosed()) // the engine may walk round an open outline for ever
        return false;

    // The work goes into a new shell, and members are assigned only after it has succeeded, so a
    // null result leaves this shell as it was.
    const auto unified = engine::Try([&]() -> SPtr<MbFaceShell> {
        if (!m_exact->hasSmoothEdges())
            return nullptr;
        // The engine spoils edges that the shell shares with others, such as those of which it was cut.
        const TopoDS_Shape own = BRepBuilderAPI_Copy(m_exact->shape).Shape();
        TopTools_IndexedMapOfShape before;
        TopExp::MapShapes(own, TopAbs_FACE, before); // in the order of m_exact->faces
        // The flags ask for edges and faces to be joined, but not for splines to be strung
        // together.
        ShapeUpgrade_UnifySameDomain unify(own, true, true, false);
        // Faces that differ in name or colour keep the edges between them.
        TopTools_IndexedDataMapOfShapeListOfShape edges;
        TopExp::MapShapesAndAncestors(own, TopAbs_EDGE, TopAbs_FACE, edges);
        for (int i = 1; i <= edges.Extent(); ++i)
            if (edges(i).Extent() == 2 &&
                GetTag(before.FindIndex(edges(i).First()) - 1) != GetTag(before.FindIndex(edges(i).Last()) - 1))
                unify.KeepShape(edges.FindKey(i));
        unify.Build();

        TopTools_IndexedMapOfShape faces;
        TopExp::MapShapes(unify.Shape(), TopAbs_FACE, faces);
        // An equal count means that no faces were joined, so the result is dropped even if edges
        // were.
        if (faces.Extent() == before.Extent())
            return nullptr;
        std::vector<MbFaceTag> tags(faces.Extent());
        for (int i = 1; i <= before.Extent(); ++i) {
            // An empty list means that the face came through unchanged and can be looked up as
            // itself. Faces that were joined lead to the same new face and write to the same slot.
            // Index 0 stands for a face that isn't in the result.
            const TopTools_ListOfShape& now = unify.History()->Modified(before(i));
            const int index = faces.FindIndex(now.IsEmpty() ? before(i) : now.First());
            if (index > 0)
                tags[index - 1] = GetTag(i - 1);
        }
        return new MbFaceShell(unify.Shape(), std::move(tags));
    });
    if (!unified)
        return false;
    // All three are taken over, since the joined shape may now be simple enough for polygons, and
    // then m_exact becomes null here.
    m_polygons = std::move(unified->m_polygons);
    m_exact = unified->m_exact;
    m_tags = std::move(unified->m_tags);
    return true;
}

const TopoDS_Shape* MbFaceShell::GetShape() const
{
    return m_exact ? &m_exact->shape : nullptr;
}

// Null for polygons. The pointer leads into the current Exact, so don't keep it across Transform
// or UnifyOwnComplanarFaces.
const TopoDS_Shape* MbFaceShell::GetFaceShape(size_t face) const
{
    return m_exact ? &m_exact->faces(int(face) + 1) : nullptr;
}

std::shared_ptr<const MbFaceShell::Facets> MbFaceShell::GetFacets(const MbStepData& step) const
{
    if (!m_exact)
        return nullptr;
    // Held during the calculation too, so that a second thread waits for the result instead of
    // working it out again. Only the last step is kept: switching between two steps calculates
    // each time.
    const std::lock_guard lock(m_exact->mutex);
    if (!m_exact->facets || m_exact->facets->step != step)
        m_exact->facets = std::make_shared<Facets>(engine::CalculateFacets(m_exact->shape, step));
    return m_exact->facets;
}

void MbFaceShell::Transform(const MbMatrix3D& matrix)
{
    if (!m_exact) {
        m_polygons.Transform(matrix);
        return;
    }
    if (const auto shape = engine::Transform(m_exact->shape, matrix)) {
        // The tags stay as they are, which relies on the transformed shape listing its faces in
        // the same order.
        m_exact = std::make_shared<Exact>(*shape);
        return;
    }
    // This must come before m_exact and m_tags are cleared, because it reads the facets and tags
    // from them. From here on the shell is made of polygons, and curved faces are only
    // approximated.
    m_polygons = CalculatePolygons(*this); // flat pieces take any map
    m_polygons.Transform(matrix);
    m_exact = nullptr;
    m_tags.clear();
}

MbPolygonShell CalculatePolygons(const MbFaceShell& shell, const MbStepData& step)
{
    if (const MbPolygonShell* polygons = shell.GetPolygons())
        return *polygons;
    const auto facets = shell.GetFacets(step);
    // A copy, because the cached facets are shared and carry no current tags: a face may be
    // renamed after they were calculated.
    MbPolygonShell polygons = facets->polygons;
    for (size_t face = 0; face < shell.GetFacesCount(); ++face)
        for (size_t i = facets->firstPolygons[face]; i < facets->firstPolygons[face + 1]; ++i)
            polygons.faces[i].tag = shell.GetTag(face);
    return polygons;
}
