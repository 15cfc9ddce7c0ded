/*
 * Builds the matrix that shifts a style's body to its anchor and then sets it at the turned
 * placement.
 */
#include "model/mep/TerminalMatrix.h"

#include "kernel/Solid.h"
#include "model/core/PlacementBinding.h"
#include "model/mep/StyledShapeTraits.h"

#include <numbers>

namespace aec {

MbMatrix3D makeTerminalMatrix(const CPlacementBasedShape& terminal, const TerminalAnchor& anchor)
{
    MbCube box;
    if (const SPtr<const MbSolid> body = getStyledShapeGeometry(terminal))
        body->AddYourGabaritTo(box);
    // Without a body the box becomes a point at the origin, so the anchor still has something to
    // refer to.
    if (box.IsEmpty())
        box |= MbCartPoint3D();

    MbPlacement3D placement = terminal.getPlacement();
    placement.Rotate(MbAxis3D(placement.GetOrigin(), placement.GetAxisZ()), anchor.rotation * std::numbers::pi / 180);
    // The anchor move applies first, in the placement's frame.
    return makeAnchorMoveMatrix(anchor.anchor, box, anchor.offsetX, anchor.offsetY) * placement.GetMatrixFrom();
}

} // namespace aec
