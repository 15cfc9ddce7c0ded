/*
 * Connects styled objects with the style source, so that the users of a style are known, and
 * answers questions about the styles of an object. Registering and unregistering follow the same
 * path: the row for the main style type, then reinforcement, the section styles and a second
 * style, if there are any. A main style type without a row is treated as an MEP style.
 */
#include "model/elements/ElementAspects.h"

#include "hostapi/IAecStyleSource.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

using Report = void (IAecStyleSource::*)(IStyledObject*);

// To whom the users of a style report. Those of MEP styles report by style type.
struct StyleUsers
{
    eStyleType type;
    Report add;
    Report remove;
    // Null for style types that have no section styles to notify; such rows leave this step out.
    ISectionStyles& (IAecStyleSource::*sectionStyles)() const = nullptr;
};
constexpr Report c_add = &IAecStyleSource::registerStyledObject;
constexpr Report c_remove = &IAecStyleSource::unregisterStyledObject;
// A new style type that isn't for MEP needs a row here, or its users go to registerMepObject. The
// Undefined row keeps objects without a main style type from going there as well.
constexpr StyleUsers c_users[] = {
    {eStyleType::Undefined, c_add, c_remove},
    {eStyleType::eColumnStyle, c_add, c_remove, &IAecStyleSource::getColumnStyles},
    {eStyleType::eBeamStyle, c_add, c_remove, &IAecStyleSource::getBeamStyles},
    {eStyleType::ePlateStyle, c_add, c_remove, &IAecStyleSource::getPlateStyles},
    {eStyleType::eDoorStyle, &IAecStyleSource::registerDoorObject, &IAecStyleSource::unregisterDoorObject},
    {eStyleType::eWindowStyle, &IAecStyleSource::registerWindowObject, &IAecStyleSource::unregisterWindowObject},
    {eStyleType::eReinforcementUnitStyle, c_add, c_remove},
    {eStyleType::eBuildingElementStyle, &IAecStyleSource::registerBuildingElementObject,
     &IAecStyleSource::unregisterBuildingElementObject},
    {eStyleType::eTextStyle, c_add, c_remove},
    {eStyleType::eMarkStyle, &IAecStyleSource::registerMarkStyledObject, &IAecStyleSource::unregisterMarkStyledObject},
    {eStyleType::eEmbeddedShapeStyle, &IAecStyleSource::registerEmbeddedStyledObject,
     &IAecStyleSource::unregisterEmbeddedStyledObject},
};

const StyleUsers* findUsers(eStyleType type)
{
    const auto row =
        std::find_if(std::begin(c_users), std::end(c_users), [&](const StyleUsers& row) { return row.type == type; });
    // Null is an answer and not an error: for a main style it means MEP, for a second one that
    // nothing more is to be done.
    return row == std::end(c_users) ? nullptr : row;
}

const StyleUsers* findSecondUsers(const ShapeType& type)
{
    const eStyleType style = type.attributes.secondStyle.type;
    // Undefined has a row in the table, so without this test an object with no second style would
    // be registered once more through that row.
    return style == eStyleType::Undefined ? nullptr : findUsers(style);
}

} // namespace

eAttribute getStyleAttribute(const ShapeType& type, eStyleType styleType)
{
    // An entry may name a type and yet have no attribute; it is passed over. Callers must ask for
    // a type that the shape has, as there is no value to return for others.
    for (const StyleAttribute& style : type.attributes.getStyles())
        if (style.type == styleType && style.attribute != eAttribute::None)
            return style.attribute;
    AEC_FAIL("the object has no style of this type");
}

void registerStyleUser(const ShapeType& type, IAecStyleSource* source, IStyledObject* object)
{
    if (!source)
        return;
    const eStyleType style = type.attributes.style.type;
    const StyleUsers* users = findUsers(style);
    // The row holds pointers to member functions, so they are called on the source.
    users ? (source->*users->add)(object) : source->registerMepObject(style, object);
    // Comes on top of the main style: a column that can be reinforced is reported both as a styled
    // and as a reinforced object.
    if (type.attributes.reinforcement != eAttribute::None)
        source->registerReinforcedObject(object);
    // The pointer gives a method of the source, which is called first to get the section styles;
    // the user is then added to those. For MEP types there is no row, hence the test of users.
    if (users && users->sectionStyles)
        (source->*users->sectionStyles)().addStyleUser(style, object);
    if (const StyleUsers* others = findSecondUsers(type))
        (source->*others->add)(object);
}

// Must make the same choices as registerStyleUser, with the same shape type and source. A step
// added to one of them belongs in the other too, or a registration is left without its
// counterpart.
void unregisterStyleUser(const ShapeType& type, IAecStyleSource* source, IStyledObject* object)
{
    if (!source)
        return;
    const eStyleType style = type.attributes.style.type;
    const StyleUsers* users = findUsers(style);
    users ? (source->*users->remove)(object) : source->unregisterMepObject(style, object);
    if (type.attributes.reinforcement != eAttribute::None)
        source->unregisterReinforcedObject(object);
    if (users && users->sectionStyles)
        (source->*users->sectionStyles)().removeStyleUser(style, object);
    if (const StyleUsers* others = findSecondUsers(type))
        (source->*others->remove)(object);
}

bool isReinforced(const IModelObject& object, std::uint32_t ownStyleId, const IObjectProvider& provider)
{
    // The object's own style settles it. The owned objects are looked up if that is empty, and the
    // search ends at the first reinforced opening.
    return ownStyleId != c_emptyStyleId ||
           std::any_of(object.getOwnedIds().begin(), object.getOwnedIds().end(), [&](std::uint32_t id) {
               // The cast gives null for owned objects of other kinds, and for a null pointer, so
               // these are passed over.
               const auto* opening = dynamic_cast<const IReinforcedAperture*>(provider.get(id));
               return opening && opening->hasReinforcementStyle();
           });
}

std::optional<Sandwich> findSandwich(const IAecStyleSource& source, std::uint32_t id)
{
    return source.getSandwich(id);
}

} // namespace aec
