# The two commands of the README. Everything behind them is plain CMake: see CMakePresets.json.
.PHONY: demo test sanitize bench format packages
MAKEFLAGS += --no-print-directory

demo: packages
	@cmake --preset release >build/configure.log 2>&1 || { cat build/configure.log; exit 1; }
	@cmake --build --preset release --target refhost
	build/bin/refhost export build/house.ifc
	build/bin/refhost convert build/house.ifc build/house-again.ifc

test: packages
	@cmake --preset release >build/configure.log 2>&1 || { cat build/configure.log; exit 1; }
	@cmake --build --preset release
	@ctest --preset release

sanitize: packages
	@mkdir -p build/sanitize
	@cmake --preset sanitize >build/sanitize/configure.log 2>&1 || { cat build/sanitize/configure.log; exit 1; }
	@cmake --build --preset sanitize
	@ctest --preset sanitize

bench: packages
	@cmake --preset release >build/configure.log 2>&1 || { cat build/configure.log; exit 1; }
	@cmake --build --preset release --target benchmarks

format:
	@git ls-files '*.h' '*.cpp' | xargs clang-format -i

packages:
	@mkdir -p build
	@tools/install-packages
