/*
 * Renders SVG jobs to PNG files on several threads that take their work from one shared counter,
 * skipping each job whose picture is still current.
 */
#include "content/Rasterizer.h"

#include <atomic>
#include <filesystem>
#include <future>

#include "content/Command.h"
#include "content/Script.h"

namespace content {

namespace {

constexpr int workerCount = 4;

void render(const RasterJob& job) {
    namespace fs = std::filesystem;
    const std::string width = std::to_string(job.width);
    const std::string source = job.path + ".svg";
    // The width is part of the kept text, so a change of width alone also causes a new rendering.
    const std::string text = job.svg + "<!-- " + width + " -->";
    if (fs::exists(job.path) && fs::exists(source) && readFile(source) == text)
        return;
    // The picture gets its name only when it is complete, so that an interrupted build leaves nothing stale.
    const std::string unfinished = job.path + ".part";
    // The old picture must go before the new source is written. Otherwise an interruption between
    // the two would leave an outdated picture beside matching text, and the check above would
    // accept it.
    fs::remove(job.path);
    writeFile(source, text);
    if (runCommand(
            {"rsvg-convert", "--keep-aspect-ratio", "--width", width, "--output", unfinished, source}) != 0)
        throw Error(source + " cannot be rendered");
    fs::rename(unfinished, job.path);
}

}  // namespace

void rasterize(const std::vector<RasterJob>& jobs) {
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers(workerCount);
    for (std::future<void>& worker : workers) {
        worker = std::async(std::launch::async, [&] {
            // The atomic increment gives each index to exactly one worker.
            for (size_t i = next++; i < jobs.size(); i = next++)
                render(jobs[i]);
        });
    }
    // get() rethrows a worker's Error here. The remaining futures still wait for their threads
    // when destroyed, so the captured locals outlive them.
    for (std::future<void>& worker : workers)
        worker.get();
}

}  // namespace content
