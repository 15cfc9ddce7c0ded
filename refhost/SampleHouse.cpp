#include "refhost/SampleHouse.h"

#include "model/elements/Level.h"
#include "refhost/Project.h"

namespace refhost {

void buildSampleHouse(Project& project)
{
    const std::pair<const wchar_t*, double> levels[] = {{L"Ground floor", 0}, {L"Upper floor", 3000}, {L"Attic", 6000}};
    for (const auto& [name, elevation] : levels)
        project.add<aec::drawing::CLevel>([&](aec::drawing::CLevel& level) {
            level.setName(name);
            level.setElevation(elevation);
        });
}

} // namespace refhost
