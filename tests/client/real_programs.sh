# For the scripts that run the real client beside the real practice server. Their first arguments are
# the client, the server and the folder with the practice world. Each works in a new folder and at an
# address of its own; the folder and all that the script has started go when it ends.
set -euo pipefail
client=$(realpath "$1") server=$(realpath "$2")
FAKECD=$(realpath "$3")
export FAKECD
folder=$(mktemp -d)
address=127.$((1 + $$ / 65536)).$(($$ / 256 % 256)).$(($$ % 256))
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$folder"' EXIT
cd "$folder"

# Seconds, of which a quiet computer needs a small part.
patience=200

# fail REASON
fail() {
    echo "$1"
    tail -n 30 "$folder/server.log" game.log
    exit 1
}

# until_true COMMAND...: waits until it succeeds, and for no program that has ended.
until_true() {
    local end=$((SECONDS + patience)) program
    until "$@" >/dev/null 2>&1; do
        for program in ${server_process:-} ${client_process:-}; do
            kill -0 "$program" 2>/dev/null || fail "a program has ended before: $*"
        done
        ((SECONDS < end)) || fail "never: $*"
        sleep 0.1
    done
}

# logged PATTERN: prints how many lines of the server's log match.
logged() { grep -c "$1" "$folder/server.log" || true; }

# has_logged PATTERN [TIMES]
has_logged() { (($(logged "$1") >= ${2:-1})); }

# start_server OPTION...
start_server() {
    "$server" --address "$address" --log "$folder/server.log" "$@" &
    server_process=$!
    until_true has_logged "^listens"
}

# start_client SWITCH...
start_client() {
    "$client" -M "$address" "$@" &
    client_process=$!
}

# A sanitizer's report, too, changes the status.
expect_client_to_end() {
    wait "$client_process" || fail "the client ends with status $?"
    client_process=
}

end_client() {
    kill "$client_process"
    expect_client_to_end
}
