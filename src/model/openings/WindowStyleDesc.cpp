/*
 * Names sash types, compares window styles within tolerances and mirrors a style left to right.
 * Since places are fractions of the frame, mirroring turns x into 1 - x and needs no frame size.
 * The comparison of styles builds on those of sashes and imposts, so their tolerances carry over
 * to it.
 */
#include "model/openings/WindowStyleDesc.h"

#include "aecmath/Precise.h"
#include "hostapi/IMui.h"

#include <algorithm>

namespace aec {

using aecmath::isEqual;

std::wstring getSashTypeName(const IMui& texts, eSashType type)
{
    constexpr std::uint32_t other = 717; // the types from 1 on follow
    // SideHung gives 717 + 2 = 719. Undefined and values beyond the last type, which a file may
    // hold, both give 717 itself.
    return texts.getText(type <= eSashType::SlidingVertical ? other + std::uint32_t(type) : other);
}

bool operator==(const SashDesc& a, const SashDesc& b)
{
    // The tolerance is a fraction too: on a frame of 1000 mm it amounts to 0.001 mm.
    return isEqual(a.rect, b.rect, 1e-6) && a.orientation == b.orientation && a.type == b.type;
}

bool operator==(const ImpostDesc& a, const ImpostDesc& b)
{
    constexpr double accuracy = 1e-5;
    return isEqual(a.position, b.position, accuracy) && isEqual(a.start, b.start, accuracy) &&
           isEqual(a.end, b.end, accuracy);
}

void CWindowStyleDesc::setParametric(bool isParametric)
{
    CFillingStyle::setParametric(isParametric);
    if (!isParametric) {
        verticalImposts.clear();
        horizontalImposts.clear();
        sashes.clear();
    }
}

CWindowStyleDesc CWindowStyleDesc::makeMirroredStyle() const
{
    // For the other types the orientation is left as it is, since they look the same from either
    // hand.
    const auto hasHand = [](eSashType type) {
        return type == eSashType::SideHung || type == eSashType::TiltAndTurn || type == eSashType::Other ||
               type == eSashType::PivotVertical || type == eSashType::SlidingHorizontal;
    };
    CWindowStyleDesc mirrored = *this;
    for (ImpostDesc& impost : mirrored.horizontalImposts)
        impost = {impost.position, 1 - impost.end, 1 - impost.start};
    for (ImpostDesc& impost : mirrored.verticalImposts)
        impost.position = 1 - impost.position;
    for (SashDesc& sash : mirrored.sashes) {
        sash.rect = {1 - sash.rect.right, sash.rect.bottom, 1 - sash.rect.left, sash.rect.top};
        if (hasHand(sash.type))
            sash.orientation = sash.orientation == eSashOrientation::RightHand ? eSashOrientation::LeftHand
                                                                               : eSashOrientation::RightHand;
    }
    return mirrored;
}

bool operator==(const CWindowStyleDesc& a, const CWindowStyleDesc& b)
{
    const auto hasSame = [](const auto& one, const auto& other) {
        // With both ends given, lists of different length are unequal, and duplicates must occur
        // equally often.
        return std::is_permutation(one.begin(), one.end(), other.begin(), other.end());
    };
    return a.isSame(b) && hasSame(a.verticalImposts, b.verticalImposts) &&
           hasSame(a.horizontalImposts, b.horizontalImposts) && hasSame(a.sashes, b.sashes) &&
           isEqual(a.liningThickness, b.liningThickness) && isEqual(a.liningDepth, b.liningDepth) &&
           isEqual(a.mullionThickness, b.mullionThickness) && isEqual(a.transomThickness, b.transomThickness) &&
           isEqual(a.frameThickness, b.frameThickness) && isEqual(a.frameDepth, b.frameDepth);
}

} // namespace aec
