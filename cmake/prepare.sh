# Shared by play and check: installs missing packages and runs the build.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# install_packages LIST...
install_packages() {
  local missing
  missing=$(cd "$root" && grep -hv '^#' "$@" |
    grep -vxFf <(dpkg-query -W -f '${db:Status-Status} ${binary:Package}\n' | sed -n 's/^installed \([^:]*\).*/\1/p') || true)
  [ -z "$missing" ] && return
  echo "Installing from Debian's packages:" $missing
  local root_rights=()
  [ "$(id -u)" = 0 ] || root_rights=(sudo)
  "${root_rights[@]}" apt-get -q update
  "${root_rights[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -q install -y --no-install-recommends $missing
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
