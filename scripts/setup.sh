# Sourced by the commands at the repository's root: goes to the root and brings the packages that packages.txt lists.

# The comment at the head of a command is its help.
if [[ " $* " == *" --help "* ]]; then
    sed -n '2,/^[^#]/s/^# \{0,1\}//p' "$0"
    exit
fi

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

# alone PRESET COMMAND...: runs it while nobody else builds that folder. Two builds at once would break each other.
alone() {
    mkdir -p build
    (
        flock -n 9 || {
            echo "Waiting for another build in build/$1."
            flock 9
        }
        "${@:2}"
    ) 9>"build/$1.lock"
}

# make_targets PRESET [TARGET...]: configures when needed and builds; quiet unless something fails.
make_targets() {
    local preset=$1
    shift
    local said
    [ -f "build/$preset/build.ninja" ] || said=$(cmake --preset "$preset" 2>&1) || {
        echo "$said"
        return 1
    }
    cmake --build --preset "$preset" ${1:+--target "$@"}
}

# build PRESET [TARGET...]: ends the command if that fails, with the status by which "git bisect run" skips a commit.
build() {
    alone "$1" make_targets "$@" || exit 125
}

install_missing_packages
