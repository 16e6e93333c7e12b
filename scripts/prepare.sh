# Sourced by ./run, ./test and .ci/run: the packages that the build needs, and the build itself.
# Expects to be sourced in the project's folder.
set -eu

# What root builds here, its owner couldn't build again.
if [ "$(id -u)" = 0 ] && [ "${SUDO_UID:-0}" != 0 ] && [ "$(stat -c %u .)" = "$SUDO_UID" ]; then
  echo "请不要加 sudo，直接运行即可；需要密码时会询问。" >&2
  echo "Please run this without sudo: it asks for the password when it needs it." >&2
  exit 1
fi

packages="g++ cmake ninja-build pkg-config ccache
  qt6-base-dev qt6-webengine-dev qt6-multimedia-dev libgl-dev libxcb1-dev
  qt6-image-formats-plugins qt6-translations-l10n fonts-noto-cjk
  fonts-noto-color-emoji xdg-utils
  libcurl4-openssl-dev libjpeg-dev libpng-dev libtiff-dev liblcms2-dev zlib1g-dev libminizip-dev
  libboost-regex-dev libicu-dev libssl-dev libglib2.0-dev nlohmann-json3-dev
  libgtest-dev libgmock-dev libbenchmark-dev"

# Typing Chinese with fcitx5, and the proxy that is set in GNOME or KDE. Not every release has them,
# and the program runs without.
optional_packages="fcitx5-frontend-qt6 libproxy1-plugin-gsettings libproxy1-plugin-kconfig"

is_installed() {
  dpkg-query -W -f '${Status}' "$1" 2>/dev/null | grep -q 'ok installed'
}

needs_root() {
  echo "Please run this once as root (su -), then start again:" >&2
  echo "  apt-get update; apt-get install -y$missing" >&2
  exit 1
}

# Waits for programs that look for updates or install something; apt-get itself would often give up.
apt_get() {
  while $as_root lslocks -n -o COMMAND,PATH | grep -E ' /var/(lib|cache)/(apt|dpkg)/'; do
    echo "Waiting until that program is through with the packages"
    sleep 10
  done
  $as_root env DEBIAN_FRONTEND=noninteractive apt-get -y "$@"
}

install_packages() {
  missing=
  for package in $packages; do
    is_installed "$package" || missing="$missing $package"
  done
  [ -z "$missing" ] && return
  if ! command -v apt-get >/dev/null; then
    echo "These Debian packages are needed:$missing" >&2
    exit 1
  fi
  as_root=
  if [ "$(id -u)" != 0 ]; then
    as_root=sudo
    command -v sudo >/dev/null || needs_root
  fi
  echo "Installing:$missing"
  $as_root true || needs_root # sudo is there, but not for this user
  apt_get update || echo "Going on with the package lists that are there"
  apt_get install $missing
  for package in $optional_packages; do
    apt_get install --no-install-recommends "$package" || echo "Going on without $package"
  done
}

# A file that another checkout has compiled comes from the cache.
export CCACHE_BASEDIR="$PWD" CCACHE_NOHASHDIR=1

# build FOLDER [cmake options]: configures anew, for the checkout may have been moved since the last
# time, then builds what changed.
build() (
  PATH=/usr/bin:/bin # conda and Homebrew bring compilers and libraries of their own
  folder=$1
  shift
  rm -f "$folder/CMakeCache.txt"
  cmake -S . -B "$folder" -G Ninja "$@" >"$folder.log" 2>&1 || { cat "$folder.log"; exit 1; }
  rm -f "$folder.log"
  cmake --build "$folder"
)
