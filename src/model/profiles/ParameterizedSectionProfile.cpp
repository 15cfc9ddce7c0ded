/*
 * Implements section profiles that are described by a few named dimensions. A table per kind links
 * each parameter's GUID to a member of the description, and the generic class reads, writes, lists
 * and compares dimensions through that table alone. The same table entry names the function that
 * turns the description into a contour, from which the region is made. Section curves are drawn
 * separately and are simpler for rolled shapes. A new kind needs a Kind specialization and an
 * instantiation at the end, and a drawSection of its own if it is to be drawn.
 */
#include "model/profiles/ParameterizedSectionProfile.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "kernel/Line.h"
#include "kernel/Region.h"

#include <algorithm>

namespace aec {

namespace {

using namespace aecmath;

// The identity of a dimension is its GUID; the name is only for display. Being constexpr, the GUID
// strings of the constants below are parsed at compile time.
struct ProfileParameter
{
    const wchar_t* name;
    Guid id;

    constexpr ProfileParameter(const wchar_t* text, const char* guid) : name(text), id(guidFromString(guid)) {}
};

// One constant serves several kinds: Width belongs to the rectangle, the I, the L and the
// triangle. Callers address a dimension by its GUID, so changing one here cuts off whatever still
// holds the old value. A new constant also has to enter the list in getProfileParameterName, or it
// has no name.
constexpr ProfileParameter Width{L"Width", "31907AA2-D5F6-4261-9AF2-89C2DF9345D0"};
constexpr ProfileParameter Height{L"Height", "C7D26A7C-E516-4AE4-A586-20F46B67FB7F"};
constexpr ProfileParameter Depth{L"Depth", "EBBEE30A-B521-4ABE-AB1D-AFC5DC63EEA9"};
constexpr ProfileParameter Length{L"Length", "357E1C14-8198-4936-9968-1F7DC84D40D8"};
constexpr ProfileParameter Thickness{L"Thickness", "8D7E3F79-59EB-4ADD-BE19-47BABC3A0817"};
constexpr ProfileParameter FlangeWidth{L"FlangeWidth", "DE19484F-B3AC-4367-8C41-A9CA744EBDBF"};
constexpr ProfileParameter FlangeThickness{L"FlangeThickness", "7017A292-ED07-495D-A801-CD3BF7B9D328"};
constexpr ProfileParameter FlangeSlope{L"FlangeSlope", "EBE13D76-1AE1-4AA8-ACD7-99091A1C03F7"};
constexpr ProfileParameter FlangeEdgeRadius{L"FlangeEdgeRadius", "6ACAD547-5F50-4D78-9F88-D00345169613"};
constexpr ProfileParameter WebThickness{L"WebThickness", "7656AB1A-AB27-48E3-9946-217F0E941917"};
constexpr ProfileParameter WebEdgeRadius{L"WebEdgeRadius", "C8274173-BFF4-4587-AD84-81C51B3E8B9A"};
constexpr ProfileParameter WebSlope{L"WebSlope", "E02A34EB-DE8E-4CA5-8DB8-C650EEEC6625"};
constexpr ProfileParameter FilletRadius{L"FilletRadius", "BC834358-43BA-42D2-9E5D-26EE117A6049"};
constexpr ProfileParameter EdgeRadius{L"EdgeRadius", "35E25DDD-FC88-4F3E-9AC4-61D093752AF6"};
constexpr ProfileParameter LegSlope{L"LegSlope", "D3AA6219-B41C-4C7B-8CE7-0C61E5EF8459"};
constexpr ProfileParameter BevelLength{L"BevelLength", "9F9D551D-CE05-41EC-9A1E-81FCD64043B2"};
constexpr ProfileParameter BevelWidth{L"BevelWidth", "7DFD3F3A-76A2-46B1-A944-28FA1F868555"};
constexpr ProfileParameter PlateLength{L"PlateLength", "151DA551-9C9B-4EB2-ACAB-9A40AE582827"};
constexpr ProfileParameter PlateWidth{L"PlateWidth", "E46E3DF2-63E1-45AB-B5C8-BE59C4247FBA"};
constexpr ProfileParameter BottomXDim{L"BottomXDim", "52FC6B49-50A6-4F17-8792-B15F1BC0E44A"};
constexpr ProfileParameter TopXDim{L"TopXDim", "621E5E34-38B6-4E28-9A01-61F227EBEA7B"};
constexpr ProfileParameter YDim{L"YDim", "DB309EE2-1BD8-4629-BB40-A526C40F0547"};
constexpr ProfileParameter TopXOffset{L"TopXOffset", "B5C1F546-F88D-49DF-B582-F2F0322A7E23"};

// A dimension of a description, and the parameter under which it goes.
template <class D>
struct Field
{
    // A reference suffices, because the constants have static storage and outlive the tables.
    const ProfileParameter& parameter;
    // A pointer to member, so one entry serves to read and to write the dimension in any
    // description of that type.
    double D::*value;
};

// What tells one kind from the others.
template <class D, eSectionProfileType profileType, std::uint32_t textId, SPtr<MbContour> (*create)(const D&)>
struct KindOf
{
    using Desc = D;
    static constexpr eSectionProfileType type = profileType;
    static constexpr std::uint32_t nameId = textId;
    // The contour function is a template argument and so is fixed for each kind at compile time.
    static constexpr auto createContour = create;
};

// Declared without a body, so that using a description that has no specialization fails to
// compile.
template <class Desc>
struct Kind;

// In such a table the first name is the parameter constant and the second the member of the
// description. The order of the entries is the order in which getParameterIds lists them.
template <>
struct Kind<ProfileRectangleDesc>
    : KindOf<ProfileRectangleDesc, eSectionProfileType::Rectangle, 202, createRectangleShapeContour>
{
    static constexpr Field<Desc> fields[] = {{Width, &Desc::Width}, {Height, &Desc::Height}};
};
// The second dimension is Depth here, not Height as for the rectangle, so asking an ellipse for
// Height finds nothing.
template <>
struct Kind<ProfileEllipseDesc>
    : KindOf<ProfileEllipseDesc, eSectionProfileType::Ellipse, 203, createEllipseShapeContour>
{
    static constexpr Field<Desc> fields[] = {{Width, &Desc::Width}, {Depth, &Desc::Depth}};
};
// The radii and slopes shape the contour but not the section curves, which use just the flange
// width and the depth.
template <>
struct Kind<ProfileTShapeDesc> : KindOf<ProfileTShapeDesc, eSectionProfileType::TShape, 204, createTShapeContour>
{
    static constexpr Field<Desc> fields[] = {{Depth, &Desc::Depth},
                                             {FlangeWidth, &Desc::FlangeWidth},
                                             {WebThickness, &Desc::WebThickness},
                                             {FlangeThickness, &Desc::FlangeThickness},
                                             {FilletRadius, &Desc::FilletRadius},
                                             {FlangeEdgeRadius, &Desc::FlangeEdgeRadius},
                                             {WebEdgeRadius, &Desc::WebEdgeRadius},
                                             {WebSlope, &Desc::WebSlope},
                                             {FlangeSlope, &Desc::FlangeSlope}};
};
// The flange width goes under Width here, while the T and the U have FlangeWidth for it.
template <>
struct Kind<ProfileIShapeDesc> : KindOf<ProfileIShapeDesc, eSectionProfileType::IShape, 205, createIShapeContour>
{
    static constexpr Field<Desc> fields[] = {{Width, &Desc::Width},
                                             {Depth, &Desc::Depth},
                                             {WebThickness, &Desc::WebThickness},
                                             {FlangeThickness, &Desc::FlangeThickness},
                                             {FilletRadius, &Desc::FilletRadius}};
};
template <>
struct Kind<ProfileLShapeDesc> : KindOf<ProfileLShapeDesc, eSectionProfileType::LShape, 206, createLShapeContour>
{
    static constexpr Field<Desc> fields[] = {{Depth, &Desc::Depth},           {Width, &Desc::Width},
                                             {Thickness, &Desc::Thickness},   {FilletRadius, &Desc::FilletRadius},
                                             {EdgeRadius, &Desc::EdgeRadius}, {LegSlope, &Desc::LegSlope}};
};
// Both flanges share one width, one thickness and one slope; there is no separate entry for top
// and bottom.
template <>
struct Kind<ProfileUShapeDesc> : KindOf<ProfileUShapeDesc, eSectionProfileType::UShape, 207, createUShapeContour>
{
    static constexpr Field<Desc> fields[] = {{Depth, &Desc::Depth},
                                             {FlangeWidth, &Desc::FlangeWidth},
                                             {WebThickness, &Desc::WebThickness},
                                             {FlangeThickness, &Desc::FlangeThickness},
                                             {FilletRadius, &Desc::FilletRadius},
                                             {EdgeRadius, &Desc::EdgeRadius},
                                             {FlangeSlope, &Desc::FlangeSlope}};
};
// Its name id, 222, stands outside the run of the other kinds, so name ids cannot be counted up
// from the type.
template <>
struct Kind<ProfileTrapeziumShapeDesc>
    : KindOf<ProfileTrapeziumShapeDesc, eSectionProfileType::Trapezium, 222, createTrapeziumShapeContour>
{
    static constexpr Field<Desc> fields[] = {{BottomXDim, &Desc::BottomXDim},
                                             {TopXDim, &Desc::TopXDim},
                                             {YDim, &Desc::YDim},
                                             {TopXOffset, &Desc::TopXOffset}};
};
template <>
struct Kind<ProfileTriangleShapeDesc>
    : KindOf<ProfileTriangleShapeDesc, eSectionProfileType::Triangle, 208, createTriangleShapeContour>
{
    static constexpr Field<Desc> fields[] = {{Length, &Desc::Length}, {Width, &Desc::Width}};
};
// The three gusset plates have the same four dimensions in the same order. They differ in
// description type, profile type, name id and contour function, so a change to one table usually
// concerns the others as well.
template <>
struct Kind<ProfileOneBevelGussetPlateDesc>
    : KindOf<ProfileOneBevelGussetPlateDesc, eSectionProfileType::OneBevelGussetPlate, 210,
             createOneBevelGussetPlateContour>
{
    static constexpr Field<Desc> fields[] = {{BevelLength, &Desc::BevelLength},
                                             {PlateLength, &Desc::PlateLength},
                                             {BevelWidth, &Desc::BevelWidth},
                                             {PlateWidth, &Desc::PlateWidth}};
};
template <>
struct Kind<ProfileTwoBevelGussetPlateDesc>
    : KindOf<ProfileTwoBevelGussetPlateDesc, eSectionProfileType::TwoBevelGussetPlate, 211,
             createTwoBevelGussetPlateContour>
{
    static constexpr Field<Desc> fields[] = {{BevelLength, &Desc::BevelLength},
                                             {PlateLength, &Desc::PlateLength},
                                             {BevelWidth, &Desc::BevelWidth},
                                             {PlateWidth, &Desc::PlateWidth}};
};
template <>
struct Kind<ProfileFourBevelGussetPlateDesc>
    : KindOf<ProfileFourBevelGussetPlateDesc, eSectionProfileType::FourBevelGussetPlate, 212,
             createFourBevelGussetPlateContour>
{
    static constexpr Field<Desc> fields[] = {{BevelLength, &Desc::BevelLength},
                                             {PlateLength, &Desc::PlateLength},
                                             {BevelWidth, &Desc::BevelWidth},
                                             {PlateWidth, &Desc::PlateWidth}};
};

// Gives the entry for a parameter, or null when this kind does not have it. The pointer leads into
// a static table and stays valid. A plain search is enough, as the longest table has nine entries.
template <class Desc>
const Field<Desc>* findField(const Guid& id)
{
    for (const Field<Desc>& field : Kind<Desc>::fields)
        if (field.parameter.id == id)
            return &field;
    return nullptr;
}

using Curves = std::vector<SPtr<const MbCurve>>;

// Each pair becomes a line of its own, directed from its first point to its second; the lines are
// not joined into a contour.
Curves makeLines(std::initializer_list<std::pair<MbCartPoint, MbCartPoint>> ends)
{
    Curves lines;
    for (const auto& [from, to] : ends)
        lines.push_back(new MbLineSegment(from, to));
    return lines;
}

// Full shapes are drawn as they are, rolled ones by lines along their legs, the others not at all.
template <class Desc>
Curves drawSection(const Desc&)
{
    // Reached by the trapezium, the triangle and the gusset plates, which have no specialization.
    // Callers must therefore expect an empty list.
    return {};
}
template <>
Curves drawSection(const ProfileRectangleDesc& d)
{
    // The same contour from which the region is made, so curve and region agree.
    return {createRectangleShapeContour(d)};
}
template <>
Curves drawSection(const ProfileEllipseDesc& d)
{
    return {createEllipseShapeContour(d)};
}
template <>
Curves drawSection(const ProfileTShapeDesc& d)
{
    // The section is centred on the origin. A flange width of 200 and a depth of 300 give a flange
    // from (100,150) to (-100,150) and a web from (0,150) down to (0,-150). The lines run along
    // the outer edge, without regard to the thicknesses.
    const double x = d.FlangeWidth / 2, y = d.Depth / 2;
    return makeLines({{{x, y}, {-x, y}}, {{0, y}, {0, -y}}});
}
template <>
Curves drawSection(const ProfileIShapeDesc& d)
{
    // Bottom flange, top flange, then the web between them on the axis x = 0.
    const double x = d.Width / 2, y = d.Depth / 2;
    return makeLines({{{-x, -y}, {x, -y}}, {{x, y}, {-x, y}}, {{0, -y}, {0, y}}});
}
template <>
Curves drawSection(const ProfileLShapeDesc& d)
{
    // The legs meet at the lower left corner: a width of 80 and a depth of 120 put it at
    // (-40,-60), with the legs ending at (40,-60) and (-40,60).
    const double x = d.Width / 2, y = d.Depth / 2;
    return makeLines({{{x, -y}, {-x, -y}}, {{-x, -y}, {-x, y}}});
}
template <>
Curves drawSection(const ProfileUShapeDesc& d)
{
    // One continuous path from the upper right round the web at the left to the lower right, so
    // the U opens to the right.
    const double x = d.FlangeWidth / 2, y = d.Depth / 2;
    return makeLines({{{x, y}, {-x, y}}, {{-x, y}, {-x, -y}}, {{-x, -y}, {x, -y}}});
}

} // namespace

// Looks through the parameters of all kinds, whether or not a given profile has them. For an
// unknown id the name is left as it was.
bool getProfileParameterName(const Guid& id, std::wstring& name)
{
    for (const ProfileParameter* parameter :
         {&Width,       &Height,           &Depth,        &Length,        &Thickness,  &FlangeWidth,  &FlangeThickness,
          &FlangeSlope, &FlangeEdgeRadius, &WebThickness, &WebEdgeRadius, &WebSlope,   &FilletRadius, &EdgeRadius,
          &LegSlope,    &BevelLength,      &BevelWidth,   &PlateLength,   &PlateWidth, &BottomXDim,   &TopXDim,
          &YDim,        &TopXOffset})
        if (parameter->id == id) {
            name = parameter->name;
            return true;
        }
    return false;
}

template <class Desc>
CParametrizedSectionProfile<Desc>::CParametrizedSectionProfile() = default;

template <class Desc>
CParametrizedSectionProfile<Desc>::CParametrizedSectionProfile(const Desc& description) : m_description(description)
{}

// Goes through changeShape, as setParameterValue does. A new way to alter the description should
// do the same, so that every change passes one place.
template <class Desc>
void CParametrizedSectionProfile<Desc>::setDescription(const Desc& description)
{
    changeShape([&] { m_description = description; });
}

template <class Desc>
std::vector<Guid> CParametrizedSectionProfile<Desc>::getParameterIds() const
{
    std::vector<Guid> ids;
    for (const Field<Desc>& field : Kind<Desc>::fields)
        ids.push_back(field.parameter.id);
    return ids;
}

template <class Desc>
bool CParametrizedSectionProfile<Desc>::hasParameter(const Guid& id) const
{
    // The pointer turns into true when an entry was found.
    return findField<Desc>(id);
}

template <class Desc>
bool CParametrizedSectionProfile<Desc>::getParameterName(const Guid& id, std::wstring& name) const
{
    // The first test confines the answer to this kind: Height has a name, but an ellipse still
    // returns false for it.
    return hasParameter(id) && getProfileParameterName(id, name);
}

template <class Desc>
bool CParametrizedSectionProfile<Desc>::getParameterValue(const Guid& id, double& value) const
{
    // For a parameter of another kind the result is false and value stays untouched, so the caller
    // has to look at the result before using it.
    const Field<Desc>* field = findField<Desc>(id);
    if (field)
        value = m_description.*field->value;
    return field;
}

template <class Desc>
bool CParametrizedSectionProfile<Desc>::setParameterValue(const Guid& id, double value)
{
    const Field<Desc>* field = findField<Desc>(id);
    // An unknown id does not reach changeShape, so a failed call leaves the profile as it was. The
    // result says whether the parameter exists, not whether its value differed.
    if (field)
        changeShape([&] { m_description.*field->value = value; });
    return field;
}

template <class Desc>
int CParametrizedSectionProfile<Desc>::getParameterTypeCode(const Guid& id) const
{
    // Every dimension of the kind has the same code, slopes and radii included; 0 means that the
    // kind has no such parameter.
    return hasParameter(id) ? 5 : 0;
}

template <class Desc>
eSectionProfileType CParametrizedSectionProfile<Desc>::getProfileType() const
{
    return Kind<Desc>::type;
}

template <class Desc>
std::uint32_t CParametrizedSectionProfile<Desc>::getProfileTypeNameId() const
{
    return Kind<Desc>::nameId;
}

// All parametrized profiles go by one identity: their shape says what they are.
template <class Desc>
std::uint32_t CParametrizedSectionProfile<Desc>::getProfileId() const
{
    return 1;
}

template <class Desc>
Guid CParametrizedSectionProfile<Desc>::getProfileGuid() const
{
    return guidFromString("0AEC891F-503A-4802-AB06-670E63DD5B8A");
}

// The cast succeeds only for the same kind, so a rectangle and an ellipse with equal numbers
// differ. Dimensions are compared by MetricPrecise instead of bit by bit, and a dimension missing
// from the table would go unnoticed.
template <class Desc>
bool CParametrizedSectionProfile<Desc>::isEqual(const CAbstractSectionProfile& other) const
{
    const auto* profile = dynamic_cast<const CParametrizedSectionProfile*>(&other);
    return profile && std::ranges::all_of(Kind<Desc>::fields, [&](const Field<Desc>& field) {
               return MetricPrecise::equal(m_description.*field.value, profile->m_description.*field.value);
           });
}

template <class Desc>
std::shared_ptr<CAbstractSectionProfile> CParametrizedSectionProfile<Desc>::clone() const
{
    // The copy holds its own description, so changing its dimensions does not touch this
    // profile's.
    return std::make_shared<CParametrizedSectionProfile>(*this);
}

template <class Desc>
std::vector<SPtr<const MbCurve>> CParametrizedSectionProfile<Desc>::getSectionCurves() const
{
    return drawSection(m_description);
}

template <class Desc>
std::vector<SPtr<MbRegion>> CParametrizedSectionProfile<Desc>::makeRegions() const
{
    // Unlike the section curves, a contour function exists for every kind, so there is a region
    // even where nothing is drawn. The assertion expects the function to deliver for the current
    // dimensions.
    const SPtr<MbContour> pContour = Kind<Desc>::createContour(m_description);
    AEC_ASSERT(nullptr != pContour);
    return {new MbRegion(pContour)};
}

// The member templates are defined in this source file, so other sources can link only with the
// kinds instantiated here. These lines must come after the tables and the drawSection
// specializations, which have to be declared before their first use.
template class CParametrizedSectionProfile<ProfileRectangleDesc>;
template class CParametrizedSectionProfile<ProfileEllipseDesc>;
template class CParametrizedSectionProfile<ProfileTShapeDesc>;
template class CParametrizedSectionProfile<ProfileIShapeDesc>;
template class CParametrizedSectionProfile<ProfileLShapeDesc>;
template class CParametrizedSectionProfile<ProfileUShapeDesc>;
template class CParametrizedSectionProfile<ProfileTrapeziumShapeDesc>;
template class CParametrizedSectionProfile<ProfileTriangleShapeDesc>;
template class CParametrizedSectionProfile<ProfileOneBevelGussetPlateDesc>;
template class CParametrizedSectionProfile<ProfileTwoBevelGussetPlateDesc>;
template class CParametrizedSectionProfile<ProfileFourBevelGussetPlateDesc>;

} // namespace aec
