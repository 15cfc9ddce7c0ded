/*
 * Passes copying, moving and measuring on to each item in list order.
 */
#include "kernel/Model.h"

MbModel::MbModel(const MbModel& other) : MbItem(other)
{
    for (const auto& [item, name] : other.m_items)
        m_items.push_back({item->Duplicate(), name});
}

void MbModel::AddItem(SPtr<MbItem> item, SimpleName name)
{
    if (item)
        m_items.push_back({std::move(item), name});
}

void MbModel::AddModel(const MbModel& other)
{
    // Both models then hold the same objects, so moving one model moves these items in the other
    // as well.
    m_items.insert(m_items.end(), other.m_items.begin(), other.m_items.end());
}

void MbModel::Transform(const MbMatrix3D& matrix)
{
    for (const auto& [item, name] : m_items)
        item->Transform(matrix);
}

void MbModel::AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const
{
    for (const auto& [item, name] : m_items)
        item->AddYourGabaritMtr(cube, matrix);
}
