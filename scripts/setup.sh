# Sourced by the commands at the repository's root: goes to the root and brings the packages that packages.txt lists.
cd "$(dirname "${BASH_SOURCE[0]}")/.."

install_missing_packages() {
    local wanted missing sudo=
    wanted=$(sed 's/#.*//' packages.txt)
    # dpkg-query names only packages that it knows; everything else is missing.
    missing=$(comm -23 <(printf '%s\n' $wanted | sort -u) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -n "$missing" ] || return 0
    [ "$(id -u)" = 0 ] || sudo=sudo
    echo "Installing:" $missing
    $sudo apt-get update -qq
    # With env, because sudo drops the variables in front of it.
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# build PRESET [TARGET...]: configures when needed and builds; quiet unless something fails.
build() {
    local preset=$1
    shift
    local said
    [ -f "build/$preset/build.ninja" ] || said=$(cmake --preset "$preset" 2>&1) || {
        echo "$said"
        return 1
    }
    cmake --build --preset "$preset" ${1:+--target "$@"}
}

install_missing_packages
