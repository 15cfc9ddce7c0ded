#include "ifc2x3/EntityFactory.h"

#include "ifc2x3/step/Schema.h"

std::shared_ptr<IfcPPEntity> makeIfcEntity(std::string_view className)
{
    const IfcPPEntityEnum number = step::findClass(className);
    if (number == 0 || number > step::entityClassCount)
        return nullptr;
    auto entity = step::create(*step::entityClasses[number]);
    return entity->className() == className ? entity : nullptr;
}
