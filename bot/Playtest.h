#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "bot/Options.h"
#include "bot/Task.h"
#include "content/levels/LevelBook.h"

namespace bot {

class Session;

/// One run of ./playtest: it hands the batches to processes, and prints what comes of them.
class Playtest {
public:
    /// `book` must outlive this object. The pictures of failures go into `picturesFolder`, which is emptied
    /// first.
    Playtest(const Options& options, content::LevelBook& book, std::string picturesFolder);

    /// Returns false if there was a failure, or if a level could not be won.
    bool run();

private:
    // In the processes that play
    void play(std::span<Task> tasks) const;
    void playTask(Session& session, Task& task) const;
    std::string getPicturePath(const Task& task) const;

    // In the process that starts them
    void playBatches(const std::vector<Batch>& batches);
    void take(std::span<const Task> tasks);
    void reportFailure(std::span<const Task> tasks);
    void showProgress();
    /// Plays the crashes, and the failures that were found after their level, again up to their last step.
    void takeMissingPictures() const;
    /// Prints how many frames were slow, and the slowest one.
    void reportFrames() const;
    /// Plays the slow tasks again, and forgets those that were slow only once.
    void playSlowTasksAgain();
    /// Prints how many of the tries were won, by the difficulty that the levels are meant to have.
    void reportWins() const;
    /// Hard levels are lost several times by chance, so this tries them many more times, and prints those
    /// that cannot be won.
    void playLostLevelsAgain();
    /// Returns a further try, with this seed, at each level that was never won.
    std::vector<Batch> findLostLevels(unsigned seed) const;

    const Options options_;
    content::LevelBook& book_;
    const std::string picturesFolder_;

    size_t taskCount_ = 0;
    size_t tasksDone_ = 0;
    /// The sums of all tasks.
    Task total_;
    /// The task with the slowest frame.
    Task slowest_;
    /// What a process has done up to each task with a frame that would be noticed on any phone.
    std::vector<Batch> slowTasks_;
    int failures_ = 0;
    std::vector<Batch> replays_;
    /// By set and level.
    std::map<std::pair<int, int>, int> wins_;
    size_t shownPercent_ = 0;
};

}  // namespace bot
