# Sourced by the commands in the root. `run` builds a program and starts it with the arguments that follow.

. tools/packages.sh

run() {
    local program=$1
    shift
    need "${build_packages[@]}"
    echo "Building"
    [ -f build/release/build.ninja ] || cmake --preset release >/dev/null
    cmake --build --preset release --target "$program"
    exec "build/release/app/$program" "$@"
}
