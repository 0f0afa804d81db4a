# What ./play and ./check have in common; they source this from the project's root. All that it says goes to
# standard error, and it reads nothing: standard input and output are the game's.

say() { printf '%s\n' "$@" >&2; }

fail() {
    say "$@"
    exit 1
}

# need_folder FOLDER [PATH...]: makes it, and says so when it, or what there is of these in it, cannot be written.
need_folder() {
    mkdir -p "$1" 2>/dev/null || true
    local path
    for path in "$@"; do
        [[ -d $1 && (-w $path || ! -e $path) ]] && continue
        say "$path cannot be written."
        [[ ! -e $path || -O $path || ! -O $(dirname "$1") ]] ||
            say "If a ./play with sudo has made it root's, take it back: sudo chown -R $EUID '$1'"
        return 1
    done
}

packages_of() { sed 's/#.*//' "$@" | grep -o '[^ ]*'; }

# install_packages [LIST...]: those of cmake/packages.txt, and of the further lists, that are lacking.
install_packages() {
    if ! command -v dpkg-query >/dev/null; then
        say "This is no Debian; cmake/packages.txt names what the build needs."
        return
    fi
    local lacking
    # Any JDK does, not only the release's own.
    mapfile -t lacking < <(comm -23 <(packages_of cmake/packages.txt "$@" | sort -u) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' |
            sed 's/^openjdk-.*-jdk-headless$/default-jdk-headless/' | sort -u))
    ((${#lacking[@]})) || return 0

    local by_hand="apt-get install ${lacking[*]}"
    local apt=(env DEBIAN_FRONTEND=noninteractive apt-get -qq -y -o DPkg::Lock::Timeout=300)
    if ((EUID != 0)); then
        command -v sudo >/dev/null || fail "Packages are lacking, and there is no sudo. As root, run:" "    $by_hand"
        apt=(sudo "${apt[@]}")
    fi

    say "Installing ${lacking[*]}" "This takes some minutes."
    local said
    said=$("${apt[@]}" update 2>&1 </dev/null) || true # old lists may do
    said+=$'\n'$("${apt[@]}" install --no-install-recommends "${lacking[@]}" 2>&1 </dev/null) && return
    fail "$(tail -n 15 <<<"$said")" "" \
        "These packages could not be installed; the lines above say why. The game is made for Debian 12 and" \
        "later, and needs its package lists, the network and root's rights once. To try by hand, as root:" \
        "    $by_hand"
}

# build PRESET [TARGET...]; without targets, everything.
build() {
    local preset=$1 here=$PWD folder=build fresh='' said
    shift
    need_folder "$PWD/build" build/* build/*/* || exit

    # CMake and Ninja stumble over some characters in a folder's name, or build everything each time. By this link
    # they meet none.
    if [[ $here == *[^a-zA-Z0-9/\ ._+\(\)-]* ]]; then
        here=/tmp/tarnix-$EUID-$(cksum <<<"$PWD" | tr ' ' -)
        ln -sfnT "$PWD" "$here" || exit
    fi

    # What was built before the folder was moved or copied is of no use.
    [[ $preset == play ]] || folder+=/$preset
    [[ ! -e $folder/CMakeCache.txt ]] || grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$here" $folder/CMakeCache.txt ||
        fresh=--fresh

    if ! said=$(cd "$here" && cmake --preset "$preset" $fresh 2>&1 </dev/null); then
        say "$said"
        return 1
    fi
    (cd "$here" && cmake --build --preset "$preset" ${1:+--target} "$@" >&2 </dev/null)
}
