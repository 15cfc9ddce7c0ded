/*
 * Unites, subtracts and intersects solids, and cuts them with planes. UnionResult hands its
 * operands to unite, which drops idle tools and picks an order of steps; combine then works with
 * polygons if all operands are flat, and otherwise with the engine on copies near the origin.
 * Results of closed bodies are measured against the volumes that Bounds allows, and a failed
 * attempt is followed by one with another tolerance or method. Between the helpers a null shell
 * means failure and a shell without faces means that nothing is left; finish turns this into the
 * code for the caller.
 */
#include "kernel/Boolean.h"

#include "kernel/Engine.h"
#include "kernel/EngineShape.h"
#include "kernel/PolygonBoolean.h"
#include "kernel/PolygonTopology.h"
#include "kernel/Solid.h"
#include "kernel/Surface.h"

#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopTools_ListOfShape.hxx>
#include <TopoDS.hxx>
#include <glog/logging.h>

namespace {

using Solids = std::vector<SPtr<MbSolid>>;

constexpr double Near = Math::bodyPrecision;

// The space that a result may fill, whatever the operands look like.
struct Bounds
{
    // With a solid of 10 and tools of 4 and 3, a union must have 10 to 17, a difference 3 to 10
    // and an intersection 0 to 7. The tools may overlap each other, so their sum is only an upper
    // limit for what they cover.
    Bounds(const MbSolid& solid, const Solids& tools, OperationType operation)
    {
        const double first = solid.GetVolume();
        double sum = 0, greatest = 0;
        for (const SPtr<MbSolid>& tool : tools) {
            const double volume = tool->GetVolume();
            sum += volume;
            greatest = std::max(greatest, volume);
        }
        switch (operation) {
        case bo_Union:
            low = std::max(first, greatest);
            high = first + sum;
            break;
        case bo_Difference:
            low = std::max(0.0, first - sum);
            high = first;
            break;
        case bo_Intersect:
            high = std::min(first, sum);
            break;
        }
        // The share covers rounding in large bodies, the constant keeps some room for tiny ones:
        // 0.0027 for the volumes 10, 4 and 3.
        slack = 1e-4 * (first + sum) + 1e-3;
    }
    bool holds(double volume) const { return volume >= low - slack && volume <= high + slack; }

    double low = 0, high = 0, slack = 0;
};

// What is left between faces that lie nearly flush.
bool isSkin(const MbPolygonShell& body)
{
    // A plate of thickness t and side area A has about the volume t * A and the area 2 * A, so it
    // counts as a skin up to a thickness of about twice Near.
    return std::abs(body.GetVolume()) <= Near * body.GetArea(); // voids have a negative volume
}

// Takes the shell apart and puts it together again only if a part had to go. When all parts are
// skins, the rest is an empty shell and not a failure.
MbPolygonShell withoutSkins(MbPolygonShell shell)
{
    std::vector<MbPolygonShell> parts = splitParts(shell);
    if (std::erase_if(parts, isSkin) == 0)
        return shell;
    MbPolygonShell rest;
    for (const MbPolygonShell& part : parts)
        rest.Append(part);
    return rest;
}

bool isFlat(const MbSolid& solid)
{
    // The pointer is null for a shell that isn't made of polygons.
    return solid.GetShell()->GetPolygons();
}

bool areFlat(const MbSolid& solid, const Solids& tools)
{
    return isFlat(solid) && std::all_of(tools.begin(), tools.end(), [](auto& tool) { return isFlat(*tool); });
}

// The first result with a plausible volume wins. The tools must be closed, while the solid may be
// an open sheet, whose volume says nothing and isn't checked. The shells are borrowed from the
// operands, which must outlive the call.
SPtr<MbFaceShell> combineFlat(const MbSolid& solid, const Solids& tools, OperationType operation, const Bounds& bounds)
{
    std::vector<const MbPolygonShell*> shells;
    for (const SPtr<MbSolid>& tool : tools)
        shells.push_back(tool->GetShell()->GetPolygons());
    const MbPolygonShell& first = *solid.GetShell()->GetPolygons();
    if (!std::all_of(shells.begin(), shells.end(), [](auto* shell) { return shell->IsClosed(); }))
        return nullptr;
    const bool isClosed = first.IsClosed();
    // The usual tolerance comes first, then a coarser and a finer one, and the coarsest only when
    // those have failed.
    constexpr double tolerances[] = {Near, Near * 10, Near / 100, Near * 100};
    for (const double tolerance : tolerances)
        if (auto result = combinePolygons(first, shells, operation, tolerance);
            result && (!isClosed || bounds.holds(result->GetVolume())))
            return new MbFaceShell(isClosed ? withoutSkins(std::move(*result)) : std::move(*result));
    if (isClosed)
        return nullptr;

    // Faces that enclose nothing.
    if (operation == bo_Union) {
        // An open sheet can't be merged with a body by volume, so the union just gathers the faces
        // of both.
        MbPolygonShell all = first;
        for (const MbPolygonShell* shell : shells)
            all.Append(*shell);
        return new MbFaceShell(std::move(all));
    }
    for (const double tolerance : tolerances)
        if (auto result = cutSheet(first, shells, operation, tolerance))
            return new MbFaceShell(std::move(*result));
    return nullptr;
}

// The operation with flat pieces for curved faces. Far quicker than the engine, it tells what volume to expect, and
// stands in where the engine fails.
struct FlatAnswer
{
    // The sag must be settled before the first call of flatten, which uses it both for the pieces
    // and for the error. The bounds come from the flattened bodies, as these are what is combined
    // here.
    FlatAnswer(const MbSolid& solid, const Solids& tools, OperationType operation)
    {
        // Bodies of kilometres come from files that have lost their unit. They get no more pieces than large buildings.
        MbCube box = solid.GetGabarit();
        for (const SPtr<MbSolid>& tool : tools)
            box |= tool->GetGabarit();
        // The greater sag sets in at a diagonal of 200,000; one of 1,000,000 gives a sag of 1
        // instead of 0.2.
        step.sag = std::max(step.sag, 1e-6 * box.GetDiagonal());

        const SPtr<MbSolid> flat = flatten(solid);
        Solids flatTools;
        for (const SPtr<MbSolid>& tool : tools)
            flatTools.push_back(flatten(*tool));
        shell = combineFlat(*flat, flatTools, operation, Bounds(*flat, flatTools, operation));
    }

