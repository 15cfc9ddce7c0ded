/*
 * Builds the solid of an opening from its hull and its altitude. An AecException on the way is
 * logged and turned into null, so one opening that can't be built doesn't stop the caller; other
 * exceptions pass through.
 */
#include "model/openings/Hole.h"
#include "base/Exceptions.h"
#include "kernel/Solid.h"
#include "model/elements/AltitudeGetter.h"
#include "model/openings/HoleInfo.h"
#include "refhost/bodies/Bodies.h"

#include <glog/logging.h>

namespace refhost {

using namespace aec;

SPtr<MbSolid> makeHoleBody(const drawing::CHole& hole, const IObjectProvider& objects, double offset)
{
    try {
        return drawing::makeHoleSolid(drawing::createHullInfo(hole, objects, offset),
                                      CAltitudeGetter(objects).getAltitude(hole));
    } catch (const AecException& error) {
        LOG(WARNING) << "The opening " << hole.getId().getItemId() << " has no body: " << error.what();
        return nullptr;
    }
}

Bodies makeBodies(const drawing::CHole& hole, const IObjectProvider& objects)
{
    // Shown by itself, the opening has its true size, without an offset.
    const SPtr<MbSolid> body = makeHoleBody(hole, objects, 0);
    return {body, body};
}

} // namespace refhost
