#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Placement.h"

#include <memory>
#include <optional>

namespace aec {

class CAbstractSectionProfile;

namespace ifc {
class CIfcMeasureFactorsProvider;
}

// A profile of a file as a section of the model, and where its own coordinates lie in the profile's plane.
struct ParametrizedProfileDescription
{
    std::shared_ptr<CAbstractSectionProfile> sectionProfile;
    MbPlacement placement;
};

// A profile that the model has as a kind of its own keeps its dimensions, any other its outlines, about the middle of
// their box. Nothing for one that has no area, or whose parts overlap.
std::optional<ParametrizedProfileDescription>
importParametrizedProfileKind(const IfcProfileDef& profile, const ifc::CIfcMeasureFactorsProvider& factors);

} // namespace aec
