# What ./run, ./test and ./workbench share: installing what is missing and building. Sourced, not run.
# Everything that is already done is skipped, so that a second start takes less than a second.

set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/../.."

say() { printf '\033[1;32m%s\033[0m\n' "$*" >&2; }
die() { printf '\033[1;31m%s\033[0m\n' "$*" >&2; exit 1; }

as_root() {
    if [ "$(id -u)" = 0 ]; then "$@"
    elif command -v sudo >/dev/null; then sudo "$@"
    else die "Some packages are missing, and installing them needs root: run this as root or install sudo."
    fi
}

packages="cmake ninja-build pkg-config lld libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev
    libfmt-dev libspdlog-dev nlohmann-json3-dev libcurl4-openssl-dev libssl-dev librsvg2-bin libgl1-mesa-dri
    ca-certificates libgtest-dev libbenchmark-dev"

# The newest clang that is there; 16 is the oldest that builds the game.
find_compiler() {
    local version
    for version in 21 20 19 18 17 16; do
        if command -v "clang++-$version" >/dev/null; then echo "$version"; return; fi
    done
}

install_packages() {
    local stamp=build/.packages wanted missing=() package
    wanted=$(echo $packages | md5sum)
    [ "$(cat "$stamp" 2>/dev/null)" = "$wanted" ] && [ -n "$(find_compiler)" ] && return
    command -v apt-get >/dev/null || die "This script installs with apt-get (Debian 12, Ubuntu 24.04 or newer). Elsewhere, install: $packages clang npm"
    for package in $packages; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    command -v npm >/dev/null || missing+=(npm)
    if [ ${#missing[@]} -gt 0 ] || [ -z "$(find_compiler)" ]; then
        as_root apt-get update -qq
        if [ -z "$(find_compiler)" ]; then
            for package in 19 18 17 16; do
                if apt-cache show "clang-$package" >/dev/null 2>&1; then
                    missing+=("clang-$package" "libclang-rt-$package-dev")
                    break
                fi
            done
        fi
        say "Installing ${missing[*]}"
        as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >&2
    fi
    local compiler; compiler=$(find_compiler)
    [ -n "$compiler" ] || die "There is no clang 16 or newer to be had here."
    # The sanitizers of the tests need the compiler's own runtime.
    if [ ! -e "$("clang++-$compiler" --print-resource-dir)/lib/linux" ]; then
        as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "libclang-rt-$compiler-dev" >&2
    fi
    mkdir -p build
    echo "$wanted" > "$stamp"
}

# The npm package with the pictures, at the version of its lock file.
install_pictures() {
    local folder=tools/art
    if [ ! -e $folder/node_modules/.package-lock.json ] || [ $folder/package-lock.json -nt $folder/node_modules/.package-lock.json ]; then
        say "Fetching the pictures"
        (cd $folder && npm ci --ignore-scripts --loglevel=error >&2)
        touch $folder/node_modules/.package-lock.json
    fi
}

# build PRESET TARGET...
build() {
    local preset=$1 compiler log
    shift
    install_packages
    compiler=$(find_compiler)
    if [ ! -e "build/$preset/build.ninja" ]; then
        say "Setting up the $preset build"
        CXX="clang++-$compiler" cmake --preset "$preset" > /dev/null
    fi
    # Quiet when there is nothing to do; otherwise a line that counts up.
    ninja -C "build/$preset" --quiet "$@" >&2 || die "The $preset build failed."
}

pack_assets() {
    install_pictures
    tools/fonts/install build/assets/fonts
    build/release/asset-builder assets build/assets --packages tools/art/node_modules >&2 || die "The assets have mistakes."
}

# Packs the assets and, when anything changed, has the game itself look at every page, table, text and picture.
build_assets() {
    local stamp=build/.checked
    pack_assets
    if [ ! -e $stamp ] || [ -n "$(find build/assets build/release/plumora-workbench -newer $stamp -print -quit)" ]; then
        build/release/plumora-workbench check >&2 || die "The assets have mistakes."
        touch $stamp
    fi
}
