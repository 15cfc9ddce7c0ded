# The IFC entity classes and tables, written from the schema by a tool of our own before anything that includes them is
# compiled.
add_executable(dorvane_ifc_classes tools/ifc-classes.cpp)
target_compile_options(dorvane_ifc_classes PRIVATE -O0) # it runs for a moment

set(schema ${PROJECT_SOURCE_DIR}/src/ifc2x3/schema/IFC2X3.txt)
set(folder ${PROJECT_BINARY_DIR}/generated/ifc2x3)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${schema})
file(STRINGS ${schema} entities REGEX "^(abstract )?Ifc[A-Za-z0-9]+( : Ifc[A-Za-z0-9]+)?$")
list(TRANSFORM entities REPLACE "^abstract | :.*" "")
set(headers Forward Types Entities ${entities})
list(TRANSFORM headers REPLACE "(.+)" "${folder}/\\1.h")
set(sources Classes1 Classes2 Classes3 Classes4 Tables)
list(TRANSFORM sources REPLACE "(.+)" "${folder}/\\1.cpp")

add_custom_command(OUTPUT ${sources} ${headers} COMMAND dorvane_ifc_classes ${schema} ${folder} DEPENDS dorvane_ifc_classes ${schema}
    COMMENT "Writing the IFC classes" VERBATIM)
target_sources(dorvane_ifc2x3 PRIVATE ${sources} ${headers})
target_include_directories(dorvane_ifc2x3 PUBLIC $<BUILD_INTERFACE:${PROJECT_BINARY_DIR}/generated>)
