/*
 * Tells how far an imported style agrees with a known one, and fetches the bodies by whose look
 * styles are grouped before that. compareStyles makes a copy of the imported style more like the
 * known one in steps, first the body, then id and name, then what files leave open, and tests for
 * equality after each. The step that brings equality is the answer, so the order of the steps is
 * the order of the likenesses.
 */
#include "convert/import/StyleLikeness.h"

#include "aecmath/Solids.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/mep/StyledShapeTraits.h"

namespace aec {

namespace {

// Equal bodies may be stored under different ids, so id and placement are taken over before the
// comparison. The caller must have found already that the bodies look alike.
void takeBody(CFillingStyle& style, const CFillingStyle& known)
{
    style.setModelId(known.getModelId());
    style.modelPlacement = known.modelPlacement;
}

template <class Category, class Parametrics>
void takeBody(CComponentStyle<Category, Parametrics>& style, const CComponentStyle<Category, Parametrics>& known)
{
    style.setGeometryId(known.getGeometryId());
}

// A value that the known style lacks is dropped from the imported one. Where the known style has a
// value, the imported one must have the same.
void takeWhatFilesLeaveOpen(CFillingStyle& style, const CFillingStyle& known)
{
    style.userAttributes = known.userAttributes;
    if (!known.modelMaterial)
        style.modelMaterial.reset();
    if (!known.modelWidth)
        style.modelWidth.reset();
    if (!known.modelHeight)
        style.modelHeight.reset();
}

// Has no values but the body.
template <class Parametrics>
bool isEmpty(const Parametrics& parametrics)
{
    return std::visit(
        []<class Record>(const Record& record) {
            // The record is compared with a default one that is given the same geometryId, so that
            // the body doesn't count as a value.
            Record empty;
            if constexpr (requires { empty.geometryId; })
                empty.geometryId = record.geometryId;
            return record == empty;
        },
        parametrics);
}

template <class Style>
std::vector<Connector> getPorts(const Style& style)
{
    // Equipment without connectors of its own gets its ports from its parameters, so both forms
    // can be compared.
    if constexpr (std::is_same_v<Style, CMepEquipment2Style>)
        if (!style.hasConnectors())
            return getConnectors(style.getParametrics());
    return style.getConnectors();
}

// The axes may differ by about 0.08 degrees, whose cosine is 1 - 1e-6. A turn about the axis and
// the values within the port parameters aren't compared.
bool isSamePlace(const Connector& a, const Connector& b)
{
    return a.portParameters.index() == b.portParameters.index() &&
           a.placement.GetOrigin().IsSame(b.placement.GetOrigin(), aecmath::meetingTolerance) &&
           a.placement.GetAxisZ() * b.placement.GetAxisZ() > 1 - 1e-6;
}

template <class Style>
requires std::is_base_of_v<CNamedStyle, Style>
void takeWhatFilesLeaveOpen(Style& style, const Style& known)
{
    if (known.isParametric())
        style.setCategory(known.getCategory()); // a cowl leaves as an air terminal
    style.getUserAttributeContainer() = known.getUserAttributeContainer();
    style.setFlag(known.getFlag());
    style.setFileMaterial(known.getFileMaterial());
    // An empty kind or label on either side agrees with anything; two different texts keep the
    // styles apart.
    if (style.getFileKind().empty() || known.getFileKind().empty())
        style.setFileKind(known.getFileKind());
    if (style.getFileLabel().empty() || known.getFileLabel().empty())
        style.setFileLabel(known.getFileLabel());
    // Parameters that the file does give are kept against a known style with a body, and then have
    // to be equal.
    if (known.isParametric() || isEmpty(style.getParametrics()))
        style.setParametrics(known.getParametrics());
    // Comes after the parameters are taken over, since getPorts may read the ports from them. The
    // ports must agree in number and order before the known connectors, or their absence, replace
    // the imported ones.
    if (known.isParametric() && std::ranges::equal(getPorts(style), getPorts(known), isSamePlace))
        style.setConnectors(known.hasConnectors() ? std::optional(known.getConnectors()) : std::nullopt);
}

BodyLooks::Body getSolids(const SPtr<const MbModel>& model)
{
    const auto solids = model ? aecmath::getModelSolids(*model) : std::vector<SPtr<MbSolid>>();
    return {solids.begin(), solids.end()};
}

template <class Style>
BodyLooks::Body getBody(const Style& style, eStyleType type, std::uint32_t id, const IAecStyleSource& source)
{
    // A style that is just being added can't be asked for by id, so its model is looked up
    // directly.
    if (id == c_emptyStyleId)
        return getSolids(source.getModelStorage().getModel(style.getGeometryId()));
    BodyLooks::Body body = getSolids(findStoredBody(source, type, id));
    // The host makes a solid from the parameters when none is stored. If that fails too, the body
    // stays empty.
    if (body.empty())
        if (const SPtr<const MbSolid> made = source.getStyleGeometrySource().getStyleSolid(type, id))
            body.push_back(made);
    return body;
}

} // namespace

template <class Style>
Likeness compareStyles(const Style& imported, const Style& known)
{
    Style style = imported;
    takeBody(style, known);
    if (style == known)
        return Likeness::Same;
    // This overwrites the whole name, not just the number, so the caller must pass styles whose
    // names agree without numbers.
    setIdentity(style, c_emptyStyleId, getName(known));
    if (style == known)
        return Likeness::ButForNumbers;
    takeWhatFilesLeaveOpen(style, known);
    return style == known ? Likeness::AsFarAsSaid : Likeness::None;
}

BodyLooks::Body getBody(const CFillingStyle& style, std::uint32_t, const IAecStyleSource& source)
{
    return getSolids(source.getModelStorage().getModel(style.getModelId()));
}

BodyLooks::Body getBody(const CAirEquipmentStyle& style, std::uint32_t id, const IAecStyleSource& source)
{
    return getBody(style, eStyleType::eAirEquipmentStyle, id, source);
}

BodyLooks::Body getBody(const CMepEquipment2Style& style, std::uint32_t id, const IAecStyleSource& source)
{
    return getBody(style, eStyleType::eMepEquipmentStyle, id, source);
}

BodyLooks::Body getBody(const CPlumbingFixtureStyle& style, std::uint32_t id, const IAecStyleSource& source)
{
    return getBody(style, eStyleType::ePlumbingFixtureStyle, id, source);
}

// The template is defined in this file, so a further kind of style needs its own line here to
// link.
template Likeness compareStyles(const CAirEquipmentStyle&, const CAirEquipmentStyle&);
template Likeness compareStyles(const CDoorStyleDesc&, const CDoorStyleDesc&);
template Likeness compareStyles(const CMepEquipment2Style&, const CMepEquipment2Style&);
template Likeness compareStyles(const CPlumbingFixtureStyle&, const CPlumbingFixtureStyle&);
template Likeness compareStyles(const CWindowStyleDesc&, const CWindowStyleDesc&);

} // namespace aec
