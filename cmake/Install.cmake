# What a host needs: the shared library, the rooms that both use, the reference host to start from, and their headers.
include(GNUInstallDirs)
include(CMakePackageConfigHelpers)
set(shared_rooms base kernel aecmath values hostapi model)
set(headers ${CMAKE_INSTALL_INCLUDEDIR}/dorvane)
set(package ${CMAKE_INSTALL_LIBDIR}/cmake/dorvane)

install(TARGETS dorvane EXPORT dorvane INCLUDES DESTINATION ${headers})
# The files of these have short names, so they get a folder of their own.
list(TRANSFORM shared_rooms PREPEND dorvane_ OUTPUT_VARIABLE targets)
install(TARGETS ${targets} dorvane_refhost EXPORT dorvane ARCHIVE DESTINATION ${CMAKE_INSTALL_LIBDIR}/dorvane
    INCLUDES DESTINATION ${headers})

list(TRANSFORM shared_rooms PREPEND src/ OUTPUT_VARIABLE folders)
install(DIRECTORY ${folders} refhost DESTINATION ${headers} FILES_MATCHING PATTERN *.h)
install(FILES src/convert/core/IfcExporterCreator.h src/convert/core/IfcImporterCreator.h
    DESTINATION ${headers}/convert/core)

install(EXPORT dorvane NAMESPACE dorvane:: FILE dorvaneTargets.cmake DESTINATION ${package})
file(WRITE ${PROJECT_BINARY_DIR}/dorvaneConfig.cmake [[
include(CMakeFindDependencyMacro)
find_dependency(glog)
find_dependency(Boost 1.74 COMPONENTS filesystem serialization)
find_dependency(Eigen3)
find_dependency(OpenCASCADE)
include(${CMAKE_CURRENT_LIST_DIR}/dorvaneTargets.cmake)
]])
write_basic_package_version_file(${PROJECT_BINARY_DIR}/dorvaneConfigVersion.cmake COMPATIBILITY SameMinorVersion)
install(FILES ${PROJECT_BINARY_DIR}/dorvaneConfig.cmake ${PROJECT_BINARY_DIR}/dorvaneConfigVersion.cmake
    DESTINATION ${package})
