# Shared by play and check: detects missing packages and runs the build.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

install_packages() {
  local missing
  missing=$(grep -vxFf <(dpkg-query -W -f '${db:Status-Status} ${binary:Package}\n' | sed -n 's/^installed \([^:]*\).*/\1/p') \
    "$root/packages.txt" || true)
  [ -z "$missing" ] && return
  echo "Installing from Debian's packages:" $missing
  local root_rights=()
  [ "$(id -u)" = 0 ] || root_rights=(sudo)
  "${root_rights[@]}" apt-get -q update
  "${root_rights[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -q install -y --no-install-recommends $missing
}

# build PRESET TARGET...
build() {
  local preset=$1
  shift
  (cd "$root" && cmake --preset "$preset" >/dev/null && cmake --build --preset "$preset" --target "$@")
}
