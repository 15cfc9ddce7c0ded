/*
 * Gathers the colours that show on a model and recolours a copy of it, leaving see-through parts
 * alone where there are opaque ones as well. getColors puts the own colour of a face or grid
 * before that of its body, and both hasOneColor and paint judge by its list.
 */
#include "model/elements/BodyMaterial.h"

#include "aecmath/Solids.h"
#include "kernel/Model.h"

#include <algorithm>

namespace aec {

namespace {

using Color = std::optional<MbColor>; // none where the material gives it

bool isClear(const Color& color)
{
    return color && color->Transparency() > 0;
}

// All that can be seen, each once.
std::vector<Color> getColors(const MbModel& model)
{
    std::vector<Color> colors;
    const auto add = [&](const Color& own, const Color& ofBody) {
        // An empty result is a colour of its own here: neither the face nor the body has one, so
        // the material shows.
        const Color& color = own ? own : ofBody;
        if (std::ranges::find(colors, color) == colors.end())
            colors.push_back(color);
    };
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(model))
        for (std::size_t face = 0; face < solid->GetFacesCount(); ++face)
            add(solid->GetShell()->GetTag(face).color, solid->GetColor());
    for (const SPtr<MbMesh>& mesh : aecmath::getModelMeshes(model))
        for (std::size_t grid = 0; grid < mesh->GridsCount(); ++grid)
            add(mesh->GetGrid(grid)->color, mesh->GetColor());
    return colors;
}

} // namespace

bool BodyMaterial::isStill(std::uint32_t sandwichId, const IAecStyleSource& styles) const
{
    // Without a colour the id alone decides, and the styles aren't asked.
    return sandwichId == id && (!color || *color == getPlaceholderColor(id, styles, 0));
}

bool hasOneColor(const MbModel& model)
{
    const std::vector<Color> colors = getColors(model);
    // An empty colour isn't clear, so it counts: red faces beside uncoloured ones make two. Glass
    // alone makes none, which passes too.
    return std::ranges::count_if(colors, std::not_fn(isClear)) <= 1;
}

SPtr<MbModel> paint(const MbModel& model, const std::optional<MbColor>& color)
{
    const std::vector<Color> colors = getColors(model);
    // False for a model that is clear throughout, so that its clear colours are replaced like
    // others instead of being kept as panes.
    const bool hasPanes = !std::ranges::all_of(colors, isClear);
    const auto repaint = [&](const Color& old, const Color& now) { return hasPanes && isClear(old) ? old : now; };
    SPtr<MbModel> painted = model.Duplicate();
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*painted)) {
        solid->SetColor(repaint(solid->GetColor(), color));
        for (std::size_t face = 0; face < solid->GetFacesCount(); ++face) {
            // Emptying the own colour lets that of the solid apply to the face.
            Color& own = solid->GetShell()->SetTag(face).color;
            own = repaint(own, std::nullopt);
        }
    }
    for (const SPtr<MbMesh>& mesh : aecmath::getModelMeshes(*painted)) {
        mesh->SetColor(repaint(mesh->GetColor(), color));
        for (std::size_t grid = 0; grid < mesh->GridsCount(); ++grid) {
            Color& own = mesh->SetGrid(grid)->color;
            own = repaint(own, std::nullopt);
        }
    }
    return painted;
}

} // namespace aec
