# Sourced by ./play, ./test and the checks in .ci: sees to it that what the game needs is there, or names what is missing.

# Where installers put the SDK: a terminal that was open before doesn't look there.
PATH=$PATH:/usr/local/share/dotnet:/usr/share/dotnet:${HOME:-}/.dotnet

# .NET divides lists of files at colons and semicolons, also in their names, and takes the %20 in one for a space.
need_plain_folder() {
    if [[ $PWD != *[:\;%]* ]]; then return; fi
    echo "The game can't be built in a folder with a colon, a semicolon or a % in its name. Rename it: $PWD" >&2
    exit 1
}

# In the game's folder dotnet answers only if it has an SDK that global.json accepts.
need_dotnet() {
    if dotnet --version >/dev/null 2>&1; then return; fi
    echo "The .NET SDK 10 is missing. Install it from https://dotnet.microsoft.com/download and try again, in a new terminal." >&2
    exit 1
}

# Drawing needs OpenGL 3.3. Linux may lack its libraries; elsewhere it belongs to the system.
need_opengl() {
    [ "$(uname)" = Linux ] || return 0
    if has_opengl; then return; fi
    local packages="libgl1 libegl1 libgl1-mesa-dri libegl-mesa0 libglx-mesa0"
    if command -v apt-get >/dev/null && [ "$(id -u)" = 0 ]; then
        echo "Installing OpenGL ($packages) ..."
        if install_packages $packages; then return; fi
    fi
    echo "OpenGL seems to be missing. On Debian or Ubuntu: sudo apt install $packages" >&2
}

# Tries again, since a server may be busy, or another installation going on.
install_packages() {
    for pause in 10 30 0; do
        if apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "$@" >/dev/null; then
            return
        fi
        sleep $pause
    done
    return 1
}

# The library and a driver, of the system's Mesa or of the card's maker.
has_opengl() {
    local libraries
    libraries=$(PATH="$PATH:/sbin:/usr/sbin" ldconfig -p 2>/dev/null) || return 1
    [[ $libraries == *libEGL.so.1* ]] || return 1
    [[ $libraries == *libEGL_nvidia.so* ]] || compgen -G '/usr/lib*/dri/*_dri.so' >/dev/null || compgen -G '/usr/lib*/*/dri/*_dri.so' >/dev/null
}
