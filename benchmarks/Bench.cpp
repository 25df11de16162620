#include "benchmarks/Bench.h"

#include <cstdio>
#include <map>
#include <string>

namespace bench {

static std::map<std::string_view, Function>& functions() {
    static std::map<std::string_view, Function> instance;
    return instance;
}

Registration::Registration(const char* name, Function function) {
    functions().emplace(name, function);
}

void Report::compare(std::string_view name, double ours, double peers, std::string_view unit, double bar) {
    const double ratio = ours / peers;
    const bool good = ratio <= bar;
    fellShort_ |= !good;
    const std::string shownUnit(unit);
    std::printf("%.*s, %.4g %s, %.4g %s, %.2f, %.2f%s\n", static_cast<int>(name.size()), name.data(), ours,
                shownUnit.c_str(), peers, shownUnit.c_str(), ratio, bar, good ? "" : "  FALLS SHORT");
    std::fflush(stdout);
}

}  // namespace bench

/// Runs the benchmarks named on the command line, or all of them. Returns 1 if any misses its target, and 2
/// if a name is unknown.
int main(int argc, char** argv) {
    std::map<std::string_view, bench::Function> chosen;
    for (int i = 1; i < argc; ++i) {
        const auto named = bench::functions().find(argv[i]);
        if (named == bench::functions().end()) {
            std::fprintf(stderr, "no bench is named %s\n", argv[i]);
            return 2;
        }
        chosen.insert(*named);
    }
    std::puts("name, ours, peer's, ratio, bar");
    bool fellShort = false;
    for (const auto& [name, function] : chosen.empty() ? bench::functions() : chosen) {
        // What another benchmark has left on the heap would slow this one down.
        fellShort |= bench::inNewProcess(function).fellShort();
    }
    return fellShort ? 1 : 0;
}
