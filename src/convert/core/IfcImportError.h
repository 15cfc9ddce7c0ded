#pragma once

#include "base/Exceptions.h"
#include "ifc2x3/IfcPPEntity.h"

// Ends the import of one product; the log names the entity.
#define IFC_IMPORT_THROW(entity, message)                                                                              \
    AEC_THROW_ERROR(::aec::IfcImportException((entity).className(), (entity).m_entity_id), message)
