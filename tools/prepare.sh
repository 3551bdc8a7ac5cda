# Sourced by ./simulate, ./check and .ci/run: finds or installs the packages and builds the project in build/.
program_packages="g++ cmake ninja-build libblas-dev liblapack-dev libmatio-dev uthash-dev"
test_packages="libgtest-dev python3-scipy octave fonts-freefont-otf locales"

missing() {
    for package in "$@"; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || printf '%s ' "$package"
    done
}

install_packages() {
    [ -n "$(ls /var/lib/apt/lists/*_Packages* 2>/dev/null)" ] || apt-get -q update
    # Lists that are older than the archive name files that are gone.
    DEBIAN_FRONTEND=noninteractive apt-get -q install -y --no-install-recommends "$@" ||
        { apt-get -q update && DEBIAN_FRONTEND=noninteractive apt-get -q install -y --no-install-recommends "$@"; }
}

# All are installed at once: libblas-dev must come before SciPy or with it, which would bring another BLAS.
need() {
    local packages
    packages=$(missing "$@")
    [ -n "$packages" ] || return 0
    if [ "$(id -u)" = 0 ]; then
        install_packages $packages || exit 1
    elif [ "$packages" != "ninja-build " ] || ! command -v make ninja >/dev/null; then    # make will do
        echo "Missing packages: $packages" >&2
        echo "Install them with: sudo apt-get install --no-install-recommends $packages" >&2
        exit 1
    fi
}

configure() {
    local generator=()
    [ -e build/CMakeCache.txt ] || { command -v ninja >/dev/null && generator=(-G Ninja); }
    if ! cmake -S . -B build "${generator[@]}" >build.log 2>&1; then
        cat build.log >&2
        rm -rf build.log build/configure.log build/CMakeCache.txt build/CMakeFiles    # the next one begins anew
        exit 1
    fi
    mv build.log build/configure.log    # stands for a build folder that is complete
}

build() {
    cmake --build build --parallel "$(nproc)" "$@" || exit 1
}
