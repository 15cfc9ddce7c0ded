/*
 * Makes simple furniture out of boxes and places it in the house. A Carpenter collects boxes in
 * one model and notes the material of each; makeStyle then stores the model and registers a style
 * that refers to it. The pieces are set up by the id of that style, so the six chairs share one
 * model. Boxes are given about the origin, with z counted from the floor.
 */
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/BuildingElementStyle.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

// Boxes about the middle of a piece of furniture, each of one material.
class Carpenter
{
public:
    Carpenter& add(const MbCube& box, std::uint32_t material)
    {
        const MbCartPoint corners[] = {
            {box.pmin.x, box.pmin.y}, {box.pmax.x, box.pmin.y}, {box.pmax.x, box.pmax.y}, {box.pmin.x, box.pmax.y}};
        // The count before the box is added is the index the box is about to get. After AddItem it
        // would point one too far.
        m_materials.setSolidMaterial(m_model->ItemsCount(), material);
        m_model->AddItem(
            ExtrusionSolid({MbPlacement3D(MbCartPoint3D(0, 0, box.pmin.z)), MbContour::Polyline(corners, true)},
                           MbVector3D::zAxis, {box.GetLengthZ()}));
        // Returning the object lets the calls be chained on a temporary, which lasts until
        // makeStyle at the end of the chain has returned the id.
        return *this;
    }
    // At the four corners of a rectangle.
    Carpenter& addLegs(double width, double depth, double height, double size, std::uint32_t material)
    {
        // Positions are the lower corners of the legs, so the size is taken off on the far side:
        // width 1800 and size 70 give -900 and 830, and the second leg ends at 900.
        for (const double x : {-width / 2, width / 2 - size})
            for (const double y : {-depth / 2, depth / 2 - size})
                add({{x, y, 0}, {x + size, y + size, height}}, material);
        return *this;
    }
    std::uint32_t makeStyle(StyleSource& styles, const wchar_t* name) const
    {
        aec::CBuildingElementStyle style;
        style.setName(name);
        // The model has to be in the storage first, as the style knows it by id only.
        style.setModelId(styles.modelStorage().addModel(m_model));
        style.setMaterialsTable(m_materials);
        return styles.add(style);
    }

private:
    SPtr<MbModel> m_model = new MbModel;
    aec::CBuildingElementMaterialsTable m_materials;
};

} // namespace

// A table with six chairs, and a shelf on each floor.
void addFurniture(const House& house)
{
    StyleSource& styles = house.project.styles();
    const std::uint32_t beech = addMaterial(styles, L"Beech", 0xFFD9B48A, 720),
                        cloth = addMaterial(styles, L"Cloth", 0xFF7A2E2E, 300);
    // The top lies on the legs at 720 and juts out 50 beyond them on each side.
    const std::uint32_t table = Carpenter()
                                    .addLegs(1800, 800, 720, 70, beech)
                                    .add({{-950, -450, 720}, {950, 450, 750}}, beech)
                                    .makeStyle(styles, L"Table");
    // The back stands on the seat at the positive y side, which decides how the chairs must be
    // turned below.
    const std::uint32_t chair = Carpenter()
                                    .addLegs(420, 420, 430, 40, beech)
                                    .add({{-210, -210, 430}, {210, 210, 470}}, cloth)
                                    .add({{-210, 180, 470}, {210, 210, 900}}, beech)
                                    .makeStyle(styles, L"Chair");
    // The boards fit between the two sides, from -570 to 570, and the uppermost ends level with
    // them at 1800.
    const std::uint32_t shelf = Carpenter()
                                    .add({{-600, -150, 0}, {-570, 150, 1800}}, beech)
                                    .add({{570, -150, 0}, {600, 150, 1800}}, beech)
                                    .add({{-570, -150, 100}, {570, 150, 130}}, beech)
                                    .add({{-570, -150, 900}, {570, 150, 930}}, beech)
                                    .add({{-570, -150, 1770}, {570, 150, 1800}}, beech)
                                    .makeStyle(styles, L"Shelf");

    const auto put = [&](std::uint32_t style, std::uint32_t level, const MbCartPoint& place, const MbVector3D& right) {
        house.project.add<aec::drawing::CBuildingElementShape>([&](aec::drawing::CBuildingElementShape& element) {
            element.setLevelId(level);
            element.setStyleId(style);
            element.setPlacement({MbCartPoint3D(place.x, place.y, 0), MbVector3D::zAxis, right});
        });
    };
    const MbCartPoint middle(8000, 4000);
    put(table, house.ground.level, middle, MbVector3D::xAxis);
    // Chairs 420 wide at a spacing of 600 leave gaps of 180. The outer ones reach to 7190 and
    // 8810, just inside the table legs, which end at 7170 and begin at 8830.
    for (const double x : {-600., 0., 600.}) {
        put(chair, house.ground.level, {middle.x + x, middle.y + 550}, MbVector3D::xAxis);
        // The reversed axis turns the chair by half a circle about the vertical, so its back
        // points away from the table here, too.
        put(chair, house.ground.level, {middle.x + x, middle.y - 550}, -MbVector3D::xAxis);
    }
    for (const Storey& storey : {house.ground, house.upper})
        put(shelf, storey.level, {600, 2500}, MbVector3D::yAxis);
}

} // namespace refhost
