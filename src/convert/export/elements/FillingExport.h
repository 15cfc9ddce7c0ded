#pragma once

#include "convert/export/ElementExport.h"
#include "convert/export/elements/IfcHoleExporter.h"
#include "hostapi/IShapeGeometrySource.h"
#include "kernel/Color.h"
#include "kernel/Contour.h"
#include "kernel/Placement3D.h"
#include "model/openings/PlaceholderDescriptor.h"

#include <functional>

// What doors and windows have in common on their way out. Both stand in openings, and one of these they fill.
namespace aec {

// Writes the openings and, when the hole has a style, whatever fills the first one in a wall of its own.
void exportFilledHole(const ElementExport& run, const drawing::CHole& hole, const char* kind,
                      const std::function<void(const IfcHoleOpening&)>& exportFilling);

// In its own coordinates, with the matrix into those of the model. Null, with a line in the log, when the host has
// none.
struct PlacedPlaceholder
{
    std::unique_ptr<PlaceholderGeometry> geometry;
    MbMatrix3D matrix;
};
PlacedPlaceholder findPlaceholder(const ElementExport& run, const drawing::CHole& hole, const char* kind);

// Where a door or window stands. Its own X runs along it, its Z upwards.
struct FillingPlace
{
    MbPlacement3D onLevel;
    SPtr<const MbContour> line; // in plan, on the level: what the product is drawn as
    SPtr<const MbContour> side; // the one along which its outline is measured

    MbMatrix3D getMatrixFromModel(const ElementExport& run, const drawing::CHole& hole) const;
};

std::shared_ptr<IfcProductDefinitionShape> createFillingShape(const ElementExport& run, const drawing::CHole& hole,
                                                              const FillingPlace& place,
                                                              const std::shared_ptr<IfcShapeRepresentation>& body);

// Puts the product, which has its shape and sizes, into the opening and gives it its type.
void addFilling(const ElementExport& run, const std::shared_ptr<IfcElement>& product, const drawing::CHole& hole,
                const FillingPlace& place, const IfcHoleOpening& opening,
                const std::shared_ptr<IfcRelDefinesByType>& type);

// The bodies that products of one look share, each written once.
template <class Descriptor>
class FillingBodies
{
public:
    using Map = std::shared_ptr<IfcRepresentationMap>;
    struct Placed
    {
        Map map; // null for a placeholder without solids
        MbPlacement3D placement;
    };

    // `intoProduct` leads from the coordinates of the placeholder into those of the product. The body is made in those
    // of the first product.
    template <class CreateMap>
    Placed find(const Descriptor& descriptor, const MbMatrix3D& intoProduct, const CreateMap& createMap)
    {
        if (const Body* known = m_bodies.find(descriptor))
            return {known->map, MbPlacement3D(known->intoProduct.Div() * intoProduct)};
        return {m_bodies.add(descriptor, {intoProduct, createMap(intoProduct)}).map, {}};
    }

private:
    struct Body
    {
        MbMatrix3D intoProduct;
        Map map;
    };
    drawing::PlaceholderTable<Descriptor, Body> m_bodies;
};

} // namespace aec
