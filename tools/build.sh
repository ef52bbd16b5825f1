# Sourced by run, test and bench: installs what is missing, then configures and builds one preset.
# build PRESET [TARGET...]

install_packages()
{
    local wanted missing=() sudo=()
    wanted=$(grep -v '^#' tools/packages.txt)
    for package in $wanted; do
        [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0
    echo "Installing ${missing[*]}"
    [ "$(id -u)" = 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -qq
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

build()
{
    local preset=$1
    shift
    install_packages
    cmake --preset "$preset" >/dev/null
    cmake --build --preset "$preset" ${1:+--target "$@"} | show_progress "$preset"
    return "${PIPESTATUS[0]}"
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
                printf "Building (%s), which takes some minutes the first time: %3d %%$end" "$1" "$percent" >&2
            shown=$percent
        elif [ "$line" != "ninja: no work to do." ]; then
            echo "$line" >&2
        fi
    done
    [ "$shown" = -1 ] || [ "$step" != 1 ] || echo >&2
}
