#pragma once

#include "kernel/Cube.h"
#include "kernel/Matrix3D.h"
#include "kernel/RefItem.h"

#include <cstdint>
#include <optional>

class MbModel;

namespace aec {

class IAecStyleSource;

// The model of a building element style, turned and scaled as the style says, with its lowest point at the height 0.
// Reads the model once: keep it for all elements of the style.
class CBuildingElementProxyModel
{
public:
    // Without a source there is no model.
    CBuildingElementProxyModel(const IAecStyleSource* styles, std::uint32_t styleId);
    ~CBuildingElementProxyModel();

    const SPtr<const MbModel>& getModel() const { return m_model; } // as the host keeps it, or null
    const MbCube& getModelGabarit() const { return m_gabarit; }     // in its own coordinates
    const MbMatrix3D& getModelMatrix() const { return m_matrix; }   // from them into those of the element
    const MbVector3D& getSizes() const { return m_sizes; }          // of the box of the turned and scaled model

    std::optional<double> getVolume() const; // in mm3; nothing without solids
    std::optional<double> getMass() const;   // in kg; nothing when a solid has no material

private:
    const IAecStyleSource* m_styles;
    std::uint32_t m_styleId;
    SPtr<const MbModel> m_model;
    MbCube m_gabarit;
    MbMatrix3D m_matrix;
    MbVector3D m_sizes;
};

} // namespace aec
