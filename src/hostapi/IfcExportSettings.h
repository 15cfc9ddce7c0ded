#pragma once

#include <string>

namespace aec {

// Who made the file. Empty texts are allowed.
struct CIfcExportSettings
{
    std::wstring applicationFullName; // an import knows files of this system by "Tuvel" in it
    std::wstring organisationName;
    std::wstring authorFamilyName;
    std::wstring applicationVersion;
};

} // namespace aec
