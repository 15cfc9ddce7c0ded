# fuzz_ifc feeds broken files to the reader until something breaks. Clang 14 can't compile all rooms, so the program takes
# the sources of those that it needs:
#     cmake -G Ninja -B build/fuzz -D CMAKE_CXX_COMPILER=clang++ -D DORVANE_SANITIZE=ON -D DORVANE_FUZZ=ON
#     cmake --build build/fuzz --target fuzz_ifc
#     mkdir -p build/fuzz/finds
#     build/fuzz/bin/fuzz_ifc build/fuzz/finds tests/fuzz/ifc -dict=tests/fuzz/ifc.dict -artifact_prefix=build/fuzz/
get_target_property(base_sources dorvane_base SOURCES)
get_target_property(ifc_sources dorvane_ifc2x3 SOURCES)
add_executable(fuzz_ifc EXCLUDE_FROM_ALL tests/fuzz/ReadIfc.cpp ${base_sources} ${ifc_sources})
target_include_directories(fuzz_ifc PRIVATE src ${PROJECT_BINARY_DIR}/generated)
target_link_libraries(fuzz_ifc PRIVATE Boost::boost Boost::filesystem glog::glog)
target_compile_options(fuzz_ifc PRIVATE -fsanitize=fuzzer-no-link)
target_link_options(fuzz_ifc PRIVATE -fsanitize=fuzzer)
