# What ./run, ./test and ./workbench share: installing what is missing and building. Sourced, not run.
# Everything that is already done is skipped, so that a second start takes less than a second.

set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/../.."

say() { printf '\033[1;32m%s\033[0m\n' "$*" >&2; }
die() { printf '\033[1;31m%s\033[0m\n' "$*" >&2; exit 1; }

# step WHAT COMMAND...: a line for each step. What the command says goes into a log, which is named when it fails.
step() {
    local log=build/setup.log
    say "$1"
    mkdir -p build
    "${@:2}" > $log 2>&1 || { tail -n 5 $log >&2; die "That failed. $PWD/$log tells more."; }
}

packages="cmake ninja-build pkg-config libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev
    libfmt-dev libspdlog-dev nlohmann-json3-dev libcurl4-openssl-dev libssl-dev libbox2d-dev librsvg2-bin libgl1-mesa-dri
    ca-certificates libgtest-dev libbenchmark-dev"

# The newest clang that is there; 16 is the oldest that builds the game.
find_compiler() {
    compgen -c clang++- | sed -n 's/^clang++-\([0-9]\+\)$/\1/p' | sort -rnu | awk '$1 >= 16 { print; exit }'
}

install_packages() {
    local stamp=build/.packages wanted missing=() package version compiler sudo=()
    wanted=$(echo $packages | md5sum)
    compiler=$(find_compiler)
    [ "$(cat "$stamp" 2>/dev/null)" = "$wanted" ] && [ -n "$compiler" ] && return
    command -v apt-get >/dev/null || die "This script installs with apt-get, as Debian and Ubuntu do. Elsewhere, install: $packages clang npm"
    for package in $packages; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    command -v npm >/dev/null || missing+=(npm)
    # The sanitizers of the tests need the compiler's own runtime.
    if [ -n "$compiler" ] && [ ! -e "$("clang++-$compiler" --print-resource-dir)/lib/linux" ]; then
        missing+=("libclang-rt-$compiler-dev")
    fi
    if [ ${#missing[@]} -gt 0 ] || [ -z "$compiler" ]; then
        if [ "$(id -u)" != 0 ]; then
            command -v sudo >/dev/null || die "Some packages are missing, and installing them needs root: run this as root or install sudo."
            sudo=(sudo)
        fi
        step "Asking which packages there are" "${sudo[@]}" apt-get update
        for version in 19 18 17 16; do
            [ -z "$compiler" ] || break
            apt-cache show "clang-$version" >/dev/null 2>&1 || continue
            compiler=$version missing+=("clang-$version" "libclang-rt-$version-dev")
        done
        step "Installing ${missing[*]}" "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
    fi
    [ -n "$(find_compiler)" ] || die "There is no clang 16 or newer to be had here."
    mkdir -p build
    echo "$wanted" > "$stamp"
}

# fetch WHAT FOLDER: the folder's npm packages, at the versions of its lock file.
fetch() {
    local installed=$2/node_modules/.package-lock.json
    [ -e "$installed" ] && [ ! "$2/package-lock.json" -nt "$installed" ] && return
    step "Fetching $1" env -C "$2" npm ci --ignore-scripts --loglevel=error
    touch "$installed"
}

# Ninja's progress as one line that counts up. What a compiler says stays, what cmake says while it looks for new files goes.
count_up() {
    local line
    while IFS= read -r line; do
        case $line in
            \[*/*\]*) [ ! -t 2 ] || printf '\r\033[K%s' "${line%%]*}]" >&2 ;;
            "ninja: Entering directory"* | "ninja: no work to do." | "-- "*) ;;
            *) printf '%s\n' "$line" >&2 ;;
        esac
    done
    [ ! -t 2 ] || printf '\r\033[K' >&2
}

# Ninja goes by the dates of files, and packages bring their headers with old ones. So a system update would leave behind a
# precompiled header that the compiler refuses for ever. When a header arrived here, its date of change tells.
drop_stale_headers() {
    local header
    for header in "$1"/CMakeFiles/*/cmake_pch.hxx.pch; do
        [ -e "$header" ] || continue
        if [ -n "$(ninja -C "$1" -t deps "${header#"$1"/}" | sed -n 's/^ \+//p' | grep -vF "$PWD/" |
            xargs -r -d '\n' sh -c 'find "$@" -prune -cnewer "$0" -print -quit 2>/dev/null' "$header")" ]; then
            rm "$header"
        fi
    done
}

# build PRESET TARGET...
build() {
    local preset=$1
    shift
    install_packages
    if [ ! -e "build/$preset/build.ninja" ]; then
        step "Setting up the $preset build" env CXX="clang++-$(find_compiler)" cmake --preset "$preset"
        say "Building it; the first time takes minutes"
    fi
    drop_stale_headers "build/$preset"
    ninja -C "build/$preset" "$@" 2>&1 | count_up || die "The $preset build failed."
}

pack_assets() {
    fetch "the pictures" tools/art
    tools/fonts/install build/assets/fonts
    [ -e build/assets/.manifest ] || say "Drawing the pictures"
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
