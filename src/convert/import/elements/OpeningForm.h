#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Contour.h"
#include "kernel/Region.h"
#include "model/openings/HoleRepresentation.h"

#include <memory>
#include <optional>

namespace aec {

class ElementImport;

namespace drawing {
class CLevel;
class CWall;
} // namespace drawing

// What an opening of a file looks like from its wall, on the level.
struct OpeningForm
{
    CHoleParametricRepresentation representation;
    double bottom;
    MbCartPoint middle; // on the centre line of the wall or its extension
    MbVector along;     // the direction in which one sees the form
    SPtr<MbRegion> plan;

    MbRect1D getHeights() const { return {bottom, bottom + representation.form.height}; }
};

// Nothing for what has no form that the model knows. What fills the opening says where it looks.
std::optional<OpeningForm> readOpeningForm(const ElementImport& run, const IfcOpeningElement& source,
                                           const std::shared_ptr<IfcElement>& filler, const drawing::CWall& wall,
                                           const drawing::CLevel& level);

// One that is extruded upwards, which may turn corners.
struct OpeningPlan
{
    SPtr<MbContour> outline;
    MbRect1D heights;
};

std::optional<OpeningPlan> readOpeningPlan(const ElementImport& run, const IfcOpeningElement& source,
                                           const drawing::CLevel& level);

// Doors that swing are placed at the left face of the wall, against the direction of their opening.
bool looksBack(const ElementImport& run, const std::shared_ptr<IfcElement>& filler);

} // namespace aec
