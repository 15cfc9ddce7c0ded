# Hosts call a target by the same name, dorvane::NAME, whether they find an installed copy or build the sources.
function(publish target name)
    set_target_properties(${target} PROPERTIES EXPORT_NAME ${name})
    add_library(dorvane::${name} ALIAS ${target})
endfunction()

# A room is a folder of src/ and a static library of the same name, the target dorvane_NAME. Its sources are found by
# themselves, so a new file needs no line here. Each room links the rooms declared before it.
set_property(GLOBAL PROPERTY ROOMS)

# What most files include in the end, and what hardly ever changes.
set(PRECOMPILED <algorithm> <array> <cmath> <cstdint> <functional> <map> <memory> <numbers> <optional> <set> <span>
    <string> <string_view> <unordered_map> <utility> <variant> <vector> <boost/container/flat_map.hpp>
    <boost/exception/info.hpp> <boost/smart_ptr/intrusive_ptr.hpp> <boost/throw_exception.hpp>)

# The compiler cache would read all 100 MB of precompiled headers for each file that it looks up, which takes longer than
# the rest. It takes this instead: what they are made of.
function(sign_precompiled_headers target)
    string(SHA256 sum "${PRECOMPILED} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_CXX_FLAGS} ${CMAKE_BUILD_TYPE} ${Boost_VERSION}
        ${GTest_VERSION} ${DORVANE_SANITIZE}")
    file(WRITE ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum "${sum}\n")
endfunction()

function(room name)
    cmake_parse_arguments(ROOM "" "" "LINKS;SYSTEM" ${ARGN})
    get_property(below GLOBAL PROPERTY ROOMS)
    list(TRANSFORM below PREPEND dorvane_ OUTPUT_VARIABLE libraries)
    list(APPEND libraries ${ROOM_LINKS})
    set(target dorvane_${name})
    set(include $<BUILD_INTERFACE:${PROJECT_SOURCE_DIR}/src>)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${name}/*.cpp)
    if(sources)
        add_library(${target} STATIC ${sources})
        set_target_properties(${target} PROPERTIES OUTPUT_NAME ${name})
        target_compile_features(${target} PUBLIC cxx_std_20)
        target_include_directories(${target} PUBLIC ${include})
        target_include_directories(${target} SYSTEM PRIVATE ${ROOM_SYSTEM})
        target_link_libraries(${target} PUBLIC ${libraries})
        # All rooms share the precompiled headers of the lowest one.
        if(below)
            target_precompile_headers(${target} REUSE_FROM dorvane_base)
        else()
            target_precompile_headers(${target} PRIVATE ${PRECOMPILED})
            sign_precompiled_headers(${target})
        endif()
    else()
        add_library(${target} INTERFACE)
        target_include_directories(${target} INTERFACE ${include})
        target_link_libraries(${target} INTERFACE ${libraries})
    endif()
    publish(${target} ${name})
    set_property(GLOBAL PROPERTY ROOMS ${name} ${below})
endfunction()
