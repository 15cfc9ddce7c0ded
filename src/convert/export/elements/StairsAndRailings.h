#pragma once

#include "ifc2x3/Forward.h"

#include <memory>
#include <optional>

namespace aec {

class CProjectExportContext;

// What stairs, ramps and railings of the model have in common with imported ones. Stairs and ramps leave as a whole
// that has the place and one flight that has the body.

// What is known of a stair's steps; lengths in mm.
struct StairFlightParameters
{
    std::optional<unsigned> riserCount;
    std::optional<unsigned> treadCount;
    std::optional<double> riserHeight;
    std::optional<double> treadLength;
};

// The property set of a stair or of its flight, whichever the object is. A flight has its steps as attributes, too.
void exportStairProperties(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& object,
                           const StairFlightParameters& steps);

// The flight of a stair or ramp that has its name and placement already. Null for other products.
std::shared_ptr<IfcProduct> exportFlight(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& whole,
                                         const StairFlightParameters& steps = {});

// Makes a product a part of its stair or ramp, whose parts the schema wants in one relation.
void addPart(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& whole,
             const std::shared_ptr<IfcProduct>& part);

// The height in mm.
void exportRailingProperties(CProjectExportContext& context, const std::shared_ptr<IfcProduct>& railing,
                             const std::optional<double>& height);

} // namespace aec
