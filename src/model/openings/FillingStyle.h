#pragma once

#include "kernel/Placement3D.h"
#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"
#include "model/elements/BodyMaterial.h"

#include <optional>

namespace aec {

namespace drawing {
class CHole;
}

inline constexpr MbColor c_clearGlass(240, 247, 243, 176);

// What the styles of doors and windows have in common. The host keeps them by id and hands out copies.
//
// A parametric style says how the host builds the body from numbers. Any other has a body of its own, which is
// stretched to the width and height of the opening; what it says of leaves and sashes then only describes the body.
class CFillingStyle
{
public:
    std::uint32_t id = c_emptyStyleId;
    Guid guid{};
    std::wstring name{};
    std::uint32_t materialId = c_emptyStyleId; // a sandwich; that of its variable layer gives the colour
    std::optional<MbColor> glassColor;         // of the panes; without one they are of clear glass
    std::optional<MbColor> leafColor;          // of leaves and sashes; without one they look like the rest
    CUserAttributeContainer userAttributes;

    MbPlacement3D modelPlacement;              // of the body, seen from where the placeholder stands
    std::optional<double> modelWidth;          // of the opening for which the body was made; without these two it
    std::optional<double> modelHeight;         // isn't stretched
    std::optional<BodyMaterial> modelMaterial; // with which a body came from a file, or the colour of the leaves

    bool isParametric() const { return m_isParametric; }
    void setParametric(bool isParametric);

    bool hasModel() const { return m_modelId != NoModelId; }
    const Guid& getModelId() const { return m_modelId; }
    void setModelId(const Guid& id) { m_modelId = id; }

protected:
    explicit CFillingStyle(eStyleType type) : userAttributes(getStyleTypeGuid(type)) {}

    // Whatever the id and the GUID are.
    bool isSame(const CFillingStyle& other) const;

private:
    bool m_isParametric = true;
    Guid m_modelId = NoModelId;
};

// How many times as wide and as high the opening is as that for which the body was made. All with the same stretch
// share a body.
using Stretch = std::pair<double, double>;
Stretch getStretch(const CFillingStyle& style, const drawing::CHole& hole);

// The body that the style has of its own, or null: as large as the opening, and in its own colours or in that of the
// style's material.
SPtr<const MbModel> findModel(const CFillingStyle& style, const drawing::CHole& hole, const IAecStyleSource& styles);
// What parametric leaves and sashes have of their own, likewise.
std::optional<MbColor> findLeafColor(const CFillingStyle& style, const IAecStyleSource& styles);

} // namespace aec
