#pragma once

#include <string>

namespace aec {
class IModelObject;
}

namespace refhost {

class Project;

// Of an object's body, in mm3.
double getVolume(const Project& project, const aec::IModelObject& object);

// A line for each object of the project: id, kind, name, level, size in mm, volume in m3.
std::string listObjects(const Project& project);

// A line for each kind of object: how many there are.
std::string countObjects(const Project& project);

} // namespace refhost
