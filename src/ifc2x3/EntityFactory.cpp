/*
 * Makes an entity from its class name: the name gives a number, the number a class, and a table
 * replaces an abstract class by one that can be made.
 */
#include "ifc2x3/EntityFactory.h"

#include "ifc2x3/Forward.h"
#include "ifc2x3/step/Schema.h"

std::shared_ptr<IfcPPEntity> makeIfcEntity(std::string_view className)
{
    const IfcPPEntityEnum number = step::findClass(className);
    if (number == 0 || number > step::entityClassCount)
        return nullptr;
    auto entity = step::create(*step::entityClasses[number]);
    // Only the schema's exact spelling passes, whatever else the lookup accepts.
    if (entity->className() != className)
        return nullptr;
    const IfcPPEntityEnum instantiable = step::instantiableClasses[number];
    if (instantiable == number)
        return entity;
    return instantiable == IFCNONE ? nullptr : step::create(*step::entityClasses[instantiable]);
}
