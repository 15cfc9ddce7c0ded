/*
 * Passes the calls of the style source interface on to another source, which a derived class names
 * by implementing source(). The wrapped source is asked for again on each call and nothing is
 * stored here, so it has to be alive whenever a call arrives.
 */
#pragma once

#include "hostapi/IAecStyleSource.h"

namespace refhost::test {

// The styles of a project as they are. Derived classes answer some questions in another way.
class CWrappedStyles : public aec::IAecStyleSource
{
public:
    aec::ISectionStyles& getSectionStyles(aec::eStyleType type) const override
    {
        return source().getSectionStyles(type);
    }
    std::shared_ptr<aec::CUserDefinedSectionProfile>
    adoptSectionProfile(const std::shared_ptr<aec::CUserDefinedSectionProfile>& profile) override
    {
        return source().adoptSectionProfile(profile);
    }
    std::wstring getReinforcementClassName(std::uint32_t id) const override
    {
        return source().getReinforcementClassName(id);
    }
    std::uint32_t getReinforcementClassId(const std::wstring& name) override
    {
        return source().getReinforcementClassId(name);
    }
    std::uint32_t getReinforcementUnitStyleId(double diameter, std::uint32_t classId, std::uint32_t sandwichId) override
    {
        return source().getReinforcementUnitStyleId(diameter, classId, sandwichId);
    }
    const aec::IGeometryModelStorage& getModelStorage() const override { return source().getModelStorage(); }
    const aec::IStyleGeometrySource& getStyleGeometrySource() const override
    {
        return source().getStyleGeometrySource();
    }

protected:
    aec::IAnyStyles& getStylesOf(const std::type_info& style) const override
    {
        // C++ forbids calling a protected member through a reference to the base. The pointer to
        // member is named through Access, where it is public, and the call through it is still
        // virtual.
        return (source().*(&Access::getStylesOf))(style);
    }
    aec::IStyles<aec::CTemplatedStyle>& getTemplatedStyles(aec::eStyleType type) const override
    {
        return (source().*(&Access::getTemplatedStyles))(type);
    }

private:
    // Never instantiated. It only makes the two protected names public, and the pointers taken
    // from it still belong to the base class.
    struct Access : aec::IAecStyleSource
    {
        using IAecStyleSource::getStylesOf;
        using IAecStyleSource::getTemplatedStyles;
    };
    virtual aec::IAecStyleSource& source() const = 0;
};

} // namespace refhost::test
