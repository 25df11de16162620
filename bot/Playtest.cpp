/*
 * Has batches of levels played in other processes and sums up what comes back. The playing side
 * hands on its results only through the tasks it is given, and the starting side gathers them into
 * totals, wins, failures and slow batches. The order of a run matters: first the planned batches,
 * then further tries for lost levels, then missing pictures, and last the slow batches again, with
 * reports in between. A run that has levels to play succeeds only without failures and slow
 * batches, and in Play mode only if each level was won at least once.
 */
#include "bot/Playtest.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <optional>
#include <thread>

#include "bot/Difficulty.h"
#include "bot/Measurer.h"
#include "bot/Monkey.h"
#include "bot/Plan.h"
#include "bot/Player.h"
#include "bot/Workers.h"
#include "engine/base/Strings.h"

namespace bot {

namespace {

/// The memory after the second number of levels may exceed that after the first by a tenth.
constexpr size_t settledLevels = 20;
// A batch must have at least this many tasks for its memory to be checked, so the default size of
// 20 never gets there.
constexpr size_t manyLevels = 200;

/// The run is given up after so many failures.
constexpr int mostFailures = 25;

/// A phone takes some five times as long. Most frames take a tenth of a millisecond, so even on a busy
/// machine only one that loads a lot takes more than this.
constexpr double longestFrame = 20;

/// A level that was never won is played on until it has had so many tries.
constexpr int mostTriesToWin = 40;

/// The levels whose wins are summed up together: those before each of these numbers.
constexpr int chapterEnds[] = {31, 201, level_format::levelCount + 1};

// The library returns 0 when it cannot tell the number of cores, and at least one worker is
// needed.
int countCores() {
    return std::max(static_cast<int>(std::thread::hardware_concurrency()), 1);
}

// This is the time that the process has used the processor, not the time that has passed, so other
// programs hardly distort it.
double getProcessorSeconds() {
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

// The first two numbers of statm are the total and the resident size in pages. With pages of 4096
// bytes, 25600 resident pages are 100 MB.
double getResidentMegabytes() {
    double size = 0;
    double resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

bool hasSlowFrame(const Task& task) {
    return task.frameTimes.slowest > longestFrame;
}

/// Returns the same tasks as yet to be done.
Batch repeat(std::span<const Task> tasks) {
    // Only set, level and seed are copied. Counts, times, state and fault start afresh.
    Batch batch;
    for (const Task& task : tasks)
        batch.push_back({.set = task.set, .level = task.level, .seed = task.seed});
    return batch;
}

void checkMemory(double settled) {
    const double now = getResidentMegabytes();
    const std::string figures = engine::format("%.1f MB after %zu levels, and %.1f MB after %zu", settled,
                                               settledLevels, now, manyLevels);
    // After 100 MB, 109 MB passes and 111 MB throws, which play() turns into a failure of the
    // current task.
    if (now > settled * 1.1)
        throw Fault("the memory grows: " + figures);
    std::printf("\rMemory: %s.\n", figures.c_str());
}

}  // namespace

Playtest::Playtest(const Options& options, content::LevelBook& book, std::string picturesFolder)
    : options_(options), book_(book), picturesFolder_(std::move(picturesFolder)) {}

bool Playtest::run() {
    const std::vector<Batch> batches = planBatches(options_, book_);
    if (batches.empty()) {
        // Having nothing left to measure is a success, but in the other modes an empty plan means
        // that the options match no level.
        std::puts(options_.mode == Mode::Measure ? "These levels have been measured."
                                                 : "There is no such level.");
        return options_.mode == Mode::Measure;
    }
    // An old picture would pass for that of a new failure.
    std::filesystem::remove_all(picturesFolder_);
    std::filesystem::create_directories(picturesFolder_);
    playBatches(batches);
    if (options_.mode == Mode::Play) {
        // The report divides by the planned tries of each level, so it must come before lost
        // levels get more of them.
        reportWins();
        playLostLevelsAgain();
    }
    takeMissingPictures();

    // Game time over processor time, both summed over the tasks that did not fail. If a frame
    // lasts 1/60 s, 36000 frames are 600 s, and 2 s of processor time make that 300 times real
    // time.
    const double seconds = static_cast<double>(total_.frames) * SteppedEngine::frameSeconds;
    if (total_.processorSeconds > 0)
        std::printf("Speed: %.0f times real time on each core.\n", seconds / total_.processorSeconds);
    // This removes batches that turn out fast, so it has to precede the report and the result,
    // which both go by what is left.
    playSlowTasksAgain();
    reportFrames();
    if (options_.mode == Mode::Monkey)
        std::printf("The monkey fired %d boosters, and left %d levels while the board was busy.\n",
                    total_.boosters, total_.leftBusy);
    std::printf("%d levels played, %d won, %d lost, %d failures.\n", total_.played, total_.won, total_.lost,
                failures_);
    return failures_ == 0 && slowTasks_.empty() && (options_.mode != Mode::Play || findLostLevels(0).empty());
}

// ---- In the processes that play

void Playtest::play(std::span<Task> tasks) const {
    // The first task's seed decides how the phone behaves, so repeating a batch from its start
    // brings the same phone back.
    const auto phoneSeed = options_.services ? std::optional(tasks[0].seed) : std::nullopt;
    std::optional<Session> session;
    double clock = 0;
    double settledMemory = 0;
    for (size_t count = 1; count <= tasks.size(); count++) {
        Task& task = tasks[count - 1];
        try {
            // The session is made inside the try block, so a Fault while it starts counts against
            // the first task. Later tasks share that session.
            playTask(session ? *session : session.emplace(phoneSeed), task);
            if (count == settledLevels)
                settledMemory = getResidentMegabytes();
            // The address sanitizer holds freed memory back, and the SDK what the servers have not accepted.
            if (count == manyLevels && !options_.sanitize && !options_.services)
                checkMemory(settledMemory);
            if (count == tasks.size())
                session->checkPiles();
        } catch (const Fault& fault) {
            // The fault ends the batch here, since the session may be stuck in the middle of a
            // level. The picture shows it as it stood, and there is none if no session came about.
            task.fail(fault.what());
            if (session)
                session->savePicture(getPicturePath(task));
            return;
        }
        // The exchange stores the new reading and returns the old one. Readings of 1.5 and 2.0 s
        // give the first task 1.5 s, which includes the start of the process, and the second 0.5
        // s.
        const double before = std::exchange(clock, getProcessorSeconds());
        task.processorSeconds = clock - before;
        task.state = Task::State::Done;
    }
}

void Playtest::playTask(Session& session, Task& task) const {
    if (options_.mode == Mode::Play)
        playLevel(session, task, task.seed);
    else if (options_.mode == Mode::Monkey)
        playAsMonkey(session, task);
    else
        measureLevel(session, task, book_);
}

// Both sides work out the path from the task alone, so the starting process can look for a picture
// that another one has saved. The seed keeps tries of the same level apart.
std::string Playtest::getPicturePath(const Task& task) const {
    return engine::format("%s/set%d-level%d-seed%u.png", picturesFolder_.c_str(), task.set, task.level,
                          task.seed);
}

// ---- In the process that starts them

void Playtest::take(std::span<const Task> tasks) {
    for (const Task& task : tasks) {
        total_.played += task.played;
        total_.won += task.won;
        total_.lost += task.lost;
        total_.boosters += task.boosters;
        total_.leftBusy += task.leftBusy;
        // Adding 0 still creates the entry, and findLostLevels() relies on that to know of levels
        // that were played but not won.
        wins_[{task.set, task.level}] += task.won;
        // A failed task counts as played, but its times and measurement are left out.
        if (task.hasFailed())
            continue;
        total_.frames += task.frames;
        total_.processorSeconds += task.processorSeconds;
        for (size_t i = 0; i < FrameTimes::marks.size(); i++)
            total_.frameTimes.over[i] += task.frameTimes.over[i];
        if (task.frameTimes.slowest > slowest_.frameTimes.slowest)
            slowest_ = task;
        // Keeps the tasks from the first up to and including the slow one, as what was played
        // before may matter. If the third and the seventh are slow, this adds a batch of three and
        // one of seven. The sanitizers slow every frame down, so their build is exempt.
        if (hasSlowFrame(task) && !options_.sanitize)
            slowTasks_.emplace_back(tasks.data(), &task + 1);
        // Each result is saved as soon as it arrives, so that a run broken off later keeps it.
        if (options_.mode == Mode::Measure)
            book_.save({{findSlot(task, book_), task.measurement}});
    }
    tasksDone_ += tasks.size();
    // Looking at the last task is enough, because play() stops at the first fault.
    if (tasks.back().hasFailed())
        reportFailure(tasks);
    showProgress();
}

void Playtest::reportFailure(std::span<const Task> tasks) {
    const Task& task = tasks.back();
    failures_++;
    std::printf("\rFAILURE in level %d of set %d: %s\n    Repeat it with: %s\n    Picture: %s\n", task.level,
                task.set, task.fault, formatCommand(options_, tasks).c_str(), getPicturePath(task).c_str());
    if (std::filesystem::exists(getPicturePath(task)))
        return;
    // Without a picture, for instance after a crash, the whole batch is noted for a replay, so
    // that the same levels come before the failed one. Its last task is told how many steps the
    // failed one had taken.
    replays_.push_back(repeat(tasks));
    replays_.back().back().lastStep = task.steps;
}

// A terminal gets one line that is kept up to date, and a log gets ten.
void Playtest::showProgress() {
    // The share can fall when lost levels are added: 100 of 100 tasks are 100 %, and with 5 more
    // to do 95 %.
    const size_t percent = 100 * tasksDone_ / taskCount_;
    const bool isTerminal = isatty(STDOUT_FILENO) != 0;
    // A log gets a line when the tens go up: from 39 to 41 it does, from 41 to 45 it does not.
    if (isTerminal || percent / 10 > std::exchange(shownPercent_, percent) / 10) {
        std::printf("%3zu %%: %d levels played%s", percent, total_.played,
                    isTerminal && percent < 100 ? "\r" : "\n");
        std::fflush(stdout);
    }
}

void Playtest::playBatches(const std::vector<Batch>& batches) {
    // The tasks are counted before they run, since the progress divides by this sum. It adds to
    // earlier calls.
    for (const Batch& batch : batches)
        taskCount_ += batch.size();
    runBatches(
        batches, countCores(), [this](std::span<Task> tasks) { play(tasks); },
        [this](std::span<const Task> tasks) {
            take(tasks);
            return failures_ < mostFailures;
        });
}

// The replays go to a check of their own instead of take(), so they add nothing to the totals and
// failures.
void Playtest::takeMissingPictures() const {
    const auto check = [this](std::span<const Task> tasks) {
        if (const std::string path = getPicturePath(tasks.back()); !std::filesystem::exists(path))
            std::printf("There was nothing to draw for %s.\n", path.c_str());
        return true;
    };
    runBatches(
        replays_, countCores(), [this](std::span<Task> tasks) { play(tasks); }, check);
}

// Repeats of slow batches are not part of these figures, so the slowest frame named here may have
// been fast when played again.
void Playtest::reportFrames() const {
    const FrameTimes& slowest = slowest_.frameTimes;
    std::printf("Frames of open levels that took more than");
    for (size_t i = 0; i < FrameTimes::marks.size(); i++)
        std::printf("%s %g ms: %d", i > 0 ? "," : "", FrameTimes::marks[i], total_.frameTimes.over[i]);
    std::printf(".\nThe slowest took %.1f ms, in level %d of set %d, and read:%s\n", slowest.slowest,
                slowest_.level, slowest_.set, *slowest.filesOfSlowest ? slowest.filesOfSlowest : " nothing");
    for (const Batch& tasks : slowTasks_) {
        std::printf("Level %d of set %d has a frame that takes too long every time. Repeat it with: %s\n",
                    tasks.back().level, tasks.back().set, formatCommand(options_, tasks).c_str());
    }
}

void Playtest::playSlowTasksAgain() {
    // Whatever else a machine does can slow a frame down, but hardly the same one every time.
    constexpr int attempts = 3;
    std::erase_if(slowTasks_, [this](const Batch& slow) {
        bool isFast = false;
        for (int attempt = 0; attempt < attempts && !isFast; attempt++) {
            // A single worker plays the batch, so that no other level competes with it for the
            // machine.
            runBatches(
                {repeat(slow)}, 1, [this](std::span<Task> tasks) { play(tasks); },
                [&](std::span<const Task> tasks) {
                    // The slow task is the last of its batch, so only that one is judged. A repeat
                    // that fails does not clear it.
                    isFast = !tasks.back().hasFailed() && !hasSlowFrame(tasks.back());
                    return true;
                });
        }
        return isFast;
    });
}

void Playtest::reportWins() const {
    struct Tally {
        int levels = 0;
        int wins = 0;
    };
    int first = 1;
    for (const int end : chapterEnds) {
        std::map<Difficulty, Tally> tallies;
        for (const auto& [level, wins] : wins_) {
            // The end is exclusive, so the first chapter is 1 to 30 and the next 31 to 200. A
            // level number found in two sets counts as two levels.
            if (level.second < first || level.second >= end)
                continue;
            Tally& tally = tallies[getDifficulty(level.second)];
            tally.levels++;
            tally.wins += wins;
        }
        // With 10 levels, 5 tries each and 43 wins, this is 4300 / 50 = 86 %.
        for (const auto& [difficulty, tally] : tallies)
            std::printf("Levels %d to %d, %s: %d %% of the tries were won.\n", first, end - 1,
                        nameOf(difficulty), 100 * tally.wins / (tally.levels * options_.tries));
        first = end;
    }
}

void Playtest::playLostLevelsAgain() {
    // The first rounds used the seeds up to seed + tries - 1, so these go on from there: seed 1
    // with 5 tries continues with 6 and ends at 40. The list is made anew in each round, which
    // drops levels won in the meantime.
    for (int attempt = options_.tries; attempt < mostTriesToWin && failures_ == 0; attempt++)
        playBatches(findLostLevels(options_.seed + attempt));
    for (const Batch& level : findLostLevels(0))
        std::printf("Level %d of set %d was won in none of %d tries.\n", level[0].level, level[0].set,
                    std::max(options_.tries, mostTriesToWin));
}

std::vector<Batch> Playtest::findLostLevels(unsigned seed) const {
    std::vector<Batch> lost;
    for (const auto& [level, wins] : wins_) {
        // Each lost level becomes a batch of its own. Callers that only want the list pass 0 as
        // the seed.
        if (wins == 0)
            lost.push_back({{.set = level.first, .level = level.second, .seed = seed}});
    }
    return lost;
}

}  // namespace bot
