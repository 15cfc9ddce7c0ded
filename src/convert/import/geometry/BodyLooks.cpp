/*
 * Gives bodies that look alike in the same place the same number. getNumber first searches the
 * answers already given for the very same solids and placement; failing that, it builds a Look and
 * compares it with the first body of each look that has nearly the same surface.
 */
#include "convert/import/geometry/BodyLooks.h"

#include "aecmath/Precise.h"
#include "kernel/PointTable.h"

#include <algorithm>

namespace aec {

namespace {

constexpr double c_accuracy = 1e-3; // of surfaces, since files round their corners

struct Look
{
    std::vector<MbCartPoint3D> corners;
    std::map<std::int64_t, double> surfaces; // by colour, -1 where the material gives it
    double surface = 0;
    MbCube box;

    // Corners are stored where the placement puts them. Curved solids are turned into polygons
    // first, so that they too have corners and areas to compare.
    Look(const BodyLooks::Body& body, const MbPlacement3D& placement)
    {
        const MbMatrix3D matrix = placement.GetMatrixFrom();
        for (const SPtr<const MbSolid>& solid : body)
            if (const MbPolygonShell* flat = solid->GetShell()->GetPolygons())
                add(*flat, solid->GetColor(), matrix);
            else
                add(CalculatePolygons(*solid->GetShell()), solid->GetColor(), matrix);
    }

    void add(const MbPolygonShell& polygons, const std::optional<MbColor>& color, const MbMatrix3D& matrix)
    {
        for (const MbCartPoint3D& point : polygons.points) {
            corners.push_back(point * matrix);
            box |= corners.back();
        }
        for (const MbPolygonShell::Face& face : polygons.faces) {
            const auto& own = face.tag.color ? face.tag.color : color;
            const double area = polygons.GetAreaVector(face).Length();
            surfaces[own ? std::int64_t(own->Color()) : -1] += area;
            surface += area;
        }
    }

    // Colours must be the same, and the area of each may differ by a thousandth of the whole
    // surface: by 6 where that is 6000.
    bool isLike(const Look& other) const
    {
        const auto isSameSurface = [&](const auto& one, const auto& two) {
            return one.first == two.first && std::abs(one.second - two.second) <= c_accuracy * surface;
        };
        if (!std::ranges::equal(surfaces, other.surfaces, isSameSurface))
            return false;
        PointTable table(aecmath::meetingTolerance, corners.size());
        for (const MbCartPoint3D& corner : corners)
            table.Add(corner);
        // One flag for each distinct corner of this look. A corner of the other that gets a higher
        // index is new, and a flag still unset at the end is a corner that the other lacks.
        std::vector<bool> isFound(table.GetPoints().size());
        for (const MbCartPoint3D& corner : other.corners) {
            const PointTable::Index index = table.Add(corner);
            if (index >= isFound.size())
                return false;
            isFound[index] = true;
        }
        return std::ranges::all_of(isFound, std::identity());
    }
};

} // namespace

std::size_t BodyLooks::getNumber(const Body& body, const MbPlacement3D& placement)
{
    if (body.empty())
        return 0;
    const auto [first, last] = m_answers.equal_range(body[0].get());
    for (auto answer = first; answer != last; ++answer)
        if (answer->second.body == body && answer->second.placement == placement)
            return answer->second.number;

    const Look look(body, placement);
    // The number is provisional: one more than the looks known so far, replaced below if the look
    // is known.
    Placed placed{body, placement, look.box, m_bySurface.size() + 1};
    const auto end = m_bySurface.upper_bound(look.surface * (1 + c_accuracy));
    const auto isSame = [&](const auto& other) {
        const MbCube& box = other.second.box;
        return look.box.pmin.IsSame(box.pmin, aecmath::meetingTolerance) &&
               look.box.pmax.IsSame(box.pmax, aecmath::meetingTolerance) &&
               look.isLike({other.second.body, other.second.placement});
    };
    // A surface of 2000 is sought from 1998 to 2002. The boxes are compared first, since isLike
    // needs a whole new Look of the other body.
    const auto known = std::find_if(m_bySurface.lower_bound(look.surface * (1 - c_accuracy)), end, isSame);
    if (known != end)
        placed.number = known->second.number;
    else
        m_bySurface.emplace(look.surface, placed);
    // The entry holds the solids themselves, so the pointer used as key can't pass to another
    // solid.
    m_answers.emplace(body[0].get(), placed);
    return placed.number;
}

} // namespace aec
