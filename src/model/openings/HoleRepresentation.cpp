/*
 * Builds the outline of an opening from its kind and sizes, mirrors it and compares two of them.
 * The sizes all stay stored whatever the kind is, so the kind decides which of them count, both
 * when the contour is created and in the comparison.
 */
#include "model/openings/HoleRepresentation.h"

#include "aecmath/Precise.h"

#include <utility>

namespace aec {

using aecmath::ePrimitiveForm;

namespace {

bool isArc(ePrimitiveForm kind)
{
    return kind == ePrimitiveForm::Arc || kind == ePrimitiveForm::LeftHalfArc || kind == ePrimitiveForm::RightHalfArc;
}

bool isTrapeze(ePrimitiveForm kind)
{
    return kind == ePrimitiveForm::Trapeze || kind == ePrimitiveForm::LeftTrapeze ||
           kind == ePrimitiveForm::RightTrapeze;
}

// How far the top rises above the sides.
double getRise(const CHoleParametricForm& form)
{
    // Limited to the height: an arc height of 500 in an opening 400 high counts as 400.
    return isArc(form.kind)       ? std::min(form.arcHeight, form.height)
           : isTrapeze(form.kind) ? std::min(form.trapezeHeight, form.height)
                                  : 0;
}

} // namespace

SPtr<MbContour> CHoleParametricForm::createContour(double bottom) const
{
    switch (kind) {
    case ePrimitiveForm::Rectangle:
        return aecmath::createRectContour(width, height, bottom);
    case ePrimitiveForm::Ellipse:
        return aecmath::createEllipticalContour(width, height, bottom);
    case ePrimitiveForm::Arc:
        return aecmath::createArcContour(width, height, arcHeight, bottom);
    case ePrimitiveForm::LeftHalfArc:
        // The last argument tells the left half from the right one, as it does for the half
        // trapezes below.
        return aecmath::createSemiArcContour(width, height, arcHeight, bottom, true);
    case ePrimitiveForm::RightHalfArc:
        return aecmath::createSemiArcContour(width, height, arcHeight, bottom, false);
    case ePrimitiveForm::Trapeze:
        return aecmath::createTrapezeContour(width, height, trapezeHeight, bottom);
    case ePrimitiveForm::LeftTrapeze:
        return aecmath::createHalfTrapezeContour(width, height, trapezeHeight, bottom, true);
    case ePrimitiveForm::RightTrapeze:
        return aecmath::createHalfTrapezeContour(width, height, trapezeHeight, bottom, false);
    }
    // Reached only by a value that matches no case, such as an unknown number cast to the enum.
    return nullptr;
}

CHoleParametricForm CHoleParametricForm::cloneMirrored() const
{
    constexpr std::pair<ePrimitiveForm, ePrimitiveForm> c_pairs[] = {
        {ePrimitiveForm::LeftHalfArc, ePrimitiveForm::RightHalfArc},
        {ePrimitiveForm::LeftTrapeze, ePrimitiveForm::RightTrapeze}};
    CHoleParametricForm mirrored = *this;
    // Compares the kind of this form, not that of the copy, so an exchange can't be undone.
    // Symmetric kinds match no pair and stay as they are.
    for (const auto& [left, right] : c_pairs)
        if (kind == left || kind == right)
            mirrored.kind = kind == left ? right : left;
    return mirrored;
}

bool operator==(const CHoleParametricForm& a, const CHoleParametricForm& b)
{
    const auto isSame = aecmath::MetricPrecise::equal;
    // Two arcs 400 high with arc heights of 500 and 600 are equal, as both rise by 400. Rectangles
    // are equal whatever their arc heights.
    return a.kind == b.kind && isSame(a.height, b.height) && isSame(a.width, b.width) && isSame(getRise(a), getRise(b));
}

} // namespace aec
