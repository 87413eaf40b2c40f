# Shared by the scripts beside it. HOLDFAST_PRESET chooses the CMake preset; release by default.
# shellcheck shell=bash
set -euo pipefail

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
preset=${HOLDFAST_PRESET:-release}
build_dir=$root/build/$preset

# Builds the given targets. It reads nothing and writes only to standard error, which leaves standard input and
# output to the program that is run next. The lock lets several scripts start at once.
build() {
    case $preset in
    play) "$root/scripts/setup" --play ;;
    sanitize | tsan | fuzz) "$root/scripts/setup" --ci ;;
    *) "$root/scripts/setup" ;;
    esac </dev/null
    mkdir -p "$build_dir"
    (
        flock 9
        cd "$root"
        [[ -f $build_dir/build.ninja ]] || cmake --preset "$preset"
        cmake --build "$build_dir" --target "$@" -- --quiet | { grep -v '^ninja: no work to do' || true; }
    ) 9>"$build_dir/.lock" </dev/null >&2
}
