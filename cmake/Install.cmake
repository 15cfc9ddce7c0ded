# What a host needs: the library, the model it shares with it, the reference host to start from, and their headers.
include(GNUInstallDirs)
set(headers ${CMAKE_INSTALL_INCLUDEDIR}/dorvane)
install(TARGETS base kernel aecmath values ifc2x3 hostapi model dorvane refhost_core EXPORT dorvane
    INCLUDES DESTINATION ${headers})
install(EXPORT dorvane NAMESPACE dorvane:: FILE dorvaneTargets.cmake DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/dorvane)
install(DIRECTORY src/ DESTINATION ${headers} FILES_MATCHING PATTERN *.h)
install(DIRECTORY refhost DESTINATION ${headers} FILES_MATCHING PATTERN *.h)
file(WRITE ${PROJECT_BINARY_DIR}/dorvaneConfig.cmake [[
include(CMakeFindDependencyMacro)
find_dependency(glog)
find_dependency(Boost 1.74 COMPONENTS filesystem serialization)
find_dependency(Eigen3)
find_dependency(OpenCASCADE)
include(${CMAKE_CURRENT_LIST_DIR}/dorvaneTargets.cmake)
]])
install(FILES ${PROJECT_BINARY_DIR}/dorvaneConfig.cmake DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/dorvane)
