#pragma once

#include "convert/import/ElementImport.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "kernel/Cube.h"
#include "model/openings/FillingStyle.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePlaceholder.h"
#include "model/openings/Joinery.h"
#include "model/storage/ITransaction.h"

// What doors and windows have in common on their way in. Their openings have come with the walls, as doors and windows
// without a style. One whose wall is a mesh shape becomes a mesh shape itself.
namespace aec {

// Where the product stands on the level of its opening.
MbPlacement3D getFillingPlacement(const ElementImport& run, const IfcProduct& product, const drawing::CHole& hole);

struct FillingModel
{
    MbCube box; // empty without a body
    std::set<int> importedParts, failedParts;
};

// Gives the style the body of the product, if that has one. Body and box are seen from a placement on the level.
FillingModel importFillingModel(ElementImport& run, const std::shared_ptr<IfcProduct>& product,
                                const drawing::CHole& hole, const MbPlacement3D& onLevel, CFillingStyle& style);

// In an opening that bends or turns a corner, the depth of the box says nothing of where the body stands in the walls.
// It becomes that from their right face.
void measureAcrossWalls(const ElementImport& run, const drawing::CHole& hole, const MbContour& rightFace,
                        const MbPlacement3D& onLevel, const CFillingStyle& style, FillingModel& model);

// The box of what follows the walls of an opening, from one distance behind their right face to another.
MbCube getBandBox(const drawing::CHolePlaceholder& place, double from, double to, double height,
                  const MbPlacement3D& onLevel);

// Files can't say that parameters take precedence there, so that the body has to tell.
bool turnsCorner(const drawing::CHole& hole);

// Whether the parameters of a style give what the file shows: a body that fills the same box and has about the same
// surface, or none. The style then takes the colours of the file's body. Files of this system show nothing else where
// they say that parameters take precedence.
bool showsItsParameters(ElementImport& run, const std::shared_ptr<IfcProduct>& product, const drawing::CHole& hole,
                        const MbPlacement3D& onLevel, const MbCube& box, const std::vector<drawing::Board>& boards,
                        CFillingStyle& style);

// A product that stays a mesh shape owns what became of the opening that it fills, and goes where that goes. An opening
// that was cut out of a mesh shape is a part of that.
void linkFillings(ElementImport& run);

// The styled object is what became of the product, as of its opening. When this ends in an exception, the product is
// kept as a mesh shape; so are others that fill the same opening.
template <class Hole, class Product, class Fill>
void importFillings(ElementImport& run, Fill fill)
{
    run.forEach<Product>([&](const std::shared_ptr<Product>& product) {
        const drawing::CHole* hole = ifc::findFilledHole(run, *product);
        const bool isFirst = hole && ifc::getOpeningFiller(*ifc::getFilledOpening(*product)) == product;
        if (!isFirst || !shapeCast<Hole>(hole) ||
            !run.attempt(*product, [&] { fill(product, *shapeCast<Hole>(run.target.getForModify(hole->getId()))); }))
            ifc::importAsMeshShape(run, product);
    });
}

} // namespace aec
