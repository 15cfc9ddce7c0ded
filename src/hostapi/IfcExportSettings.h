#pragma once

#include <string>

namespace aec {

// Who made the file. Empty texts are allowed.
struct CIfcExportSettings
{
    // Keep "Tuvel" in it, beside your own name: an import knows by that which files this library wrote. Others lose
    // their marks, and some of their doors and windows come with a style of their own.
    std::wstring applicationFullName;
    std::wstring organisationName;
    std::wstring authorFamilyName;
    std::wstring applicationVersion;
};

} // namespace aec
