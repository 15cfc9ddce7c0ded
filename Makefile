# The two commands of the README, and what else is worth a short name. Behind them is plain CMake: see CMakePresets.json.
.PHONY: demo test sanitize bench format configure-release configure-sanitize packages
MAKEFLAGS += --no-print-directory

demo: configure-release
	@cmake --build --preset release --target refhost
	build/bin/refhost export build/house.ifc
	build/bin/refhost convert build/house.ifc build/house-again.ifc
	@echo "Open build/house.ifc and build/house-again.ifc in any IFC viewer. build/bin/refhost import FILE lists what is in a file."

test: configure-release
	@cmake --build --preset release
	@ctest --preset release

sanitize: configure-sanitize
	@cmake --build --preset sanitize
	@ctest --preset sanitize

bench: configure-release
	@cmake --build --preset release --target benchmarks

format:
	@git ls-files '*.h' '*.cpp' | xargs clang-format -i

configure-release configure-sanitize: configure-%: packages
	@cmake --preset $* >build/configure.log 2>&1 || { cat build/configure.log; exit 1; }

packages:
	@mkdir -p build
	@tools/install-packages
