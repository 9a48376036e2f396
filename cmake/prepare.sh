# Shared by play and check: installs missing packages and runs the build.
# The path holds no links, because under another name of the folder everything would be compiled again.
root=$(realpath "$(dirname "${BASH_SOURCE[0]}")/..")

# install_packages LIST...
install_packages() {
  local missing
  missing=$(cd "$root" && grep -hv '^#' "$@" |
    grep -vxFf <(dpkg-query -W -f '${db:Status-Status} ${binary:Package}\n' | sed -n 's/^installed \([^:]*\).*/\1/p') || true)
  [ -z "$missing" ] && return
  echo "Installing from Debian's packages:" $missing
  local as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo)
  # The desktop locks files of apt while it looks for updates, and another apt-get while it asks a question. apt-get
  # waits for only some of these locks. After ten minutes in all, it runs anyway and names the lock that it lacks. If
  # only the update fails, for example because of another program's package source, the old lists usually suffice.
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive bash -c '
    locks="/var/lib/dpkg/lock-frontend /var/lib/dpkg/lock /var/lib/apt/lists/lock /var/cache/apt/archives/lock"
    seconds=600 named=
    for command in update "install -y --no-install-recommends $*"; do
      while [ $seconds -gt 0 ] &&
        holder=$(lslocks -rno INODE,PATH,COMMAND,PID | grep -m1 -Ff <(stat -c "%i %n" $locks 2>/dev/null)); do
        holder=${holder#* * }
        [ "$holder" = "$named" ] ||
          echo "Waiting for ${holder% *} (process ${holder#* }). It may be asking a question in another window."
        named=$holder
        sleep 5
        seconds=$((seconds - 5))
      done
      apt-get -q -o DPkg::Lock::Timeout=$seconds $command
    done' bash $missing ||
    { echo "These packages are needed. To install them, run as root: apt-get install" $missing >&2; exit 1; }
}

# Gives what root has made in build/ to the owner of the checkout, who may be the next to build.
give_build_to_owner() {
  [ "$(id -u)" != 0 ] || chown -Rf --from=0 --reference="$root" "$root/build" || true
}

# explain_write_access FILE
# Says what helps if FILE cannot be written. The command that failed has already named the reason.
explain_write_access() {
  local path=$1
  while [ ! -e "$path" ]; do path=$(dirname "$path"); done
  if findmnt -O ro -T "$path" >/dev/null; then
    echo "The game is built in its own folder, but this disk is read-only. Copy the project to another disk."
  elif [ -w "$path" ]; then
    return
  elif [ -O "$path" ]; then
    echo "The game is built in its own folder. To allow that, run: chmod -R u+w ${root@Q}"
  else
    local owner
    owner=$(stat -c %U "$path")
    echo "$path belongs to $owner. Start as $owner, or copy the project to a folder of your own."
  fi
}

# Prints the path under which CMake and Ninja find the project. They misread some characters: the build fails, or compiles
# everything again at every start. A path with such a character is replaced by a link. It lies in the home folder, or in
# /tmp if the home folder cannot be written.
plain_root() {
  local path=$root misread=$']["\'`&|;<>#$*?^' folder
  if [[ $root == *[$misread]* ]]; then
    for folder in ~/.cache/tavrin "/tmp/tavrin-$(id -u)"; do
      path=$folder/$(md5sum <<<"$root" | cut -d ' ' -f 1)
      mkdir -pm 700 "$folder" && [ -O "$folder" ] && ln -sfT "$root" "$path" && break
    done 2>/dev/null
  fi
  echo "$path"
}

# build PRESET [TARGET...]
# Without a target, it only configures the preset. Waits for another build of the same preset, because two at once would
# damage their common folder.
build() {
  local preset=$1 cache=build/$1/CMakeCache.txt path ccache_dir
  shift
  path=$(plain_root)
  (
    cd "$path" || exit
    if ! mkdir -p build || ! exec 9>"build/$preset.lock"; then
      explain_write_access "$root/build/$preset.lock" >&2
      exit 1
    fi
    trap give_build_to_owner EXIT
    flock 9 2>/dev/null || true  # some network drives have no locks
    # ccache fails if it cannot write to its cache, for example because the home folder is read-only.
    if ccache_dir=$(ccache -k cache_dir 2>/dev/null) &&
      ! { mkdir -p "$ccache_dir" && [ -w "$ccache_dir" ]; } 2>/dev/null; then
      export CCACHE_DISABLE=1
    fi
    # CMake refuses to work in a folder that was moved or copied, as long as this file names the old path. Without
    # build.ninja, the first configuration failed, and what it missed, for example on a full disk, must not last.
    if [ ! -e "build/$preset/build.ninja" ] || ! grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$path" "$cache"; then
      rm -f "$cache"
    fi
    cmake --preset "$preset" >/dev/null && { [ $# = 0 ] || cmake --build --preset "$preset" --target "$@"; }
  )
}
