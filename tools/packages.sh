# Sourced by the commands in the root. `need` installs the Debian packages that are missing, and only those.
# Where it cannot, it names them and goes on: the machine may have the same under other names.

export HOME=${HOME:-~} # the compiler's and the pictures' caches lie there, also for a user who has set none

need() {
    local missing=()
    for package in "$@"; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0
    local root=()
    [ "$(id -u)" -eq 0 ] || root=(sudo)
    if command -v apt-get >/dev/null; then
        echo "Installing: ${missing[*]}"
        "${root[@]}" apt-get update -qq || true # one source that is down need not hold the others up
        "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null &&
            return 0
    fi
    echo "These packages of Debian 12, or their like, are needed and were not installed: ${missing[*]}" >&2
}

build_packages=(
    clang-16 cmake ninja-build ccache mold pkg-config
    nlohmann-json3-dev libboost1.81-dev libssl-dev zlib1g-dev libzip-dev libpugixml-dev libgtest-dev libbenchmark-dev
    libsdl2-dev libsdl2-image-dev libpng-dev libgles-dev libegl1 libgl1-mesa-dri librsvg2-bin
    libfreetype-dev fonts-comfortaa fonts-wqy-microhei
    libsdl2-mixer-dev sox libsox-fmt-base abcmidi fluidsynth fluidr3mono-gm-soundfont
    libcurl4-openssl-dev libcpp-httplib-dev libsqlite3-dev
)

# The address and undefined-behaviour checkers, what runs the core as on a phone, and scripts for the developers' tools
check_packages=(libclang-rt-16-dev g++-aarch64-linux-gnu qemu-user python3-minimal)
