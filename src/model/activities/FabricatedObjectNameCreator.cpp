/*
 * Makes readable names for model objects from their sizes, styles and own names. A constant table
 * pairs type codes with functions; the lookup takes the row of the object's class or nearest base,
 * and the row's function casts the object and builds the text. Asking whether an object can be
 * named uses the same table, so both answers agree. Wording comes from the host's texts by number,
 * numbers are formatted by the system locale. Names of building elements are kept by style, all
 * others are made anew on each call.
 */
#include "model/activities/FabricatedObjectNameCreator.h"

#include "aecmath/Precise.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "model/activities/ClassRows.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/AreaShape.h"
#include "model/elements/AssemblyShape.h"
#include "model/elements/Beam.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/BuildingElementStyle.h"
#include "model/elements/Column.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"
#include "model/elements/Plate.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Ramp.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Stairway.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/mep/MepRoute.h"
#include "model/mep/MepSystemStyleDescription.h"
#include "model/mep/RoutePoint.h"
#include "model/mep/StyleReader.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"
#include "model/profiles/SectionStyleDescription.h"
#include "model/reinforcement/Connection.h"
#include "model/reinforcement/Rebar.h"
#include "values/Locale.h"

#include <stdexcept>

namespace aec {

namespace {

// Nobody reads more than a decimal in a name.
std::wstring toText(double number)
{
    // Rounding comes before formatting, so 299.96 counts as 300. Counts and slopes pass through
    // here as well as lengths.
    return CLocale::system().format(aecmath::roundValue(number, 1));
}

// All overloads take the same three arguments, needed or not, because the row template below calls
// them alike and leaves the choice to the type of the shape. A new overload must stand above that
// template, or the call there won't find it.
std::wstring nameOf(const drawing::CIfcMeshShape& shape, const IMui&, const IAecStyleSource&)
{
    return shape.getName();
}

std::wstring nameOf(const drawing::CLevel& level, const IMui&, const IAecStyleSource&)
{
    return level.formatElevation() + L" - " + level.getName();
}

// Number 12 and name Office give "12 - Office". The separator stays even when one of the two is
// empty.
std::wstring nameOf(const drawing::CRoom& room, const IMui&, const IAecStyleSource&)
{
    return room.getNumber() + L" - " + room.getName();
}

std::wstring nameOf(const drawing::CWall& wall, const IMui& texts, const IAecStyleSource&)
{
    return texts.formatText(75, {toText(wall.getThickness())});
}

// Passes five values: for style D1 and a hole of 900 by 2100 these are D1, 900, unit, 2100, unit.
// The unit goes in twice because each size has its own place for it.
std::wstring nameOfFilling(std::uint32_t textId, const std::wstring& styleName, const drawing::CHole& hole,
                           const IMui& texts)
{
    const std::wstring unit = texts.getText(354);
    return texts.formatText(textId, {styleName, toText(hole.getFormWidth()), unit, toText(hole.getFormHeight()), unit});
}

// The style is looked up only when there is a placeholder; without one the door is named like a
// bare opening, by its size.
std::wstring nameOf(const drawing::CDoor& door, const IMui& texts, const IAecStyleSource& styles)
{
    return door.hasPlaceholder() ? nameOfFilling(90, styles.getDoorStyle(door.getStyleId()).name, door, texts)
                                 : createOpeningName(door, texts);
}

std::wstring nameOf(const drawing::CWindow& window, const IMui& texts, const IAecStyleSource& styles)
{
    // Same choice as for doors, but with the window styles and another text.
    return window.hasPlaceholder() ? nameOfFilling(89, styles.getWindowStyle(window.getStyleId()).name, window, texts)
                                   : createOpeningName(window, texts);
}

// Both widths are joined into a single value, the upper one first: 400 above and 600 below give
// "400-600".
std::wstring nameOf(const drawing::CWallFooting& footing, const IMui& texts, const IAecStyleSource&)
{
    return texts.formatText(77, {toText(footing.getUpperWidth()) + L"-" + toText(footing.getLowerWidth())});
}

// Again one value, width before depth and top before bottom: 400 by 500 above 800 by 900 gives
// "400x500-800x900".
std::wstring nameOf(const drawing::CSingleFooting& footing, const IMui& texts, const IAecStyleSource&)
{
    return texts.formatText(76, {toText(footing.getUpperWidth()) + L"x" + toText(footing.getUpperDepth()) + L"-" +
                                 toText(footing.getLowerWidth()) + L"x" + toText(footing.getLowerDepth())});
}

std::wstring nameOf(const drawing::CRailing& railing, const IMui& texts, const IAecStyleSource&)
{
    return texts.formatText(91, {toText(railing.getHeight())});
}

// Uses the same text as the overload above, so both kinds of railing read alike.
std::wstring nameOf(const drawing::CRailingByObject& railing, const IMui& texts, const IAecStyleSource&)
{
    return texts.formatText(91, {toText(railing.getHeight())});
}

std::wstring nameOf(const drawing::CRamp& ramp, const IMui& texts, const IAecStyleSource&)
{
    return texts.formatText(87, {toText(ramp.getSlope())});
}

// Six values in a fixed order: 10 steps of 300 by 150 give 10, text 355, 300, unit, 150, unit.
std::wstring nameOf(const drawing::CStairway& stairway, const IMui& texts, const IAecStyleSource&)
{
    const std::wstring unit = texts.getText(354);
    return texts.formatText(86, {toText(stairway.getStepCount()), texts.getText(355), toText(stairway.getStepLength()),
                                 unit, toText(stairway.getStepHeight()), unit});
}

std::wstring nameOf(const drawing::CRebar& rebar, const IMui& texts, const IAecStyleSource&)
{
    return rebar.createName(texts);
}

// Nothing of the object goes into the name, so all connections are called the same.
std::wstring nameOf(const CConnection&, const IMui& texts, const IAecStyleSource&)
{
    return texts.getText(194);
}

// The style is read on each call, so a renamed style shows in the next name. Columns and plates
// work the same way, each with the style table of its own kind.
std::wstring nameOf(const drawing::CBeam& beam, const IMui& texts, const IAecStyleSource& styles)
{
    return texts.formatText(78, {styles.getBeamStyles().getStyleDescription(beam.getStyleId()).getName()});
}

std::wstring nameOf(const drawing::CColumn& column, const IMui& texts, const IAecStyleSource& styles)
{
    return texts.formatText(92, {styles.getColumnStyles().getStyleDescription(column.getStyleId()).getName()});
}

std::wstring nameOf(const drawing::CPlate& plate, const IMui& texts, const IAecStyleSource& styles)
{
    return texts.formatText(97, {styles.getPlateStyles().getStyleDescription(plate.getStyleId()).getName()});
}

std::wstring nameOf(const drawing::CBuildingElementShape& element, const IMui& texts, const IAecStyleSource& styles)
{
    // The space belongs to the unit here, because the sizes are joined in code instead of being
    // passed one by one. With U for the unit, style Desk and sizes 1200, 600, 750 give "Desk: 1200
    // U x 600 U x 750 U", all as one value.
    const std::wstring unit = L" " + texts.getText(354);
    const MbVector3D sizes = element.getModel().getSizes(); // the style may have changed since the element was placed
    return texts.formatText(96,
                            {styles.getBuildingElementStyle(element.getStyleId()).getName() + L": " + toText(sizes.x) +
                             unit + L" x " + toText(sizes.y) + unit + L" x " + toText(sizes.z) + unit});
}

// From here on most names are a kind, a dash and a name. The order and the dash are fixed in code,
// so the host's texts supply only the word for the kind.
std::wstring nameOf(const drawing::CAssemblyShape& instance, const IMui& texts, const IAecStyleSource&)
{
    return texts.getText(446) + L" - " + instance.getAssemblyName();
}

// The name is that of the system style, so routes of one style can't be told apart by it.
std::wstring nameOf(const CMepRoute& route, const IMui& texts, const IAecStyleSource& styles)
{
    return texts.getText(736) + L" - " + styles.getMepSystemStyle(route.getSystemStyleId()).getName();
}

std::wstring nameOf(const CRoutePoint& point, const IMui& texts, const IAecStyleSource&)
{
    return texts.getText(738) + L" - " + point.getName();
}

std::wstring nameOf(const drawing::CAxis& axis, const IMui& texts, const IAecStyleSource&)
{
    return texts.getText(879) + L" - " + axis.getAttributeAsString();
}

std::wstring nameOf(const drawing::CFacade& facade, const IMui& texts, const IAecStyleSource&)
{
    return texts.getText(884) + L" - " + facade.getName();
}

std::wstring nameOf(const drawing::CSection& section, const IMui& texts, const IAecStyleSource&)
{
    return texts.getText(887) + L" - " + section.getName();
}

// A plain function pointer, which lambdas without captures convert to, lets the whole table be a
// compile-time constant.
struct Row
{
    // The class lookup reads this member by its name.
    TypeCode type;
    std::wstring (*nameOf)(const IModelObject&, const IMui&, const IAecStyleSource&);
};

// The cast is unchecked. It holds because a row is chosen only when its type code is in the
// object's type list, so a row's function must not be called for an object that the lookup didn't
// match.
template <class Shape>
constexpr Row row{Shape::c_typeCode, [](const IModelObject& object, const IMui& texts, const IAecStyleSource& styles) {
                      return nameOf(static_cast<const Shape&>(object), texts, styles);
                  }};

// Area shapes are named by their thickness.
template <const ShapeType& type, std::uint32_t textId>
constexpr Row areaRow{type.code, [](const IModelObject& object, const IMui& texts, const IAecStyleSource&) {
                          // Floors, openings and roofs are read through their common base, so
                          // their rows differ only in type code and text.
                          const auto& shape = static_cast<const drawing::CAreaShape&>(object);
                          return texts.formatText(textId, {toText(shape.getAreaShapeValue())});
                      }};

// MEP objects are named by their style, after its category or, for kinds without categories, after their own kind.
std::wstring nameOfStyled(const IModelObject& object, const IMui& texts, std::uint32_t kindText)
{
    // The visitor is compiled once for each type of style, so the choice between category and kind
    // is made at compile time and costs nothing in a call.
    return readMepStyle(object, [&](const auto& style) {
        std::wstring kind;
        // Since the type of the style is a template parameter here, a missing category function
        // makes the condition false instead of stopping the build.
        if constexpr (requires { style.getCategoryName(style.getCategory(), texts); })
            kind = style.getCategoryName(style.getCategory(), texts);
        else
            kind = texts.getText(kindText);
        return kind + L" - " + style.getName();
    });
}

// The text id matters only for styles without categories. A row for such a kind must give one, or
// text 0 would be asked for. The parameter is a bare type code, so that a base type fits as well.
template <TypeCode type, std::uint32_t kindText = 0>
constexpr Row mepRow{type, [](const IModelObject& object, const IMui& texts, const IAecStyleSource&) {
                         return nameOfStyled(object, texts, kindText);
                     }};

// What drawings are made of has the name of its kind.
template <const ShapeType& type, std::uint32_t textId>
constexpr Row kindRow{
    type.code, [](const IModelObject&, const IMui& texts, const IAecStyleSource&) { return texts.getText(textId); }};

// The order of rows doesn't matter as long as each type code occurs once: the lookup goes from the
// object's own class towards its bases, so a specific row wins over that of a base such as
// RouteBasedShape. A class with no row of its own or of a base can't be named.
constexpr Row c_rows[] = {
    row<drawing::CBeam>,
    row<drawing::CColumn>,
    areaRow<ShapeTypes::Floor, 85>,
    areaRow<ShapeTypes::Opening, 93>,
    areaRow<ShapeTypes::Roof, 88>,
    row<drawing::CIfcMeshShape>,
    row<drawing::CLevel>,
    row<drawing::CPlate>,
    row<drawing::CRailing>,
    row<drawing::CRailingByObject>,
    row<drawing::CRamp>,
    row<drawing::CRoom>,
    row<drawing::CStairway>,
    row<drawing::CWall>,
    row<drawing::CDoor>,
    row<drawing::CWindow>,
    row<drawing::CWallFooting>,
    row<drawing::CSingleFooting>,
    row<drawing::CRebar>,
    row<CConnection>,
    row<drawing::CAssemblyShape>,
    row<drawing::CBuildingElementShape>,
    row<CMepRoute>,
    row<CRoutePoint>,
    mepRow<ShapeTypes::MepPipe.code, 251>,
    mepRow<ShapeTypes::AirDuct.code, 299>,
    mepRow<ShapeTypes::LineElectricalCircuit.code, 291>,
    mepRow<BaseTypes::RouteBasedShape>,
    mepRow<ShapeTypes::MepEquipment2.code>,
    mepRow<ShapeTypes::AirEquipment.code>,
    mepRow<ShapeTypes::PlumbingFixture.code>,
    mepRow<ShapeTypes::LightFixture.code, 985>,
    mepRow<ShapeTypes::WiringAccessory.code, 1003>,
    mepRow<ShapeTypes::DistributionBoard.code, 1021>,
    row<drawing::CAxis>,
    row<drawing::CFacade>,
    row<drawing::CSection>,
    kindRow<ShapeTypes::LinearDimension, 1044>,
    kindRow<ShapeTypes::RadialDimension, 1045>,
    kindRow<ShapeTypes::AngularDimension, 1046>,
    kindRow<ShapeTypes::DiametralDimension, 1047>,
    kindRow<ShapeTypes::Line3D, 1041>,
    kindRow<ShapeTypes::TextShape, 1042>,
    kindRow<ShapeTypes::EmbeddedView, 237>,
    kindRow<ShapeTypes::EmbeddedShape, 236>,
    kindRow<ShapeTypes::SheetAxis, 238>,
    kindRow<ShapeTypes::SheetText, 239>,
    kindRow<ShapeTypes::SheetHatch, 240>,
    kindRow<ShapeTypes::SheetLine, 241>,
    kindRow<ShapeTypes::SheetElevationMark, 229>,
    kindRow<ShapeTypes::SheetMark, 231>,
    kindRow<ShapeTypes::SheetCallout, 235>,
    kindRow<ShapeTypes::Hatch, 1043>,
};

} // namespace

// Also serves the doors and windows above that have no placeholder. A hole of 900 by 2100 passes
// 900, unit, 2100, unit.
std::wstring createOpeningName(const drawing::CHole& hole, const IMui& texts)
{
    const std::wstring unit = texts.getText(354);
    return texts.formatText(94, {toText(hole.getFormWidth()), unit, toText(hole.getFormHeight()), unit});
}

// The pointer to the row becomes the answer: null, when neither the class nor a base has a row, is
// false.
bool CFabricatedObjectNameCreator::canCreateName(const IModelObject& object)
{
    return findClassRow(c_rows, object);
}

// The row is looked up before the kept names, so an object without one throws and leaves no entry
// behind.
std::wstring CFabricatedObjectNameCreator::createName(const IModelObject& object) const
{
    const Row* row = findClassRow(c_rows, object);
    if (!row)
        throw std::out_of_range("no name for objects of type " + std::to_string(object.getTypeCode()));
    // Null for all but building elements, whose names alone are kept.
    const auto* element = shapeCast<drawing::CBuildingElementShape>(&object);
    if (!element)
        return row->nameOf(object, m_texts, m_styles);
    // The key is the style alone, so the name made for the first element of a style serves the
    // later ones too. A style not met before gets an empty entry here.
    std::wstring& name = m_elementNames[element->getStyleId()]; // it holds sizes, which take long to measure
    // Empty means not made yet. If making the name throws, the entry stays empty and the next call
    // tries again.
    if (name.empty())
        name = row->nameOf(object, m_texts, m_styles);
    return name;
}

} // namespace aec
