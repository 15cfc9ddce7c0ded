#include "ifc2x3/EntityFactory.h"

#include "ifc2x3/step/Schema.h"

std::shared_ptr<IfcPPEntity> makeIfcEntity(std::string_view className)
{
    std::string upperName(className);
    for (char& c : upperName)
        if (c >= 'a' && c <= 'z')
            c = char(c - 'a' + 'A');
    const IfcPPEntityEnum number = step::findClass(upperName);
    if (number == 0 || number > step::entityClassCount)
        return nullptr;
    auto entity = step::entityClasses[number]->create();
    return entity->className() == className ? entity : nullptr;
}
