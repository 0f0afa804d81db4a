# What ./play and ./check have in common; they source this from the project's root. All that it says goes to
# standard error, and it reads nothing: standard input and output are the game's.

unset OMP_NUM_THREADS OMP_THREAD_LIMIT # other projects' limits, which nproc obeys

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

# undisturbed COMMAND...: with the system's own tools, and none of what other projects have put into the environment.
# Only the variables below go through; PWD keeps the link by which build() calls a folder. Where the packages are not
# Debian's, the others may be what finds them.
undisturbed() {
    if ! command -v dpkg-query >/dev/null; then
        "$@"
        return
    fi
    local name through=(PATH=/usr/local/bin:/usr/bin:/bin CXX=/usr/bin/g++ PKG_CONFIG=/usr/bin/pkg-config)
    for name in PWD HOME LANG LANGUAGE "${!LC_@}" TERM TMPDIR XDG_CACHE_HOME \
        CMAKE_BUILD_PARALLEL_LEVEL "${!CCACHE_@}"; do
        [[ ! ${!name+set} ]] || through+=("$name=${!name}")
    done
    env -i "${through[@]}" "$@"
}

packages_of() { sed 's/#.*//' "$@" | grep -o '[^ ]*'; }

# install_packages [LIST...]: those of cmake/packages.txt, and of the further lists, that are lacking.
install_packages() {
    if ! command -v dpkg-query >/dev/null; then
        say "This is no Debian; cmake/packages.txt names what the build needs."
        return
    fi
    local lacking
    # Any libcurl does, and any JDK from 11 on, not only the release's own.
    mapfile -t lacking < <(comm -23 <(packages_of cmake/packages.txt "$@" | sort -u) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sed '
            s/^libcurl4-.*-dev$/libcurl4-openssl-dev/
            s/^openjdk-..-jdk-headless$/default-jdk-headless/' | sort -u))
    ((${#lacking[@]})) || return 0

    local by_hand="apt-get install ${lacking[*]}"
    # Java does not install where a slimmed system lacks the folder for its manuals.
    local apt=(env DEBIAN_FRONTEND=noninteractive apt-get -q -y --no-remove -o DPkg::Lock::Timeout=300
        -o DPkg::Pre-Invoke::="mkdir -p /usr/share/man/man1")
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

# memory_left FOLDER: what a control group may still take, in MB; nothing where it has no limit. Files make way.
memory_left() {
    cat "$1"/memory.{max,limit_in_bytes,current,usage_in_bytes,stat} | awk '
        NR == 1 { limit = $1 }
        NR == 2 { used = $1 }
        { sub(/^total_/, ""); size[$1] = $2 }
        END {
            left = limit - used + size["active_file"] + size["inactive_file"]
            if (limit + 0) printf "%.0f\n", left / 1048576
        }' || true
}

# The machine's, in MB, or what this process's groups leave of it.
free_memory() {
    local controllers path
    {
        awk '/^MemAvailable:/ { printf "%.0f\n", $2 / 1024 }' /proc/meminfo
        while IFS=: read -r _ controllers path; do
            [[ ! $controllers || $controllers == *memory* ]] || continue
            while [[ $path ]]; do
                memory_left "/sys/fs/cgroup/$controllers$path"
                path=${path%/*}
            done
            memory_left "/sys/fs/cgroup/$controllers" # a container's own, whatever its path says
        done 2>/dev/null </proc/self/cgroup
    } | sort -n | head -n 1
}

# at_once MB: how many processes of this size: one for each core, or as many as there is memory for.
at_once() {
    local cores fit
    cores=$(nproc) fit=$(($(free_memory) / $1))
    echo $((fit < 1 ? 1 : fit < cores ? fit : cores))
}

need_cmake() {
    local needed there
    needed=$(sed -n 's/^cmake_minimum_required(VERSION \(.*\))/\1/p' CMakeLists.txt)
    there=$(undisturbed cmake --version | sed -n '1s/.* //p')
    printf '%s\n' "$needed" "${there:-$needed}" | sort -VC ||
        fail "The build needs CMake $needed or later, and $(undisturbed sh -c 'command -v cmake') is $there."
}

# build PRESET [TARGET...]; without targets, everything.
build() {
    need_folder "$PWD/build" build/* build/*/* || exit
    build_alone "$@" 9>build/lock
}

build_alone() {
    local preset=$1 here=$PWD folder=build made_for fresh='' cache launcher='' said
    shift
    flock --nonblock 9 || say "Waiting for the other build in this folder."
    flock 9

    # CMake and Ninja stumble over some characters in a folder's name, or build everything each time. By this link
    # they meet none.
    if [[ $here == *[^a-zA-Z0-9/\ ._+\(\)-]* ]]; then
        here=/tmp/tarnix-$EUID-$(cksum <<<"$PWD" | tr ' ' -)
        ln -sfnT "$PWD" "$here" || exit
    fi

    # What was built before the folder was moved or copied, or on another processor, is of no use.
    [[ $preset == play ]] || folder+=/$preset
    made_for="$here $(uname -m) g++" # where the last word lacks, c++ built it, which may be another compiler
    [[ -e $folder/made-for && $(<$folder/made-for) == "$made_for" ]] || fresh=--fresh

    # Where its folder cannot be written, ccache compiles nothing.
    cache=$(undisturbed ccache -k cache_dir 2>/dev/null) &&
        need_folder "$cache" "$cache" "$cache"/*/ "$cache"/*/*/ 2>/dev/null && launcher=ccache
    local -x CCACHE_SLOPPINESS=${CCACHE_SLOPPINESS:-pch_defines,time_macros,include_file_mtime,include_file_ctime}

    if ! said=$(cd "$here" &&
        undisturbed cmake --preset "$preset" $fresh -D CMAKE_CXX_COMPILER_LAUNCHER=$launcher 2>&1 </dev/null); then
        # What CMake has found may be the cause, and must not outlive it. What was compiled stays, unlike with --fresh.
        rm -rf $folder/CMakeCache.txt $folder/CMakeFiles/[0-9]*
        need_cmake
        say "$said"
        return 1
    fi
    echo "$made_for" >$folder/made-for

    # A machine that runs out of memory stands still, and Ninja does not ask how much there is.
    if [[ ! ${CMAKE_BUILD_PARALLEL_LEVEL:-} ]]; then
        local -x CMAKE_BUILD_PARALLEL_LEVEL
        local each=700 # a compiler's memory, in MB
        [[ $preset != sanitized ]] || each=1000
        CMAKE_BUILD_PARALLEL_LEVEL=$(at_once $each)
        # Asked what it would do, Ninja names no more than the look for new files, unless its file has the full path.
        if ((CMAKE_BUILD_PARALLEL_LEVEL < $(nproc))) &&
            [[ $(undisturbed ninja -C $folder -f "$PWD/$folder/build.ninja" -n "$@") == *Building* ]]; then
            say "Compiling on $CMAKE_BUILD_PARALLEL_LEVEL of $(nproc) cores: only $(free_memory) MB of memory are free."
        fi
    fi
    (cd "$here" && undisturbed cmake --build --preset "$preset" ${1:+--target} "$@" >&2 </dev/null)
}
