# Shared by ./play and ./test: installs what is missing and builds a preset. Source it from the repository's root.

# Installs the packages of packages.txt that this machine lacks; asks the package mirror only then.
install_missing() {
  local wanted missing
  wanted=$(grep -v '^#' tools/build/packages.txt | xargs -n1 | sort -u)
  missing=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u |
    comm -13 - <(echo "$wanted"))
  [ -z "$missing" ] && return 0
  local as_root=""
  [ "$(id -u)" = 0 ] || as_root=sudo
  echo "installing: "$missing
  # shellcheck disable=SC2086
  $as_root apt-get -q update >/dev/null &&
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get -q install -y --no-install-recommends $missing >/dev/null
}

# build PRESET [TARGET...]: configures build/PRESET once and builds the targets (all without any).
build() {
  local preset=$1
  shift
  # Configuring again is cheap and finds new files; its chatter is shown only when it fails.
  mkdir -p "build/$preset"
  cmake --preset "$preset" >"build/$preset/configure.log" 2>&1 || { cat "build/$preset/configure.log"; return 1; }
  cmake --build "build/$preset" ${1:+--target "$@"}
}
