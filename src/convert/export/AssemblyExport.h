#pragma once

namespace aec {

class IAssemblySource;
class IShapeGeometrySourceFactory;
struct ElementExport;

// Writes the content of every assembly instance among the objects of the run, each in its own place. All of it belongs
// to the storey of the instance. The bodies of an assembly are computed once, however many instances it has.
void exportAssemblies(const ElementExport& run, const IAssemblySource& assemblies,
                      const IShapeGeometrySourceFactory& geometrySourceFactory);

} // namespace aec