    // The engine reports success for openings that it didn't cut.
    void narrow(Bounds& bounds) const
    {
        if (!shell)
            return;
        // Take a solid of 10 and a tool of 2 inside it. The bounds for the difference are 8 to 10,
        // so an uncut solid would pass. A flat volume of 8 with an error of 0.1 lowers the upper
        // bound to 8.1, and the uncut solid is refused.
        const double volume = MbSolid(shell).GetVolume();
        bounds.low = std::max(bounds.low, volume - error);
        bounds.high = std::min(bounds.high, volume + error);
    }

    SPtr<MbFaceShell> shell; // null when this failed, too

private:
    SPtr<MbSolid> flatten(const MbSolid& solid)
    {
        if (isFlat(solid))
            return solid.Duplicate();
        SPtr<MbSolid> flat = new MbSolid(CalculatePolygons(*solid.GetShell(), step));
        // A surface moves by the sag at most, so its area times the sag limits the change in
        // volume. The errors of the curved operands add up; flat ones return above and add none.
        error += step.sag * flat->GetArea();
        return flat;
    }

    MbStepData step{0.2, 0.2618};
    double error = 0; // how much volume the flat pieces add or take at most
};

std::unique_ptr<BRepAlgoAPI_BooleanOperation> makeBoolean(OperationType operation)
{
    if (operation == bo_Union)
        return std::make_unique<BRepAlgoAPI_Fuse>();
    if (operation == bo_Difference)
        return std::make_unique<BRepAlgoAPI_Cut>();
    return std::make_unique<BRepAlgoAPI_Common>();
}

// What the faces of the result carry: each has the tag of the operand's face that it was a piece of.
std::vector<MbFaceTag> carryTags(const std::vector<engine::TaggedShape>& operands,
                                 BRepAlgoAPI_BooleanOperation& boolean, const TopTools_IndexedMapOfShape& faces)
{
    // The engine's maps count from 1 and return 0 for a shape they don't hold, while the tags
    // count from 0. A face that came through whole is found as itself, a cut one through Modified.
    // Faces that are found neither way keep an empty tag.
    std::vector<MbFaceTag> tags(faces.Extent());
    for (const engine::TaggedShape& operand : operands) {
        TopTools_IndexedMapOfShape before;
        TopExp::MapShapes(*operand.shape, TopAbs_FACE, before);
        for (int i = 1; i <= before.Extent(); ++i) {
            const MbFaceTag& tag = operand.tags[i - 1];
            if (const int same = faces.FindIndex(before(i)); same > 0)
                tags[same - 1] = tag;
            for (const TopoDS_Shape& piece : boolean.Modified(before(i)))
                if (const int index = faces.FindIndex(piece); index > 0)
                    tags[index - 1] = tag;
        }
    }
    return tags;
}

// The operands are converted once and serve all attempts. An attempt counts only if the engine
// reports no error, the shape is valid, and the volume lies within the bounds; otherwise the next
// tolerance gets its turn.
SPtr<MbFaceShell> combineExact(const MbSolid& solid, const Solids& tools, OperationType operation, const Bounds& bounds)
{
    std::vector<engine::TaggedShape> operands{engine::ToShape(*solid.GetShell())};
    for (const SPtr<MbSolid>& tool : tools)
        operands.push_back(engine::ToShape(*tool->GetShell()));
    TopTools_ListOfShape first, others;
    for (const engine::TaggedShape& operand : operands) {
        // The solid comes first in the list and becomes the only argument, the others become
        // tools. A difference depends on this order.
        engine::AddPlaneCurves(*operand.shape);
        (first.IsEmpty() ? first : others).Append(*operand.shape);
    }
    for (const double tolerance : {Near, 0.0, Near * 10}) {
        const SPtr<MbFaceShell> result = engine::Try([&]() -> SPtr<MbFaceShell> {
            const auto boolean = makeBoolean(operation);
            boolean->SetArguments(first);
            boolean->SetTools(others);
            boolean->SetFuzzyValue(tolerance);
            // Keeps the engine from changing the operands, which the next attempt and carryTags
            // need as they were.
            boolean->SetNonDestructive(true);
            boolean->Build();
            if (!boolean->IsDone() || boolean->HasErrors())
                return nullptr;

            const TopoDS_Shape& shape = boolean->Shape();
            engine::AddPlaneCurves(shape);
            TopTools_IndexedMapOfShape faces;
            TopExp::MapShapes(shape, TopAbs_FACE, faces);
            // An empty shape can be a right answer, so it isn't tested for validity. The bounds
            // still refuse it where something must remain, as when a tool of 4 is taken from a
            // solid of 10.
            if (faces.Extent() > 0 && !engine::IsValid(shape))
                return nullptr;
            // The tags go by the order of the faces in the map, so they must be handed over before
            // faces are unified.
            const SPtr<MbFaceShell> shell = new MbFaceShell(shape, carryTags(operands, *boolean, faces));
            shell->UnifyOwnComplanarFaces();
            if (!bounds.holds(MbSolid(shell).GetVolume()))
                return nullptr;
            // Of a face that touches itself the engine makes no flat pieces, so that viewers and files would lack it.
            return !shell->IsClosed() || CalculatePolygons(*shell).IsClosed() ? shell : nullptr;
        });
        if (result)
            return result;
    }
    return nullptr;
}

SPtr<MbSolid> finish(SPtr<MbFaceShell> shell, const MbSolid& source, MbeBooleanCode& code)
{
    // A null shell and an empty one both give no solid; the code alone tells them apart.
    if (!shell || shell->GetFacesCount() == 0) {
        code = shell ? bc_NothingLeft : bc_Failure;
        return nullptr;
    }
    code = bc_Success;
    SPtr<MbSolid> solid = new MbSolid(std::move(shell));
    solid->SetColor(source.GetColor());
    return solid;
}

SPtr<MbFaceShell> combineNearOrigin(const MbSolid& solid, const Solids& tools, OperationType operation)
{
    // Worked out even when the engine succeeds later, because its volume narrows the bounds for
    // the engine's result.
    const FlatAnswer flat(solid, tools, operation);
    size_t faces = solid.GetFacesCount();
    for (const SPtr<MbSolid>& tool : tools)
        faces += tool->GetFacesCount();
    // The faces of all operands count together. Above the limit the flat answer is returned
    // without asking the engine.
    if (faces <= 2000) { // the engine takes minutes for more
        Bounds bounds(solid, tools, operation);
        flat.narrow(bounds);
        if (auto exact = engine::Try([&] { return combineExact(solid, tools, operation, bounds); }))
            return exact;
    }
    LOG_IF(INFO, flat.shell) << "A boolean of " << faces
                             << " faces comes out with flat pieces in place of curved faces";
    return flat.shell;
}

// A kilometre from the origin the engine already fails now and then.
SPtr<MbFaceShell> combineCurved(const MbSolid& solid, const Solids& tools, OperationType operation)
{
    // All operands are moved by the same vector, so that their places relative to each other stay.
    // The moves are made on copies, and the result takes the way back.
    const MbVector3D away = solid.GetGabarit().Centre() - MbCartPoint3D();
    const auto bringNear = [&](const MbSolid& body) {
        SPtr<MbSolid> copy = body.Duplicate();
        copy->Move(away * -1);
        return copy;
    };
    Solids nearTools;
    for (const SPtr<MbSolid>& tool : tools)
        nearTools.push_back(bringNear(*tool));
    const SPtr<MbFaceShell> shell = combineNearOrigin(*bringNear(solid), nearTools, operation);
    MbMatrix3D back;
    back.Move(away);
    if (shell)
        shell->Transform(back);
    return shell;
}

// Every side a hundredth of a millimetre further out, each by another part of it, so that faces which are flush but for
// their rounding lie apart. Growing leaves no skins, as moving would.
Solids grow(const Solids& tools)
{
    Solids result;
    for (const SPtr<MbSolid>& tool : tools) {
        const MbCube cube = tool->GetGabarit();
        MbMatrix3D matrix;
        for (const auto& [axis, place, off] : {std::tuple(&MbMatrix3D::axisX, &MbCartPoint3D::x, 0.003),
                                               std::tuple(&MbMatrix3D::axisY, &MbCartPoint3D::y, -0.002),
                                               std::tuple(&MbMatrix3D::axisZ, &MbCartPoint3D::z, 0.001)}) {
            // A length of 100 gives a scale of 1.0002, which is 0.01 more at each end. With the
            // offset of 0.003 in x, the sides lie 0.013 and 0.007 further out. Lengths under 0.02
            // are at most doubled, and a length of zero doesn't divide by zero.
            const double length = cube.pmax.*place - cube.pmin.*place, scale = 1 + 0.02 / std::max(length, 0.02);
            matrix.*axis = matrix.*axis * scale;
            // Scaling works from the origin, so this brings the middle c of the box back: scale *
            // c + (1 - scale) * c is c again, and the offset is added to that.
            matrix.origin.*place = (1 - scale) * (cube.pmin.*place + length / 2) + off;
        }
        result.push_back(tool->Duplicate());
        result.back()->Transform(matrix);
    }
    return result;
}

// For what fails although it looks sound.
SPtr<MbFaceShell> combineFlatOtherwise(const MbSolid& solid, const Solids& tools, OperationType operation)
{
    // Both attempts below judge a result by its volume, which needs closed bodies.
    if (!solid.IsClosed() || !std::all_of(tools.begin(), tools.end(), [](auto& tool) { return tool->IsClosed(); }))
        return nullptr;
    const Solids grown = grow(tools);
    // The bounds are taken from the grown tools, since these are what is subtracted or added here.
    if (SPtr<MbFaceShell> shell = combineFlat(solid, grown, operation, Bounds(solid, grown, operation)))
        return shell;

    size_t faces = solid.GetFacesCount();
    for (const SPtr<MbSolid>& tool : tools)
        faces += tool->GetFacesCount();
    // The engine gets the tools as they were, not the grown ones. Its answer is turned into
    // polygons, so that flat operands give a flat result.
    if (faces <= 300) // broken bodies of more keep the engine busy for minutes, or for ever
        if (const auto exact =
                engine::Try([&] { return combineExact(solid, tools, operation, Bounds(solid, tools, operation)); }))
            return new MbFaceShell(CalculatePolygons(*exact, {0.2, 0.2618}));
    LOG(WARNING) << "A boolean of " << faces << " flat faces has no sound answer";
    return nullptr;
}

SPtr<MbSolid> combine(const MbSolid& solid, const Solids& tools, OperationType operation, MbeBooleanCode& code)
{
    // A single curved operand is enough to send the whole operation to the engine.
    if (areFlat(solid, tools)) {
        SPtr<MbFaceShell> shell = combineFlat(solid, tools, operation, Bounds(solid, tools, operation));
        if (!shell)
            shell = combineFlatOtherwise(solid, tools, operation);
        return finish(std::move(shell), solid, code);
    }
    return finish(engine::Try([&] { return combineCurved(solid, tools, operation); }), solid, code);
}

// Except in a union, tools whose boxes miss the solid's box are dropped, as they can't change the
// result. Null and empty tools are left out of all operations.
SPtr<MbSolid> unite(const MbSolid& solid, std::span<const SPtr<MbSolid>> all, OperationType operation,
                    MbeBooleanCode& code)
{
    Solids tools;
    const MbCube cube = solid.GetGabarit();
    for (const SPtr<MbSolid>& tool : all)
        if (tool && !tool->IsEmpty() && (operation == bo_Union || tool->GetGabarit().IsIntersect(cube)))
            tools.push_back(tool);
    if (solid.IsEmpty())
        return nullptr;
    // With no tool left, a union or a difference is a copy of the solid, and an intersection is
    // empty.
    if (tools.empty()) {
        code = operation == bo_Union ? bc_Success : operation == bo_Difference ? bc_Unchanged : bc_NothingLeft;
        return operation == bo_Intersect ? nullptr : solid.Duplicate();
    }
    if (operation == bo_Intersect && tools.size() > 1 && !areFlat(solid, tools)) {
        // The engine would leave walls where tools overlap.
        const SPtr<MbSolid> tool = combine(*tools[0], Solids(tools.begin() + 1, tools.end()), bo_Union, code);
        return tool ? combine(solid, {tool}, operation, code) : nullptr;
    }
    if (operation != bo_Difference || !isFlat(solid))
        return combine(solid, tools, operation, code);

    // The flat tools first, so that the engine has less to do, or nothing.
    const auto curved = std::stable_partition(tools.begin(), tools.end(), [](auto& tool) { return isFlat(*tool); });
    // Splitting the work pays only if there are tools of both kinds.
    if (curved == tools.begin() || curved == tools.end())
        return combine(solid, tools, operation, code);
    // If the flat tools leave nothing, the code already says so and the curved ones needn't be
    // tried.
    const SPtr<MbSolid> rest = combine(solid, Solids(tools.begin(), curved), operation, code);
    return rest ? combine(*rest, Solids(curved, tools.end()), operation, code) : nullptr;
}

// A body that holds all of the solid that lies behind the plane, and nothing before it.
SPtr<MbSolid> makeHalfSpace(const MbSolid& solid, const MbPlacement3D& plane, double& before, double& behind)
{
    // The box is measured in the plane's own coordinates, where z is the height over the plane.
    // The caller gets the solid's greatest and least height and must check them before it uses the
    // box.
    MbCube cube;
    solid.CalculateLocalGabarit(plane.GetMatrixInto(), cube);
    before = cube.pmax.z;
    behind = cube.pmin.z;
    cube.Enlarge(1 + 0.1 * cube.GetDiagonal());
    // Set after the enlarging, which would otherwise push this face off the plane. The other sides
    // stay clear of the solid, so that only this one cuts.
    cube.pmax.z = 0;
    MbPolygonShell box = MbPolygonShell::Box(cube);
    for (MbCartPoint3D& point : box.points)
        point = plane.GetPointFrom(point);
    return new MbSolid(std::move(box));
}

} // namespace

