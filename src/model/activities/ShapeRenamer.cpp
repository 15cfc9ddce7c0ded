#include "model/activities/ShapeRenamer.h"

#include "hostapi/IMui.h"
#include "model/core/ModelObject.h"
#include "model/core/NamedObject.h"
#include "model/storage/IObjectProvider.h"
#include "values/Locale.h"

#include <set>

namespace aec {

namespace {

// What follows the last blank or hyphen; 0 when that is no number.
std::uint64_t getNumber(const std::wstring& name)
{
    const std::size_t end = name.find_last_of(L" -");
    std::uint64_t number = 0;
    CLocale::system().parse(end == std::wstring::npos ? name : name.substr(end + 1), number);
    return number;
}

} // namespace

bool CShapeRenamer::rename(IModelObject& object, std::uint32_t textId) const
{
    auto* named = dynamic_cast<INamedObject*>(&object);
    if (!named)
        return false;
    named->setName(m_texts.formatText(textId, {CLocale::system().format(findFreeNumber(object.getTypeCode()))}));
    return true;
}

// The first gap between the numbers, or the one after the last.
std::uint64_t CShapeRenamer::findFreeNumber(std::uint64_t typeCode) const
{
    std::set<std::uint64_t> numbers;
    for (const std::uint32_t id : m_objects.getIdsByType(typeCode))
        if (const auto* named = dynamic_cast<const INamedObject*>(m_objects.get(id)))
            numbers.insert(getNumber(named->getName()));
    std::uint64_t free = 1;
    for (const std::uint64_t number : numbers)
        if (number == free)
            ++free;
    return free;
}

} // namespace aec
