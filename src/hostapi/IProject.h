#pragma once

#include <string>

namespace aec {

class IAecStyleSource;
class IConnectorsProvider;
class IGeometryModelStorage;
class IImportTargetSource;
class IMui;
class IObjectProvider;
class IRebarGeometryProvider;
class IShapeGeometrySource;
class IStyleTemplateSource;
class IUserAttributeRegistry;

// What a project offers to the conversions. The host owns all of it and keeps it for the length of a call. An import
// doesn't read the first two, an export doesn't read the last three; the other entries are never null. Lengths are
// millimetres in all of it.
//
// An exception out of one of them costs the object in work, which the log then names, or ends the call. What is no
// std::exception always ends it, and comes out of it: throw such a thing to cancel an export or import.
struct ProjectServices
{
    const IObjectProvider* objectProvider = nullptr;
    IShapeGeometrySource* geometrySource = nullptr;

    IAecStyleSource* styleSource = nullptr;
    const IMui* texts = nullptr;
    IUserAttributeRegistry* userAttributeRegistry = nullptr;
    IConnectorsProvider* connectorsProvider = nullptr;
    IStyleTemplateSource* styleTemplateSource = nullptr;

    IImportTargetSource* importTargetSource = nullptr;
    IRebarGeometryProvider* rebarGeometryProvider = nullptr;
    IGeometryModelStorage* geometryModelStorage = nullptr; // the same that the style source answers with
};

class IProject
{
public:
    virtual ~IProject() = default;
    virtual std::wstring getName() const = 0; // may be empty
    virtual ProjectServices getServices() const = 0;
};

} // namespace aec
