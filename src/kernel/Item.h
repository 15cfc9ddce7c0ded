#pragma once

#include "kernel/Color.h"
#include "kernel/SpaceItem.h"

#include <optional>

// Base of the bodies that a model holds: solids and meshes. A mirrored body is turned so that its faces go on looking
// outwards.
class MbItem : public MbSpaceItem
{
public:
    SPtr<MbItem> Duplicate() const { return Clone(); }

    const std::optional<MbColor>& GetColor() const { return m_color; }
    void SetColor(const std::optional<MbColor>& color) { m_color = color; }

protected:
    MbItem* Clone() const override = 0;

private:
    std::optional<MbColor> m_color;
};
