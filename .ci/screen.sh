# Sourced by the checks that play the real program with the mouse, on a virtual screen of their own.
. tools/prepare.sh

# Starts the script again on such a screen. Installs what that needs.
on_virtual_screen() {
    if [ -n "${ON_VIRTUAL_SCREEN:-}" ]; then return; fi
    if ! hash xvfb-run xauth xdotool 2>/dev/null; then
        install_packages xvfb xauth xdotool libxi6 libxrandr2 libxcursor1 libxfixes3 libxss1
    fi
    # The server would restart whenever a search for the window has left it without clients, and drop a game that just connects.
    ON_VIRTUAL_SCREEN=1 exec xvfb-run --auto-servernum --server-args='-screen 0 1280x1024x24 -noreset' "$0"
}

# Starts the game with a command, its log in $log and its process in $game.
start() {
    "$@" >"$log" 2>&1 &
    game=$!
}

fail() {
    grep -E -A4 '^(Error|Exception)' "$log" | head -20 || true
    tail -40 "$log"
    echo "$(basename "$0"): $1"
    exit 1
}

# Repeats a command for at most so many seconds, as long as the game runs.
within() {
    local end=$((SECONDS + $1))
    until "${@:2}"; do
        if ((SECONDS > end)) || ! kill -0 "$game" 2>/dev/null; then return 1; fi
        sleep 0.5
    done
}

# After the game was told to close: it must do so within two minutes, and without ever having logged an error.
await_end() {
    local end=$((SECONDS + 120))
    while kill -0 "$game" 2>/dev/null; do
        ((SECONDS < end)) || fail "it didn't close"
        sleep 0.1
    done
    wait "$game" || fail "it didn't end in order"
    if is_logged '^(Error|Exception)'; then fail "it logged an error"; fi
}

find_window() { window=$(xdotool search --onlyvisible --name '^Topple Beach$' 2>/dev/null | tail -1) && [ "$window" ]; }

is_logged() { grep -qE "$1" "$log"; }

# How the mouse button is pressed, in the words of xdotool.
press='mousedown 1 sleep 0.1 mouseup 1'
click() { find_window && xdotool windowfocus "$window" mousemove --window "$window" "$1" "$2" $press; }

# To be repeated: shoots along the lowest row of toys of the first level, until the log has such a line.
shots=0
shoot_until() {
    local columns=(270 140 400 205 335)
    click "${columns[shots++ % 5]}" 580
    is_logged "$1"
}
