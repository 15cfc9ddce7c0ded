#pragma once

namespace aec {

class CProjectExportContext;
class IObjectProvider;
class IProject;
struct CIfcExportSettings;

// What every file has: the owner history, units, representation contexts, the project and its building. Comes before
// everything else and sets the context's project entities.
void exportProjectData(const IProject& project, const CIfcExportSettings& settings, CProjectExportContext& context);

// The building's storeys, one for each level.
void exportLevels(const IObjectProvider& objects, CProjectExportContext& context);

} // namespace aec
