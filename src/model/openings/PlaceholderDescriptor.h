#pragma once

#include "kernel/Contour.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/WindowStyleDesc.h"

#include <map>

namespace aec {

class IObjectProvider;

namespace drawing {

class CDoor;
class CWindow;

// All that the body of a door or a window depends on. Those with equal descriptors look the same, wherever they stand,
// and share one body in a file.
template <class Style>
struct PlaceholderDescriptor
{
    Style style;
    std::uint32_t color = 0;
    SPtr<const MbContour> form;
    SPtr<const MbContour> baseline; // of the body in plan
    double placeholderOffset = 0;
    int openingSide = 0;
    bool isPhantom = false;    // shown only while an operation runs; hosts may draw it in another way
    std::vector<double> sizes; // the thicknesses of a door's walls; the reach of a window's sills, 0 for one without it

    friend bool operator==(const PlaceholderDescriptor& a, const PlaceholderDescriptor& b) { return a.isSame(b); }

private:
    bool isSame(const PlaceholderDescriptor& other) const;
};

using CDoorPlaceholderDescriptor = PlaceholderDescriptor<CDoorStyleDesc>;
using CWindowPlaceholderDescriptor = PlaceholderDescriptor<CWindowStyleDesc>;

// Keeps a value for each look. A search compares only looks with the same stored body and as long a baseline.
template <class Descriptor, class Value>
class PlaceholderTable
{
public:
    const Value* find(const Descriptor& descriptor) const // null for a new look
    {
        constexpr double slack = 0.01; // more than equal baselines differ by
        const auto [model, length] = getKey(descriptor);
        const auto last = m_values.upper_bound({model, length + slack});
        for (auto known = m_values.lower_bound({model, length - slack}); known != last; ++known)
            if (known->second.first == descriptor)
                return &known->second.second;
        return nullptr;
    }
    const Value& add(const Descriptor& descriptor, Value value)
    {
        return m_values.emplace(getKey(descriptor), std::pair(descriptor, std::move(value)))->second.second;
    }

private:
    using Key = std::pair<Guid, double>;
    static Key getKey(const Descriptor& descriptor)
    {
        return {descriptor.style.getModelId(), descriptor.baseline->GetMetricLength()};
    }

    std::multimap<Key, std::pair<Descriptor, Value>> m_values;
};

// For one with a style, which the caller has read from the host already. Throws an AecException when its wall is too
// tight for it.
CDoorPlaceholderDescriptor createDescriptor(const CDoor& door, const CDoorStyleDesc& style,
                                            const IObjectProvider& provider, const IAecStyleSource& styles);
CWindowPlaceholderDescriptor createDescriptor(const CWindow& window, const CWindowStyleDesc& style,
                                              const IObjectProvider& provider, const IAecStyleSource& styles);

} // namespace drawing
} // namespace aec
