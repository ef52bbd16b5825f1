# Sourced by every script that builds: installs what is missing, then configures and builds one preset.
# build PRESET [TARGET...]
set -o pipefail
trap 'exit 130' INT # apt and cmake may end as if all were well

install_packages()
{
    local wanted missing=() sudo=()
    wanted=$(grep -v '^#' tools/packages.txt)
    for package in $wanted; do
        [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0
    echo "Installing ${missing[*]}. Many of them take some minutes."
    [ "$(id -u)" = 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -qq
    "${sudo[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -q --no-install-recommends "${missing[@]}" | sed -n 's/^Need to get/Loading/p'
}

build()
{
    local preset=$1 what="Building ($1), which takes some minutes"
    [ ! -e "build/$1/.ninja_log" ] || what="Building the rest ($1)"
    shift
    install_packages
    cmake --preset "$preset" >/dev/null
    cmake --build --preset "$preset" ${1:+--target "$@"} | show_progress "$what"
}

# Makes one line of the build's steps, which a terminal sees grow and a log gets at each tenth. All else passes.
show_progress()
{
    local line percent shown=-1 step=10 end='\n'
    [ ! -t 2 ] || { step=1 end='\r'; }
    while IFS= read -r line; do
        if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
            [ "${BASH_REMATCH[2]}" -gt 2 ] || continue # it only looks for new files
            percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2] / step * step))
            [ "$percent" = "$shown" ] ||
                printf "%s: %3d %%$end" "$1" "$percent" >&2
            shown=$percent
        elif [ "$line" != "ninja: no work to do." ]; then
            echo "$line" >&2
        fi
    done
    [ "$shown" = -1 ] || [ "$step" != 1 ] || echo >&2
}
