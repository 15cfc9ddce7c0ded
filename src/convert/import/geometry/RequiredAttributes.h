#pragma once

#include "convert/core/IfcImportError.h"
#include "convert/core/IfcMeasureFactorsProvider.h"
#include "ifc2x3/Types.h"

#include <cmath>

// Files leave out attributes that they owe, and hold entities that contain themselves. Both end the import of one
// product with an IfcImportException that names the entity.
namespace aec::ifc {

inline constexpr wchar_t missingAttribute[] = L"A required attribute is missing";

template <class Attribute>
const Attribute& required(const IfcPPEntity& owner, const std::shared_ptr<Attribute>& attribute,
                          const wchar_t* message = missingAttribute)
{
    if (!attribute)
        IFC_IMPORT_THROW(owner, message);
    return *attribute;
}

template <class Value>
const Value& required(const IfcPPEntity& owner, const IfcPPOptional<Value>& value,
                      const wchar_t* message = missingAttribute)
{
    if (!value)
        IFC_IMPORT_THROW(owner, message);
    return *value;
}

// In mm. Files with a broken number must not keep the modelling engine busy for ever.
template <class Length>
double requiredLength(const IfcPPEntity& owner, const IfcPPOptional<Length>& length,
                      const CIfcMeasureFactorsProvider& factors)
{
    const double mm = factors.getLength(required(owner, length));
    if (!(std::abs(mm) < 1e12))
        IFC_IMPORT_THROW(owner, L"A length is out of range");
    return mm;
}

// Stands at the head of every function that may reach itself again through the entities it reads. Far more levels are
// allowed than any real building has, and far more entities below the first one: where each holds the next one twice,
// forty would never come to an end.
class CIfcNestingGuard
{
public:
    explicit CIfcNestingGuard(const IfcPPEntity& entity)
    {
        if (s_depth == 0)
            s_count = 0;
        if (s_depth >= 1000 || ++s_count > 100'000)
            IFC_IMPORT_THROW(entity, L"The entity contains itself or is nested too deeply");
        ++s_depth;
    }
    ~CIfcNestingGuard() { --s_depth; }
    CIfcNestingGuard(const CIfcNestingGuard&) = delete;
    CIfcNestingGuard& operator=(const CIfcNestingGuard&) = delete;

private:
    static inline thread_local int s_depth = 0;
    static inline thread_local int s_count = 0;
};

} // namespace aec::ifc
