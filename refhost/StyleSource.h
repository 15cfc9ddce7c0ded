/*
 * Stores the styles of a project, with one Styles object for each kind. StyleSource finds the
 * store by the C++ type of the style, or by eStyleType for templated styles, and a new style takes
 * its id from that store before it is added. All stores count their changes in the one m_version
 * of their StyleSource, which tells when kept bodies are out of date. Section styles and
 * reinforcement classes are kept apart from this and don't touch the version.
 */
#pragma once

#include "base/Assertion.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IMui.h"
#include "kernel/Solid.h"
#include "refhost/ModelStorage.h"
#include "refhost/SectionStyles.h"

#include <tuple>
#include <typeindex>
#include <unordered_map>

namespace refhost {

template <class Style>
class Styles final : public aec::IStyles<Style>
{
public:
    // Adds 1 to the version at each change. `unknown` is the answer for unknown ids.
    explicit Styles(std::uint64_t& version, const Style& unknown = Style()) : m_version(version), m_unknown(unknown) {}

    // Never fails: an unknown id gives a copy of m_unknown.
    Style getStyle(std::uint32_t id) const override
    {
        const auto found = m_styles.find(id);
        return found == m_styles.end() ? m_unknown : found->second;
    }
    std::map<std::uint32_t, Style> getStyles() const override { return m_styles; }
    // Replaces styles whose ids are taken already. The version grows by 1 for the whole call,
    // however many styles are passed.
    void addStyles(const std::map<std::uint32_t, Style>& styles) override
    {
        for (const auto& [id, style] : styles) {
            m_styles.insert_or_assign(id, style);
            // Keeps the next id above all that were added: after ids 1, 2 and 3 it is 4, while
            // adding id 1 alone leaves it at 2.
            m_nextId = std::max(m_nextId, id + 1);
        }
        ++m_version;
    }
    // Each call uses up an id, even if no style is added under it afterwards.
    std::uint32_t takeNextId() override { return m_nextId++; }

private:
    // Belongs to the StyleSource, which has to outlive the store.
    std::uint64_t& m_version;
    Style m_unknown;
    std::map<std::uint32_t, Style> m_styles;
    // Id 1 is never handed out by takeNextId; it has to be added explicitly.
    std::uint32_t m_nextId = 2;
};

// All styles of a project. A new one has a system for each type of MEP systems, and a bar, a grid and a cage under the
// ids that every project has.
class StyleSource : public aec::IAecStyleSource, public aec::IStyleGeometrySource
{
public:
    explicit StyleSource(const aec::IMui& texts);

    // Adds a new style, gives it its id and returns that.
    template <class Style>
    std::uint32_t add(const Style& style) const
    {
        return add(getStyles<Style>(), style);
    }
    std::uint32_t add(aec::eStyleType type, const aec::CTemplatedStyle& style) const;

    // The first request for a type creates its SectionStyles, which starts with its default style.
    aec::ISectionStyles& getSectionStyles(aec::eStyleType type) const override { return m_sectionStyles[type]; }
    std::shared_ptr<aec::CUserDefinedSectionProfile>
    adoptSectionProfile(const std::shared_ptr<aec::CUserDefinedSectionProfile>& profile) override
    {
        // The profile is used as it is, without a copy.
        return profile;
    }

    std::wstring getReinforcementClassName(std::uint32_t id) const override
    {
        const auto found = m_reinforcementClasses.find(id);
        // An unknown id is answered with the name of class 1 as it is set initially.
        return found == m_reinforcementClasses.end() ? L"B500" : found->second;
    }
    // Finds the class by its exact name or adds it, so the same name keeps its id.
    std::uint32_t getReinforcementClassId(const std::wstring& name) override
    {
        for (const auto& [id, known] : m_reinforcementClasses)
            if (known == name)
                return id;
        // Classes are never removed and their ids have no gaps, so the size plus 1 is free: with
        // B500 alone, the next class gets 2.
        const auto id = static_cast<std::uint32_t>(m_reinforcementClasses.size()) + 1;
        m_reinforcementClasses.emplace(id, name);
        return id;
    }
    std::uint32_t getReinforcementUnitStyleId(double diameter, std::uint32_t classId,
                                              std::uint32_t sandwichId) override;

    std::uint64_t getVersion() const { return m_version; } // grows with each change of a style

    ModelStorage& modelStorage() { return m_models; }
    const aec::IGeometryModelStorage& getModelStorage() const override { return m_models; }
    const aec::IStyleGeometrySource& getStyleGeometrySource() const override { return *this; }
    SPtr<const MbSolid> getStyleSolid(aec::eStyleType type, std::uint32_t id) const override;

protected:
    aec::IAnyStyles& getStylesOf(const std::type_info& style) const override
    {
        const auto kind = m_kinds.find(style);
        // A kind has to be registered with addKind before it can be asked for.
        AEC_ASSERT(kind != m_kinds.end() && "the project has no styles of this kind");
        return *kind->second;
    }
    aec::IStyles<aec::CTemplatedStyle>& getTemplatedStyles(aec::eStyleType type) const override
    {
        // Throws std::out_of_range for a type that addMepKinds hasn't registered.
        return *m_templatedKinds.at(type);
    }

private:
    template <class Style>
    void addKind()
    {
        // The store is keyed by the same type that getStylesOf looks up. Adding a kind twice would
        // keep the first store.
        m_kinds.emplace(typeid(Style), std::make_unique<Styles<Style>>(m_version));
    }
    void addReinforcementUnitStyles();
    void addMepKinds(const aec::IMui& texts);

    // Works on a copy of the style, so the caller's object doesn't get the id; it is returned
    // instead.
    template <class Style>
    static std::uint32_t add(aec::IStyles<Style>& styles, Style style)
    {
        const std::uint32_t id = styles.takeNextId();
        // Some styles take their id through setId, others have a plain field; the compiler picks
        // the branch that fits.
        if constexpr (requires { style.setId(id); })
            style.setId(id);
        else
            style.id = id;
        styles.addStyles({{id, style}});
        return id;
    }

    std::unordered_map<std::type_index, std::unique_ptr<aec::IAnyStyles>> m_kinds;
    std::map<aec::eStyleType, std::unique_ptr<aec::IStyles<aec::CTemplatedStyle>>> m_templatedKinds;
    std::map<std::uint32_t, std::wstring> m_reinforcementClasses{{1, L"B500"}};
    std::map<std::tuple<double, std::uint32_t, std::uint32_t>, std::uint32_t> m_barStyleIds; // made for imported bars
    // Mutable because getSectionStyles is const but may have to add an entry.
    mutable std::map<aec::eStyleType, SectionStyles> m_sectionStyles; // made when they are first asked for
    ModelStorage m_models;

    // Bodies are kept until a style changes.
    std::uint64_t m_version = 0;
    // The version that m_bodies were made for; getStyleSolid clears them when it differs from
    // m_version.
    mutable std::uint64_t m_bodiesVersion = 0;
    mutable std::map<std::pair<aec::eStyleType, std::uint32_t>, SPtr<const MbSolid>> m_bodies;
};

} // namespace refhost
