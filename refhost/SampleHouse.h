#pragma once

namespace refhost {

class Project;

// Fills an empty project with a small house that has something of every kind.
void buildSampleHouse(Project& project);

} // namespace refhost
