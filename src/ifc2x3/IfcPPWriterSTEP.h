#pragma once

#include <iosfwd>

class IfcPPModel;

// Writes the header, and all entities in the order of their instance numbers, as ISO 10303-21 text. Neither the
// stream's format nor its locale matter. A number that is not finite and a reference to an entity that was never
// inserted are errors of the program: InternalErrorException.
class IfcPPWriterSTEP
{
public:
    void writeModelToStream(std::ostream& stream, const IfcPPModel& model) const;
};
