#pragma once

#include <set>
#include <string>

class IfcPPModel;
class IfcPPObject;

namespace aec {

class CIfcImportResult;

// The report of an import, in the log of the process. Hosts and their users read these lines.
struct CIfcImportLogger
{
    static void logImportStarted(const std::wstring& fileName);
    static void logImportFinished();
    static void logImportSummary(const CIfcImportResult& result, const std::set<int>& unsupported,
                                 const IfcPPModel& model);
    // What ended the import of an entity. An exception that names an entity of its own names that one.
    static void logImportError(const std::exception& error, const IfcPPObject& entity);
};

} // namespace aec
