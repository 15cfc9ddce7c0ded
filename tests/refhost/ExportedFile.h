/*
 * Feeds exported text back through the STEP reader, so that tests can look at entities instead of
 * characters. The constructor from a project exports it and hands the text to the other one, which
 * fills the model; the queries then only read that model.
 */
#pragma once

#include "ifc2x3/IfcPPModel.h"
#include "ifc2x3/IfcPPReaderSTEP.h"
#include "ifc2x3/step/Output.h"
#include "ifc2x3/step/Schema.h"
#include "refhost/IfcText.h"

namespace refhost::test {

// An exported file, as text and as entities with their inverse attributes.
class ExportedFile
{
public:
    explicit ExportedFile(const Project& project) : ExportedFile(exportText(project)) {}
    explicit ExportedFile(std::string exported) : text(std::move(exported))
    {
        const IfcPPReaderSTEP reader;
        reader.readStreamHeader(text, model);
        reader.readStreamData(text, model);
        // Comes last, because inverse attributes can be filled only from entities that are already
        // read.
        model.resolveInverseAttributes();
    }

    template <class Entity>
    std::vector<std::shared_ptr<Entity>> get() const
    {
        return model.getEntities<Entity>();
    }

    // "IfcSlab.PredefinedType" for each mandatory attribute without a value.
    std::set<std::string> findUnsetAttributes() const
    {
        // A false from write marks an attribute as unset, and the set keeps one entry however many
        // entities lack it.
        std::set<std::string> unset;
        for (const auto& [id, entity] : model.getMapIfcEntities())
            for (const step::Attribute& attribute : step::classOf(*entity).attributes)
                if (step::Output output; attribute.type && !attribute.isOptional &&
                                         !attribute.type->write(step::memberAt(*entity, attribute.offset), output))
                    unset.insert(std::string(entity->className()) + "." + attribute.name);
        return unset;
    }

    std::string text;
    IfcPPModel model;
};

} // namespace refhost::test
