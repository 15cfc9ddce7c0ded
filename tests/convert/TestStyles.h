/*
 * Answers an exporter's questions about styles, templates, attributes and texts from memory. Tests
 * fill it with add, which keeps one map per style type, and the style interfaces reach these maps
 * through getStylesOf. Section styles, model storage and attribute definitions throw
 * std::out_of_range, as does the lookup of a style that was not added.
 */
#pragma once

#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "hostapi/IStyleTemplateSource.h"
#include "hostapi/IUserAttributeRegistry.h"
#include "kernel/Solid.h"
#include "model/core/ParamDefinition.h"
#include "model/mepstyles/TemplatedStyle.h"

#include <typeindex>
#include <unordered_map>

namespace aec::test {

// The styles, templates and texts of a host, for tests of single exporters. Styles without bodies, user attributes that
// nobody wants in files, and "T12" for the text of number 12.
class TestStyles final : public IAecStyleSource,
                         public IStyleGeometrySource,
                         public IStyleTemplateSource,
                         public IUserAttributeRegistry,
                         public IMui
{
public:
    // The map of a type is made with its first style. A second style of the same id replaces the
    // first, whereas addStyles keeps the one that is there.
    template <class Style>
    void add(std::uint32_t id, const Style& style)
    {
        auto& kind = m_kinds[typeid(Style)];
        if (!kind)
            kind = std::make_unique<Styles<Style>>();
        // The cast holds because this method alone fills m_kinds, and it puts the map for a style
        // under the type of that same style.
        static_cast<Styles<Style>&>(*kind).styles.insert_or_assign(id, style);
    }

    const IStyleGeometrySource& getStyleGeometrySource() const override { return *this; }
    SPtr<const MbSolid> getStyleSolid(eStyleType, std::uint32_t) const override { return nullptr; }

    CStyleTemplate styleTemplate; // of all templated styles
    const CStyleTemplate& getStyleTemplate(const Guid&) const override { return styleTemplate; }

    void registerContainer(IUserAttributeContainer*) override {}
    void unregisterContainer(IUserAttributeContainer*) override {}
    // Not reached by a caller that goes through getAttributeIds, which lists none.
    const ParamDefinition& getParamDefinition(const Guid&) const override { throw std::out_of_range("no attributes"); }
    Flags getAttributeFlags(const Guid&, const Guid&) const override { return {}; }
    std::vector<Guid> getAttributeIds(const Guid&) const override { return {}; }

    std::wstring getText(std::uint32_t id) const override { return L"T" + std::to_wstring(id); }
    std::wstring formatText(std::uint32_t id, const std::vector<std::wstring>&) const override { return getText(id); }

    std::shared_ptr<CUserDefinedSectionProfile>
    adoptSectionProfile(const std::shared_ptr<CUserDefinedSectionProfile>& profile) override
    {
        return profile;
    }
    std::wstring getReinforcementClassName(std::uint32_t) const override { return {}; }
    std::uint32_t getReinforcementClassId(const std::wstring&) override { return 1; }
    std::uint32_t getReinforcementUnitStyleId(double, std::uint32_t, std::uint32_t) override { return 1; }
    const IGeometryModelStorage& getModelStorage() const override { throw std::out_of_range("no models"); }

private:
    template <class Style>
    struct Styles final : IStyles<Style>
    {
        std::map<std::uint32_t, Style> styles;

        Style getStyle(std::uint32_t id) const override { return styles.at(id); }
        std::map<std::uint32_t, Style> getStyles() const override { return styles; }
        void addStyles(const std::map<std::uint32_t, Style>& more) override { styles.insert(more.begin(), more.end()); }
        // One past the largest id, so 3 and 7 give 8. Nothing is reserved: the next call returns
        // the same number until a style is added.
        std::uint32_t takeNextId() override { return styles.empty() ? 2 : styles.rbegin()->first + 1; }
    };

    // A type without any added style is unknown here and throws, rather than giving an empty map.
    IAnyStyles& getStylesOf(const std::type_info& style) const override { return *m_kinds.at(style); }
    // The eStyleType is ignored: templated styles of different types share one map and so need
    // different ids.
    IStyles<CTemplatedStyle>& getTemplatedStyles(eStyleType) const override { return getStyles<CTemplatedStyle>(); }
    ISectionStyles& getSectionStyles(eStyleType) const override { throw std::out_of_range("no sections"); }

    std::unordered_map<std::type_index, std::unique_ptr<IAnyStyles>> m_kinds;
};

} // namespace aec::test
