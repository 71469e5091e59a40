# What run, test and drive share.
ROOT=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1

# .NET can do nothing without its folder for temporary files, and doesn't say so.
[ -w "${TMPDIR:-/tmp}" ] || unset TMPDIR

# .NET's own installer leaves it where PATH doesn't lead.
DOTNET=$(command -v dotnet || true)
if compgen -G ~/".dotnet/sdk/10.*" >/dev/null && [[ ! $("${DOTNET:-true}" --list-sdks) =~ (^|$'\n')10\. ]]; then
  DOTNET=~/.dotnet/dotnet
fi

# What is built here looks for .NET in the system's folders, unless it is told where. This stays empty for another version.
export DOTNET_ROOT=$("${DOTNET:-true}" --list-runtimes |
  sed -n 's,^Microsoft\.NETCore\.App 10\..* \[\(.*\)/shared/.*,\1,p' | tail -n 1)

# Some Python environments bring an ffmpeg of their own, without H.264. Debian's is the one that gets installed.
! command -v dpkg-query >/dev/null || export PATH=/usr/bin:$PATH

CONTENT_PACKAGES="fonts-noto-cjk fonts-noto-color-emoji fonts-quicksand ffmpeg libmp3lame0 fluid-soundfont-gm"
TEST_PACKAGES="pulseaudio pulseaudio-utils"
WINDOW_PACKAGES="libgl1 libasound2-plugins libxcursor1 libxi6 libxkbcommon0 zenity"

say() { echo "== $*"; }

fail() {
  echo "$*" >&2
  exit 1
}

program() { echo "$ROOT/build/dotnet/bin/$1/debug/Vesk.$1"; }

is_installed() { [[ $(dpkg-query -W -f '${Status}\n' "$1" 2>/dev/null || true) == *"ok installed"* ]]; }

check_dotnet() {
  [ -n "$DOTNET" ] || fail "The .NET 10 SDK is needed, and 'dotnet' was not found."
  [ -n "$DOTNET_ROOT" ] || fail "The .NET 10 SDK is needed, and $DOTNET is another version."
}

# After 'sudo ./run' root owns folders to which nothing can be added; its files in the user's own ones get replaced. Others'
# checkouts are as their owners want them.
check_build() {
  [ -O "$ROOT" ] || return 0
  [ -z "$(find "$ROOT/build/" -type d ! -user "$(id -u)" ! -writable -print -quit 2>/dev/null)" ] ||
    fail "Another user owns what was built here, as after 'sudo ./run'. Please take it back:
$(printf 'sudo chown -R %q %q' "$(id -un)" "$ROOT/build/")"
}

install_missing() {
  check_dotnet
  if ! command -v dpkg-query >/dev/null; then
    say "This is no Debian system; these packages, or their like, are needed: $*"
    return
  fi

  local missing=() as_root=() package
  for package in "$@"; do
    is_installed "$package" || missing+=("$package")
  done
  [ ${#missing[@]} -gt 0 ] || return 0

  local advice="Please have these packages installed: apt-get install --no-install-recommends ${missing[*]}"
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "$advice"
    as_root=(sudo)
    [ -t 0 ] || as_root+=(-n)
  fi
  say "Installing ${missing[*]}"
  "${as_root[@]}" apt-get update -qq || true
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
    apt-get install -y -qq -o DPkg::Lock::Timeout=300 --no-install-recommends --no-remove "${missing[@]}" >/dev/null ||
    fail "$advice"
}

# Passes its input on. In a terminal it also fills a bar with the lines that have MARK, of which there will be TOTAL.
with_bar() {
  local mark=$1 total=$2 kind=$3 made=0 line
  [ -t 2 ] && [ "$total" -gt 0 ] || exec cat
  draw_bar 0 "$total" "$kind" >&2
  while IFS= read -r line; do
    echo "$line"
    [[ $line != *"$mark"* ]] || draw_bar $((made += 1)) "$total" "$kind" >&2
  done
  printf '\r\e[K' >&2
}

draw_bar() {
  local width=40 full rest
  printf -v full '%*s' $((width * $1 / $2)) ''
  printf -v rest '%*s' $((width - ${#full})) ''
  printf '\r%s%s %d of %d %s' "${full// /█}" "${rest// /░}" "$1" "$2" "$3"
}

# Prints nothing but the errors, each once.
build() {
  local output unusable=$'[\'";:*?|\\\\]|%[[:xdigit:]]{2}'
  [[ ! $ROOT =~ $unusable ]] ||
    fail "Please move this folder: .NET can't build below a name that has ${BASH_REMATCH[0]} in it, as in $ROOT"
  output=$(
    set -o pipefail
    "$DOTNET" build "$ROOT/$1" -v m -nodeReuse:false 2>&1 | with_bar ' -> ' "$(grep -sc csproj "$ROOT/$1")" projects
  ) && return
  if [[ $output == *NU1301* ]]; then
    echo "This version needs new packages, and their source can't be reached. Please connect to the internet once." >&2
    return 1
  fi
  echo "$output" | grep -E ': error |^error' | sed 's/ \[[^]]*proj\]$//' | sort -u >&2 || echo "$output" >&2
  return 1
}

# Songs, sounds and videos are cached by their content, so only the first time is slow.
render() { (cd "$ROOT" && "$(program Songs)" build "$@"); }

pack() { "$(program Pack)"; }

# refresh WORK MADE SOURCES... leaves the work out while its sources are as they were when it last began, and all that it made in
# the folders MADE of build/ is still there. Asking compiler and packer whether anything has changed takes much longer.
refresh() {
  local work=$1 made=$2 stamp="$ROOT/build/$1.stamp" sources
  shift 2

  # The time of a file's last change can't be set back, as that of its last writing can. What can't be read may have changed.
  sources=$(cd "$ROOT" && find -L "$@" -printf '%p %C@\n' 2>/dev/null) || rm -f "$stamp"
  if [ -r "$stamp" ] && [ "$sources" = "$(cat "$stamp")" ] && has_all "$stamp.made" $made; then
    return
  fi
  rm -f "$stamp" "$stamp.made"

  # A power cut may damage what isn't on the disk yet.
  "$work" </dev/null && list_made $made >"$stamp.made" && sync -f "$ROOT/build" && echo "$sources" >"$stamp"
}

# Lists the files in those folders of build/ with their sizes, which show what was cut off, or packed without some of its parts.
list_made() { (cd "$ROOT/build" && find "$@" -type f -printf '%p %s\n' 2>/dev/null) || true; }

# has_all LIST MADE... tells whether those folders still have all that was listed. They may have more.
has_all() { ! grep -qvxFf <(list_made "${@:2}") "$1"; }
