#include "convert/import/geometry/BodyBooleans.h"

#include "kernel/Solid.h"

#include <glog/logging.h>

namespace aec {

namespace {

using Solids = std::vector<SPtr<MbSolid>>;

bool isFlat(const MbSolid& solid)
{
    return solid.GetShell()->GetPolygons();
}

// However great the solid is, a circle falls into 500 pieces at most.
SPtr<MbSolid> makeFlat(const MbSolid& solid, const MbStepData& step)
{
    const double sag = std::max(step.sag, 1e-5 * solid.GetGabarit().GetDiagonal());
    SPtr<MbSolid> flat = new MbSolid(CalculatePolygons(*solid.GetShell(), {sag, step.angle}));
    flat->SetColor(solid.GetColor());
    return flat;
}

// Keeps the volume within 0.1 %, also that of a plate of a few millimetres: 90 pieces to a circle, and less sag than a
// thousandth of the thickness, which is about twice the volume over the area.
SPtr<MbSolid> makeFlatBody(const MbSolid& solid)
{
    const SPtr<MbSolid> coarse = makeFlat(solid, {0.5, 0.2618});
    const double thickness = 2 * coarse->GetVolume() / coarse->GetArea();
    if (thickness < 0.1) // broken, and the engine would take long
        return coarse;
    return makeFlat(solid, {std::clamp(0.001 * thickness, 0.005, 0.5), 0.0698});
}

// Files round their coordinates: openings stop short of the far side of a wall, and the skin that is left closes the
// window. So a tool that ends this near below a face of the body is drawn out to it.
class Skins
{
public:
    explicit Skins(const MbSolid& body)
    {
        const MbPolygonShell& faces = *body.GetShell()->GetPolygons();
        m_greatest = std::min(1.0, 0.01 * faces.GetVolume() / faces.GetArea()); // in mm; 1/200 of the thickness
        for (const MbPolygonShell::Face& face : faces.faces) {
            Side side{faces.points[faces.GetOutline(face)[0]], faces.GetAreaVector(face), {}};
            side.normal.Normalize();
            for (const auto corner : faces.GetOutline(face))
                side.cube |= faces.points[corner];
            m_sides.push_back(side);
        }
    }

    SPtr<MbSolid> pierce(const SPtr<MbSolid>& tool) const
    {
        MbPolygonShell faces = *tool->GetShell()->GetPolygons();
        const MbCube cube = faces.GetCube();
        bool isChanged = false;
        for (const Side& side : m_sides)
            if (side.cube.IsIntersect(cube, m_greatest))
                for (const MbPolygonShell::Face& face : faces.faces)
                    isChanged |= drawOut(face, side, faces);
        return isChanged ? SPtr<MbSolid>(new MbSolid(std::move(faces))) : tool;
    }

private:
    struct Side
    {
        MbCartPoint3D origin;
        MbVector3D normal;
        MbCube cube;
    };

    bool drawOut(const MbPolygonShell::Face& face, const Side& side, MbPolygonShell& faces) const
    {
        double lowest = 0;
        MbCube cube;
        for (const auto corner : faces.GetOutline(face)) {
            const double height = (faces.points[corner] - side.origin) * side.normal;
            if (std::abs(height) > m_greatest)
                return false;
            lowest = std::min(lowest, height);
            cube |= faces.points[corner];
        }
        if (lowest > -Math::LengthEps || faces.GetAreaVector(face) * side.normal <= 0 ||
            !side.cube.IsIntersect(cube, m_greatest))
            return false;
        for (auto loop = face.firstLoop; loop < face.firstLoop + face.loopsCount; ++loop)
            for (const auto corner : faces.GetLoop(loop)) {
                MbCartPoint3D& point = faces.points[corner];
                point -= side.normal * std::min((point - side.origin) * side.normal, 0.0);
            }
        return true;
    }

