/*
 * Adds the open structures beside the house: a timber porch in the south and a steel carport in
 * the west, both roofed with glass. Section styles are registered first, since columns, beams and
 * plates refer to them by id. Frame holds the project, level and material that the parts of one
 * structure share. Heights are stacked by hand from the foot to the glass, so a change of one
 * section has to be carried on to all that rests on it.
 */
#include "aecmath/Contours.h"
#include "kernel/Line3D.h"
#include "model/core/StyleTypes.h"
#include "model/elements/Beam.h"
#include "model/elements/Column.h"
#include "model/elements/Plate.h"
#include "model/profiles/ParameterizedSectionProfile.h"
#include "model/profiles/SectionStyleDescription.h"
#include "refhost/Floors.h"
#include "refhost/Project.h"
#include "refhost/house/House.h"

namespace refhost {

namespace {

using aec::eStyleType;

// Wraps a plain section description in a profile and registers it among the styles of the given
// type. The returned id belongs to that type, so a section used for both columns and beams is
// registered once for each.
template <class Desc>
std::uint32_t addSection(StyleSource& styles, eStyleType type, const wchar_t* name, const Desc& section)
{
    return styles.getSectionStyles(type).registerStyle(
        {aec::getStyleTypeGuid(type), 0, name, aec::CParametrizedSectionProfile<Desc>(section)});
}

// Columns, beams and plates of one material on the ground floor.
struct Frame
{
    Project& project;
    std::uint32_t level;
    std::uint32_t material;

    // The elevation lifts the foot and leaves the height as it is, so a caller that raises a
    // column must shorten it to keep its top in place.
    void addColumn(std::uint32_t style, const MbCartPoint& foot, double height, double elevation = 0) const
    {
        project.add<aec::drawing::CColumn>([&](aec::drawing::CColumn& column) {
            column.setLevelId(level);
            column.setMaterialId(material);
            column.setStyleId(style);
            column.setPlacement(MbPlacement3D(MbCartPoint3D(foot.x, foot.y, elevation)));
            column.setHeight(height);
        });
    }
    // On top of the line from one point to the other.
    void addBeam(std::uint32_t style, const MbCartPoint3D& from, const MbCartPoint3D& to) const
    {
        project.add<aec::drawing::CBeam>([&](aec::drawing::CBeam& beam) {
            beam.setLevelId(level);
            beam.setMaterialId(material);
            beam.setStyleId(style);
            beam.setInsertPointPlacement(7);
            beam.setBaseline3D(new MbLineSegment3D(from, to));
        });
    }
    void addPlate(std::uint32_t style, const MbCartPoint& centre, double thickness) const
    {
        project.add<aec::drawing::CPlate>([&](aec::drawing::CPlate& plate) {
            plate.setLevelId(level);
            plate.setMaterialId(material);
            plate.setStyleId(style);
            plate.setPlacement(MbPlacement3D(MbCartPoint3D(centre.x, centre.y, 0)));
            plate.setThickness(thickness);
        });
    }
    // Panes of glass that lie on the beams.
    void addGlassRoof(const MbRect& plan, double bottom, std::uint32_t glass) const
    {
        constexpr double thickness = 20;
        project.add<CFloor>([&](CFloor& roof) {
            roof.setLevelId(level);
            roof.setMaterialId(glass);
            roof.setAreaShapeValue(thickness);
            // The slab is placed by its upper face, hence the added thickness: glass that lies on
            // beams at 2640 is placed at 2660.
            roof.setPlacementZ(bottom + thickness);
            roof.setGlobalBaseline(aecmath::CElement2D(aecmath::createRectContour(plan)));
        });
    }
};

// Two round posts and a beam in front of the south door.
void addPorch(const House& house, std::uint32_t glass)
{
    StyleSource& styles = house.project.styles();
    const Frame timber{house.project, house.ground.level, addMaterial(styles, L"Timber", 0xFFC8A165, 500)};
    const auto post = addSection(styles, eStyleType::eColumnStyle, L"Post 200", aecmath::ProfileEllipseDesc{200, 200});
    const auto purlin =
        addSection(styles, eStyleType::eBeamStyle, L"Purlin 160x240", aecmath::ProfileRectangleDesc{160, 240});
    // The posts stand on the pads that addFoundation sets at the same x and y; move them together.
    for (const double x : {6600., 9400.})
        timber.addColumn(post, {x, -1800}, 2400);
    // The beam starts at 2400, where the posts end, and reaches 200 past the axis of each. Its
    // height of 240 gives the 2640 on which the glass lies.
    timber.addBeam(purlin, {6400, -1800, 2400}, {9600, -1800, 2400});
    timber.addGlassRoof({6300, -2000, 9700, -200}, 2640, glass);
}

// A carport in the west: three frames of steel on base plates, and two beams across them.
void addCarport(const House& house, std::uint32_t glass)
{
    constexpr double base = 20, top = 2600;
    StyleSource& styles = house.project.styles();
    const Frame steel{house.project, house.ground.level, addMaterial(styles, L"Steel", 0xFF7D8790, 7850)};
    const aecmath::ProfileIShapeDesc heb160{160, 160, 8, 13, 15}, ipe180{91, 180, 5.3, 8, 9};
    const auto plate =
        addSection(styles, eStyleType::ePlateStyle, L"Base plate", aecmath::ProfileRectangleDesc{300, 300});
    const auto column = addSection(styles, eStyleType::eColumnStyle, L"HEB 160", heb160);
    const auto girder = addSection(styles, eStyleType::eBeamStyle, L"HEB 160", heb160);
    const auto joist = addSection(styles, eStyleType::eBeamStyle, L"IPE 180", ipe180);
    // Three frames of two columns each. A column starts on top of its base plate at 20 and is 2580
    // high, so that it still ends at 2600.
    for (const double y : {1000., 4000., 7000.}) {
        for (const double x : {-6000., -1000.}) {
            steel.addPlate(plate, {x, y}, base);
            steel.addColumn(column, {x, y}, top - base, base);
        }
        // The ends lie 80 beyond the column axes, half the section's 160, so the girder is flush
        // with the outer faces.
        steel.addBeam(girder, {-6080, y, top}, {-920, y, top});
    }
    // The joists lie on the girders, 160 above the column tops, and run 500 past the first and
    // last frame.
    for (const double x : {-5000., -2000.})
        steel.addBeam(joist, {x, 500, top + 160}, {x, 7500, top + 160});
    // Girder and joist add up to 160 + 180 = 340, so the glass lies at 2940.
    steel.addGlassRoof({-6200, 400, -800, 7600}, top + 340, glass);
}

} // namespace

void addFrames(const House& house)
{
    // Registered once here, so that both roofs share one material.
    const std::uint32_t glass = addMaterial(house.project.styles(), L"Glass", 0x60C8E1EB, 2500);
    addPorch(house, glass);
    addCarport(house, glass);
}

} // namespace refhost
