#pragma once

#include "base/Guid.h"

#include <string>

// GUIDs in the compressed form of IFC: 22 characters of 0-9, A-Z, a-z, _ and $, in the order of the GUID's own text.

// Writes the 22 characters and a terminating zero.
void getString64FromGuid(const aec::Guid& guid, char (&buffer)[24]);

// A new random GUID with every call, for entities that take no identity from the host.
std::wstring CreateCompressedGuidString22();
