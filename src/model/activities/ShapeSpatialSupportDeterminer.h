#pragma once

#include <cstdint>

class CItemIdSet;

namespace aec {

class IModelObject;
class IObjectProvider;

// What a host may offer to do with objects before it lets CShapesMover do it: "move up" makes no sense for an axis.
namespace activity {

enum class eSupportState
{
    None, // also of no objects at all
    All,
    Some
};

// Whether the object can change its height. Those by id fail when the provider has no such object.
bool supports3dMove(const IModelObject& object);
bool supports3dMove(std::uint32_t id, const IObjectProvider& provider);
// Whether it stands freely in space, rather than on a storey as walls and floors do.
bool hasSpatialSupport(std::uint32_t id, const IObjectProvider& provider);

eSupportState getSpatialSupportState(const CItemIdSet& ids, const IObjectProvider& provider);
eSupportState get3dMoveSupportState(const CItemIdSet& ids, const IObjectProvider& provider);

} // namespace activity
} // namespace aec