    std::vector<Side> m_sides;
    double m_greatest;
};

// Holes may be coarser, as long as much is left around them: a circle in pieces of an angle a lacks a^2 / 6 of its
// area, and that may be a thousandth of what is left. The many holes of a sieve stay coarse, or it would take minutes.
SPtr<MbSolid> cutHoles(const MbSolid& body, const Solids& tools, MbeBooleanCode* code)
{
    const Skins skins(body);
    const auto cut = [&](double angle) {
        Solids holes;
        for (const SPtr<MbSolid>& tool : tools)
            holes.push_back(skins.pierce(isFlat(*tool) ? tool : makeFlat(*tool, {0.5, angle})));
        return UnionResult(body, holes, bo_Difference, code);
    };
    constexpr double coarse = 0.2618;
    SPtr<MbSolid> rest = cut(coarse);
    const auto curved = size_t(std::count_if(tools.begin(), tools.end(), [](auto& tool) { return !isFlat(*tool); }));
    if (!rest || curved == 0 || curved > 50)
        return rest;
    const double left = rest->GetVolume(), enough = std::sqrt(0.005 * left / std::max(body.GetVolume() - left, 1.0));
    return enough < coarse ? cut(std::max(enough, 0.02)) : rest;
}

// The solid less the tools. Null when nothing is left; nothing at all when the cut fails.
std::optional<SPtr<MbSolid>> cut(const MbSolid& solid, const Solids& tools)
{
    MbeBooleanCode code = bc_Failure;
    SPtr<MbSolid> rest = combineBodies(solid, tools, bo_Difference, &code);
    if (code == bc_Failure)
        return std::nullopt;
    return rest;
}

} // namespace

SPtr<MbSolid> combineBodies(const MbSolid& solid, std::span<const SPtr<MbSolid>> tools, OperationType operation,
                            MbeBooleanCode* code)
{
    const MbCube cube = solid.GetGabarit();
    Solids near;
    for (const SPtr<MbSolid>& tool : tools)
        if (tool->IsClosed() && (operation == bo_Union || tool->GetGabarit().IsIntersect(cube)))
            near.push_back(tool);
    if (near.empty())
        return UnionResult(solid, near, operation, code);
    const SPtr<MbSolid> flat = isFlat(solid) ? nullptr : makeFlatBody(solid);
    const MbSolid& body = flat ? *flat : solid;
    if (operation == bo_Difference)
        return cutHoles(body, near, code);
    for (SPtr<MbSolid>& tool : near)
        if (!isFlat(*tool))
            tool = makeFlatBody(*tool);
    return UnionResult(body, near, operation, code);
}

SPtr<MbSolid> cutBody(const MbSolid& solid, const MbSurface& plane, int side)
{
    MbeBooleanCode code = bc_Failure;
    SPtr<MbSolid> rest = CutSolid(isFlat(solid) ? solid : *makeFlatBody(solid), plane, side, &code);
    return code == bc_Unchanged ? solid.Duplicate() : rest;
}

std::vector<bool> cutOpenings(Solids& body, const std::vector<Solids>& openings)
{
    std::vector<bool> isCut;
    Solids tools;
    for (const Solids& opening : openings) {
        isCut.push_back(!opening.empty());
        tools.insert(tools.end(), opening.begin(), opening.end());
    }
    if (tools.empty())
        return isCut;

    const size_t count = body.size();
    std::vector<size_t> failures(openings.size());
    for (SPtr<MbSolid>& solid : body) {
        if (const auto rest = cut(*solid, tools)) {
            solid = *rest;
            continue;
        }
        // One that fails must not keep the others from being cut.
        for (size_t i = 0; i < openings.size() && solid; ++i)
            if (const auto rest = cut(*solid, openings[i])) {
                solid = *rest;
            } else {
                LOG(ERROR) << "An opening couldn't be cut out of a body";
                isCut[i] = ++failures[i] < count; // one success is enough
            }
    }
    std::erase(body, nullptr);
    return isCut;
}

} // namespace aec
