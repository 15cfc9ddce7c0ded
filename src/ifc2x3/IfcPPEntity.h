#pragma once

#include <cstdint>

// The IFC2X3 schema as C++ classes, generated from schema/IFC2X3.txt: each entity has a header of its own
// ("ifc2x3/IfcWall.h"), all values, enumerations and selects stand in "ifc2x3/Types.h", which every entity includes.
// To name a class without its header, include "ifc2x3/Forward.h".
//
// Make, fill, insert. Attributes are public members named as in the schema, unset at first, and may change at any time
// until the file is written. Entities are shared, values are held in place:
//
//     auto wall = std::make_shared<IfcWall>();
//     wall->m_Name = L"W-12";                                   // IfcPPOptional<IfcLabel>
//     wall->m_ObjectPlacement = placement;                      // std::shared_ptr<IfcObjectPlacement>
//     slab->m_PredefinedType = IfcSlabTypeEnum::ROOF;           // IfcPPOptional<IfcSlabTypeEnum>
//     point->m_Coordinates = {0.0, 2500.0, 0.0};                // IfcPPTuple<IfcLengthMeasure, 3>
//     relation->m_RelatedObjects.push_back(wall);               // std::vector<std::shared_ptr<IfcObject>>
//     property->m_NominalValue = IfcLabel(L"EI 60");            // a select: takes what the schema allows
//     model.insertEntity(wall);                                 // entities only, never values
//
// Read. What is unset equals nullptr, whatever its type; files leave out mandatory attributes too. Lists hold no nulls.
//
//     if (wall->m_Tag != nullptr) use(wall->m_Tag->m_value);    // std::wstring; numbers and booleans likewise
//     const std::wstring& name = textOf(wall->m_Name);          // empty when unset
//     if (style->m_Sizeable == true) ...                        // without `== true` it asks whether it is set
//     double radius = circle->m_Radius->getValue(factor);
//
// Cast and select. Casts follow the schema's inheritance, also out of selects, for entities and for values:
//
//     if (auto text = std::dynamic_pointer_cast<IfcLabel>(property->m_NominalValue)) use(text->m_value);
//     switch (curve->m_entity_enum) { case IFCCIRCLE: ... }     // the exact class
//     for (const auto& wall : model.getEntities<IfcWall>()) ... // no subclasses, ascending id
//     for (const auto& [id, entity] : model.getMapIfcEntities()) ...
//
// Inverse attributes hold the relations that point here, in ascending id, after IfcPPModel::resolveInverseAttributes:
//
//     for (const std::shared_ptr<IfcRelDefines>& relation : wall->m_IsDefinedBy) ...
//     if (auto voids = opening->m_VoidsElements.first()) ...
//
// An entity's attributes are emptied when its model is cleared or destroyed.

// The number of an entity or value class: IFCWALL, IFCLABEL. Entities come first, numbered from 1 in alphabetical
// order.
enum IfcPPEntityEnum : std::uint16_t;

// What a select can hold: an entity or a value.
class IfcPPObject
{
public:
    IfcPPObject(const IfcPPObject&) = delete;
    IfcPPObject& operator=(const IfcPPObject&) = delete;
    virtual ~IfcPPObject() = default;

    // As the schema spells it: "IfcWallStandardCase", "IfcReal".
    const char* className() const;

    // The instance number in the file. 0 for values, and for entities that are in no model yet.
    int m_entity_id = 0;
    // The exact class.
    const IfcPPEntityEnum m_entity_enum;

protected:
    explicit IfcPPObject(IfcPPEntityEnum exactClass) : m_entity_enum(exactClass) {}
};

class IfcPPEntity : public IfcPPObject
{
protected:
    using IfcPPObject::IfcPPObject;
};
