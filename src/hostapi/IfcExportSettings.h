#pragma once

#include <string>

namespace aec {

// Who made the file. Empty texts are allowed.
struct CIfcExportSettings
{
    std::wstring applicationFullName; // an import takes marks only from files with "Tuvel" in it
    std::wstring organisationName;
    std::wstring authorFamilyName;
    std::wstring applicationVersion;
};

} // namespace aec
