#pragma once

#include "base/Exceptions.h"
#include "convert/export/ProjectExportContext.h"
#include "kernel/Placement3D.h"
#include "kernel/RefItem.h"
#include "model/storage/IObjectProvider.h"
#include "model/storage/ObjectSet.h"

class MbSolid;

namespace aec {

class CLevelBasedShape;
class IRelationsSource;
class IShapeGeometrySource;

// What an element exporter works with in one run: the objects of the project, or the content of one assembly instance.
//
// A new kind of element needs one file in convert/export/elements, with a function that writes all its objects, and one
// row in ElementExporters.cpp:
//
//     void exportColumns(const ElementExport& run)
//     {
//         run.forEach<CColumn>([&](const CColumn& column) { exportColumn(run, column); });
//     }
//
// IfcPlateExporter.cpp is the one to copy.
//
// Imported mesh shapes of all classes are written by MeshShapeExporter.cpp: other exporters leave them alone.
//
// An object is in the file whole or not at all, whatever happens while it is written: an exception takes back all that
// was written for it and costs no other object. The log then has an ERROR line with its kind, id and reason. So nobody
// needs a guard of their own, and what objects share, such as types and materials, may be kept as soon as it is made.
// Only a BrokenProjectException ends the export.
//
// An object without a body, or another thing that ordinary projects hold, is no reason for an exception: write the
// object as far as it goes, or leave it out with an INFO line that names it.
struct ElementExport
{
    CProjectExportContext& context;
    const IObjectProvider& objects;
    IShapeGeometrySource& geometry;
    const IRelationsSource& relations;
    IConnectorsProvider* connectors;
    IStyleTemplateSource* styleTemplates;
    std::uint32_t parentId; // goes with the object's id wherever the context asks for both

    // All objects of the class or of classes derived from it, in ascending id. Phantoms are left out.
    template <class Shape, class Export>
    void forEach(Export exportShape) const
    {
        forEach<Shape>(Shape::c_typeCode, exportShape);
    }
    // The same for a class of the host, which is known by its type and a base class:
    // run.forEach<CAreaShape>(ShapeTypes::Floor.code, [&](const CAreaShape& slab) { ... });
    template <class Base, class Export>
    void forEach(TypeCode type, Export exportShape) const
    {
        for (const IModelObject* object : filterByTypes(objects, objects.getNonPhantomIds(), {type}))
            write(*object, [&] { exportShape(static_cast<const Base&>(*object)); });
    }

    // Calls what writes one object, which then is in the file whole or not at all. What belongs to an object but is
    // written by itself has a name of its own for the log, such as "Reinforcement".
    template <class Write>
    void write(const IModelObject& object, const Write& writeObject, const char* part = nullptr) const
    {
        try {
            context.attempt(writeObject);
        } catch (const BrokenProjectException& error) {
            logFailed(object, part, error);
            throw;
        } catch (const std::exception& error) {
            logFailed(object, part, error);
        }
    }

    // The finished body of an object, in model coordinates, or null.
    SPtr<const MbSolid> findBody(const IModelObject& object) const;
    // From the coordinates of an object's level into those of the model.
    MbPlacement3D getPlacementInModel(const IModelObject& object, MbPlacement3D onLevel) const;

    // Names the product after its object, gives it the object's mark, and registers it.
    void registerElement(const std::shared_ptr<IfcProduct>& product, const IModelObject& object) const;
    // The same, and puts it into the storey.
    void addElement(const std::shared_ptr<IfcProduct>& product, const CLevelBasedShape& shape) const;
    void addElement(const std::shared_ptr<IfcProduct>& product, const IModelObject& object,
                    std::uint32_t levelId) const;

    void exportMark(const std::shared_ptr<IfcObject>& product, const IModelObject& object) const; // if it has one
    // The one material of the whole product, by its sandwich.
    void exportMaterial(const std::shared_ptr<IfcProduct>& product, std::uint32_t sandwichId) const;

    // For an object that is left out, one line in the log: "Export to IFC: Wall (id=12) was skipped because ..."
    static void logSkipped(const char* kind, const IModelObject& object, const char* reason);

private:
    static void logFailed(const IModelObject& object, const char* part, const std::exception& error);
};

using ElementExporter = void(const ElementExport&);

// Runs the exporters of all kinds, in their order.
void exportElements(const ElementExport& run);

} // namespace aec
