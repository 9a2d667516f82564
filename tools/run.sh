# Sourced by the commands in the root. `build` builds programs; `run` also starts one, with the arguments that follow.

. tools/packages.sh

build() {
    need "${build_packages[@]}"
    echo "Building"
    [ -f build/release/build.ninja ] || cmake --preset release >/dev/null
    cmake --build --preset release --target "$@"
}

run() {
    build "$1"
    exec "build/release/app/$1" "${@:2}"
}
