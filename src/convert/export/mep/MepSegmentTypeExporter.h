#pragma once

#include "ifc2x3/Forward.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace aec {

class CProjectExportContext;

namespace ifc {
class CIfcPropertiesMaker;
}

// The types of pipes, ducts and cables: one for each style, but of cables one for each length as well. All styles are
// given by their ids.
class CMepSegmentTypeExporter
{
public:
    using Occurrence = std::shared_ptr<IfcObject>;

    explicit CMepSegmentTypeExporter(CProjectExportContext& context) : m_context(context) {}

    // A style with a segment that isn't straight is flexible.
    void addPipe(std::uint32_t pipeStyleId, bool isStraight, const Occurrence& occurrence);
    void addDuct(std::uint32_t ductStyleId, bool isStraight, const Occurrence& occurrence);

    // A conductor of a circuit, with its insulation, and one of the cores in it.
    void addCable(std::uint32_t circuitStyleId, double length, const Occurrence& occurrence);
    void addCore(std::uint32_t conductorStyleId, const Occurrence& occurrence);

private:
    using Relation = std::shared_ptr<IfcRelDefinesByType>;

    // A property that names a material.
    void addMaterial(ifc::CIfcPropertiesMaker& properties, const std::wstring& name, const std::wstring& materialName,
                     std::uint32_t number);

    CProjectExportContext& m_context;
    std::map<std::uint32_t, Relation> m_pipes, m_ducts, m_cores;
    std::map<std::uint32_t, std::map<double, Relation>> m_cables;                               // by length
    std::map<std::pair<std::wstring, std::uint32_t>, std::shared_ptr<IfcMaterial>> m_materials; // by name and number
};

} // namespace aec
