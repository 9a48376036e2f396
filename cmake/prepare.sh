# Shared by play and check: installs missing packages and runs the build.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# install_packages LIST...
install_packages() {
  local missing
  missing=$(cd "$root" && grep -hv '^#' "$@" |
    grep -vxFf <(dpkg-query -W -f '${db:Status-Status} ${binary:Package}\n' | sed -n 's/^installed \([^:]*\).*/\1/p') || true)
  [ -z "$missing" ] && return
  echo "Installing from Debian's packages:" $missing
  local as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo)
  # While the desktop looks for updates, it holds locks for which apt-get does not wait by itself. If the update fails,
  # for example because of another program's package source, the lists that are there usually suffice.
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive sh -c '
    for command in update "install -y --no-install-recommends $*"; do
      while lslocks -no PATH | grep -q "^/var/.*/apt/.*lock$"; do
        echo "Waiting for another program that looks for updates..."
        sleep 5
      done
      apt-get -q -o DPkg::Lock::Timeout=600 $command
    done' sh $missing ||
    { echo "These packages are needed. To install them, run as root: apt-get install" $missing >&2; exit 1; }
}

# build PRESET TARGET...
# Waits for another build of the same preset, because two at once would damage their common folder.
build() {
  local preset=$1
  shift
  mkdir -p "$root/build"
  (
    cd "$root"
    flock 9
    cmake --preset "$preset" >/dev/null && cmake --build --preset "$preset" --target "$@"
  ) 9>"$root/build/$preset.lock"
}
