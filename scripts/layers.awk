# Reads layers.txt, and then the includes of all sources as `git grep` prints them. Prints what breaks the order, and fails.

function folder_of(path) {
    while (!(path in tier) && sub("/[^/]*$", "", path)) {}
    return path
}

FNR == 1 { file++ }
file == 1 && /^#/ { next }
file == 1 && $2 == "->" { allowed[$1 " -> " $3] = $4; next }
file == 1 { for (i = 1; i <= NF; i++) tier[$i] = FNR; next }

{
    split($0, part, /:#include "|"/)
    from = folder_of(part[1])
    to = folder_of(part[2])
    if (!(from in tier) || !(to in tier) || tier[to] >= tier[from]) next
    pair = from " -> " to
    found[pair]++
    lines[pair] = lines[pair] "\n    " part[1] " includes " part[2]
}

END {
    for (pair in found) if (!(pair in allowed)) allowed[pair] = 0
    for (pair in allowed) {
        if (found[pair] > allowed[pair]) {
            print "Upward includes, " pair ": " found[pair] " instead of " allowed[pair] lines[pair]
            failed = 1
        } else if (found[pair] < allowed[pair]) {
            print "Upward includes, " pair ": write " found[pair] + 0 " in scripts/layers.txt"
            failed = 1
        }
    }
    exit failed
}
