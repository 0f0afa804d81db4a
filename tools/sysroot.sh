# For ./check --arm, after workshop.sh: Debian's libraries for armhf. They are unpacked below build/ and not
# installed, for several of them cannot stand beside the machine's own.

# make_sysroot FOLDER; one that holds the same packages is left as it is.
make_sysroot() {
    local root=$1 packages said link
    packages=$(packages_of cmake/packages.txt | grep '^lib' | paste -sd,)
    packages+=,libstdc++-$(arm-linux-gnueabihf-g++ -dumpversion)-dev
    [[ -f $root/packages && $(<"$root/packages") == "$packages" ]] && return

    say "Unpacking the libraries for ARM into $root"
    rm -rf "$root" && mkdir -p "$root" || return
    # The machine's own sources of Debian; those of other makers may have nothing for ARM.
    if ! said=$(apt-get indextargets --no-release-info --format 'deb $(REPO_URI) $(RELEASE) $(COMPONENT)' |
        grep -E " $(source /etc/os-release && echo "$VERSION_CODENAME")(-updates|-security)? main$" | sort -u |
        mmdebstrap --mode=chrootless --skip=check/chrootless --variant=extract --architectures=armhf \
            --include="$packages" '' "$root" - 2>&1); then
        say "$(tail -n 15 <<<"$said")"
        return 1
    fi

    # The emulator looks here before it looks at the machine, and an absolute link would lead out of here.
    rm -rf "${root:?}"/{dev,tmp,var}
    [[ -e $root/lib ]] || ln -s usr/lib "$root/lib" # since Debian 13 no library's package brings it
    while IFS= read -r -d '' link; do
        ln -sfnr "$root$(readlink "$link")" "$link"
    done < <(find "$root" -type l -lname '/*' -print0)
    echo "$packages" >"$root/packages"
}