SPtr<MbSolid> UnionResult(const MbSolid& solid, std::span<const SPtr<MbSolid>> tools, OperationType operation,
                          MbeBooleanCode* code)
{
    // Stays a failure unless unite reports something else, as it does not for an empty solid.
    MbeBooleanCode result = bc_Failure;
    SPtr<MbSolid> answer = unite(solid, tools, operation, result);
    if (code)
        *code = result;
    return answer;
}

SPtr<MbSolid> UnionResult(const MbSolid& solid, const MbSolid& tool, OperationType operation, MbeBooleanCode* code)
{
    const SPtr<MbSolid> tools[] = {tool.Duplicate()};
    return UnionResult(solid, tools, operation, code);
}

// Keeps what lies before the plane, or behind it when side is negative. For a solid that reaches
// from -5 to 3 along the normal, a side of 1 keeps 0 to 3 and a side of -1 keeps -5 to 0. Surfaces
// without a plane give null and bc_Failure.
SPtr<MbSolid> CutSolid(const MbSolid& solid, const MbSurface& surface, int side, MbeBooleanCode* code)
{
    MbeBooleanCode result = bc_Failure;
    SPtr<MbSolid> answer;
    if (auto plane = surface.GetPlanePlacement()) {
        plane->Normalize();
        // The half space behind is what gets subtracted, so turning the plane round swaps the part
        // that is kept.
        if (side < 0)
            plane->Invert();
        double before = 0, behind = 0;
        const SPtr<MbSolid> halfSpace = makeHalfSpace(solid, *plane, before, behind);
        // A solid that reaches over the plane by no more than Near counts as lying wholly on one
        // side, which spares the boolean a sliver.
        if (behind >= -Near) {
            answer = solid.Duplicate();
            result = bc_Unchanged;
        } else if (before <= Near) {
            result = bc_NothingLeft;
        } else {
            answer = UnionResult(solid, std::span(&halfSpace, 1), bo_Difference, &result);
        }
    }
    if (code)
        *code = result;
    return answer;
}
