#pragma once

#include "base/Assertion.h"
#include "hostapi/IMui.h"
#include "model/core/NamedStyle.h"
#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"
#include "model/mepstyles/ParameterTypes.h"

namespace aec {

// In place of a category's ports: a reset leaves the connectors as they are.
inline constexpr std::nullopt_t KeepConnectors = std::nullopt;

// A row of the table of categories that each kind of styles has.
template <class Parametrics>
struct StyleCategory
{
    std::uint32_t nameText;  // of the host
    Parametrics parametrics; // of a new style
    // Of a new style: one for each connector, of which the last serves all that follow. Empty for records that
    // have no connectors or say everything of them.
    std::optional<std::vector<PortParameters>> ports;
    std::vector<eSystemType> systemTypes{}; // that an object of such a style may take
};

// What all MEP components of a kind share: a record of parameters and the connectors that follow from it. A plain
// value.
//
// Each kind has an enumeration of categories, a variant of records, and in its source file the table that joins them.
template <class CategoryType, class ParametricsType>
class CComponentStyle : public CNamedStyle
{
public:
    using Category = CategoryType;
    using Parametrics = ParametricsType;

    std::uint32_t getMaterialId() const { return m_materialId; }
    void setMaterialId(std::uint32_t id) { m_materialId = id; }
    bool getFlag() const { return m_flag; } // the host's own
    void setFlag(bool flag) { m_flag = flag; }
    const CUserAttributeContainer& getUserAttributeContainer() const { return m_userAttributes; }
    CUserAttributeContainer& getUserAttributeContainer() { return m_userAttributes; }

    // The category, the parameters and the connectors don't follow each other's changes.
    Category getCategory() const { return m_category; }
    void setCategory(Category category)
    {
        m_category = category;
        m_fileKind.clear();
        m_fileLabel.clear();
    }
    // What the file from which the style came calls this kind, ".CIRCULATOR." for a pump; empty for other styles.
    const std::wstring& getFileKind() const { return m_fileKind; }
    void setFileKind(const std::wstring& kind) { m_fileKind = kind; }
    // What that file calls a kind of its own, "Hot tub"; empty when that is the name of the style.
    const std::wstring& getFileLabel() const { return m_fileLabel; }
    void setFileLabel(const std::wstring& label) { m_fileLabel = label; }
    // The material that came from that file with a body in colours of its own, and the colour of that material, as
    // BodyMaterial.h has them.
    using FileMaterial = std::pair<std::uint32_t, std::optional<std::uint32_t>>;
    const std::optional<FileMaterial>& getFileMaterial() const { return m_fileMaterial; }
    void setFileMaterial(const std::optional<FileMaterial>& material) { m_fileMaterial = material; }
    const Parametrics& getParametrics() const { return m_parametrics; }
    Parametrics& getParametrics() { return m_parametrics; }
    void setParametrics(const Parametrics& parametrics) { m_parametrics = parametrics; }

    // Only MEP equipment may be without a list, and is when it is new.
    bool hasConnectors() const { return m_connectors.has_value(); }
    const std::vector<Connector>& getConnectors() const
    {
        AEC_ASSERT(m_connectors.has_value());
        return *m_connectors;
    }
    void setConnectors(const std::optional<std::vector<Connector>>& connectors) { m_connectors = connectors; }

    // What a new style of this category has.
    void resetParametricsAndConnectors();

    // Moves the connectors to where the parameters put them now. Their ports stay; fails when their number changed.
    void updateConnectorPlacements();

    // The stored body that takes the place of parameters, else NoGeometryId. Setting it changes nothing then.
    Guid getGeometryId() const;
    void setGeometryId(const Guid& id);

    // Whether the record has no room for a stored body. Id 1 is a style that the host doesn't keep, and counts as
    // parametric.
    bool isParametric() const;

    static std::wstring getCategoryName(Category category, const IMui& texts);

    friend bool operator==(const CComponentStyle&, const CComponentStyle&) = default;

protected:
    CComponentStyle(eStyleType type, Category category);

    static const StyleCategory<Parametrics>& getCategoryRow(Category category);

private:
    Category m_category;
    std::wstring m_fileKind;
    std::wstring m_fileLabel;
    std::optional<FileMaterial> m_fileMaterial;
    std::uint32_t m_materialId = 1;
    std::optional<std::vector<Connector>> m_connectors{std::in_place};
    Parametrics m_parametrics;
    bool m_flag = false;
    CUserAttributeContainer m_userAttributes;
};

// The style of what sits on a route.
template <class Category, class Parametrics>
class CRouteComponentStyle : public CComponentStyle<Category, Parametrics>
{
public:
    // Whether the component may be turned on its route, and the placement about whose X axis it then turns.
    bool isRotatable() const;
    MbPlacement3D getRotationPlacement() const;

protected:
    using CComponentStyle<Category, Parametrics>::CComponentStyle;
};

} // namespace aec
