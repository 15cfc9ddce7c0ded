#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/RefItem.h"

#include <memory>
#include <vector>

class MbSolid;

namespace aec::ifc {

class CIfcMeasureFactorsProvider;

// The faces of a shell as one body. It is closed when they leave no gap, however dirty they are: repeated points and
// faces, loops that run the wrong way, holes given first or outside their face, faces that aren't quite flat. A face
// that can't be read is logged and left out. Null when no face is left.
SPtr<MbSolid> importFaceSet(const IfcConnectedFaceSet& faceSet, const CIfcMeasureFactorsProvider& factors);

// Several shells as one body, each whole in itself or all of them together.
SPtr<MbSolid> importFaceSets(const std::vector<std::shared_ptr<IfcConnectedFaceSet>>& faceSets,
                             const CIfcMeasureFactorsProvider& factors);

// Without the voids, which are shells as well.
SPtr<MbSolid> importBrep(const IfcManifoldSolidBrep& brep, const CIfcMeasureFactorsProvider& factors);

} // namespace aec::ifc
