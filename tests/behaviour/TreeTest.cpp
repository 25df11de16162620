/*
 * Runs behaviour trees written as XML and compares what they do with short texts such as
 * "ab:success". TreeTexts serves the XML from memory, and Writer is the agent whose operations the
 * trees call. TreeTest's load stores a tree, loads it and makes it current, and execute runs it
 * once and joins the written text with the final status. A tree that is still running keeps its
 * place between executions, so the order of the calls in a test is part of what it checks.
 */
#include <gtest/gtest.h>

#include "behaviour/Agent.h"
#include "behaviour/FileManager.h"
#include "behaviour/Workspace.h"
#include "engine/base/RefPtr.h"
#include "tests/tools/LogCapture.h"

namespace behaviour {
namespace {

using engine::Value;
using Type = Operation::Type;

/// Serves trees from memory.
class TreeTexts : public FileManager {
public:
    // The path must match exactly, and an unknown one gives null. The file gets its own copy of
    // the text, so a later load cannot change one that is open.
    std::unique_ptr<File> FileOpen(const std::string& path) override {
        const auto found = texts.find(path);
        return found == texts.end() ? nullptr : std::make_unique<Text>(found->second);
    }

    std::map<std::string, std::string> texts;

private:
    struct Text : File {
        explicit Text(std::string text) : content(std::move(text)) {}
        uint32_t GetSize() const override { return static_cast<uint32_t>(content.size()); }
        // No position is kept: each call copies from the start, so a single call has to fetch the
        // whole text. The result is 1 if anything was copied and 0 for an empty text, not a number
        // of bytes.
        int Read(void* destination, uint32_t count) override {
            return content.copy(static_cast<char*>(destination), count) > 0;
        }
        std::string content;
    };
};

/// An agent whose operations write down what is called.
class Writer : public Agent {
public:
    Writer() : Agent(getOperations()) {}

    /// Returns what was written since the last call, and forgets it.
    std::string take() { return std::exchange(text_, {}); }

    // As an action, getState ends with the status of this number: 1 is success, 2 failure and 3
    // running.
    int state = 3;
    // It must be set before a tree calls pause, because calling an empty std::function throws.
    std::function<void()> onPause;

private:
    // The table is built once and shared by all writers. Its functions therefore capture nothing
    // and cast the agent they are given, which holds because only Writer passes this table on.
    static const OperationTable& getOperations() {
        static const OperationTable operations = [] {
            OperationTable table;
            table.add(
                {"write", {Type::String}, Type::None, [](Agent& agent, const std::vector<Value>& values) {
                     static_cast<Writer&>(agent).text_ += values[0].asString();
                     return Value();
                 }});
            table.add({"textOf",
                       {Type::Integer, Type::Float, Type::Boolean},
                       Type::String,
                       [](Agent&, const std::vector<Value>& values) {
                           return Value(values[0].asString() + " " + values[1].asString() + " " +
                                        values[2].asString());
                       }});
            table.add({"getState", {}, Type::Integer, [](Agent& agent, const std::vector<Value>&) {
                           return Value(static_cast<Writer&>(agent).state);
                       }});
            table.add({"pause", {}, Type::None, [](Agent& agent, const std::vector<Value>&) {
                           static_cast<Writer&>(agent).onPause();
                           return Value();
                       }});
            return table;
        }();
        return operations;
    }

    std::string text_;
};

class TreeTest : public testing::Test {
protected:
    // This body runs before the members are destroyed, so the trees go while the agent and the
    // files still exist. The workspace is shared, and a tree left in it could reach the next test.
    ~TreeTest() override { Workspace::getInstance()->unloadTrees(); }

    /// Makes `xml` the agent's tree. Returns false if it is refused.
    bool load(const std::string& xml) {
        // All trees use this one path, so each load has to read the text anew instead of keeping
        // the tree from before. The name given to btload has neither the leading slash nor the
        // ending.
        files.texts["/trees/test.xml"] = xml;
        return agent->btload("trees/test", true) && agent->btsetcurrent("trees/test");
    }

    /// Executes the tree once. Returns what it wrote, then how it ended.
    std::string execute() {
        // The status is the index, so the names must keep the order of the values in Status.
        static const char* const names[] = {"invalid", "success", "failure", "running"};
        const Status status = agent->btexec();
        return agent->take() + ":" + names[static_cast<int>(status)];
    }

    /// Returns the result of one execution of `xml`.
    std::string execute(const std::string& xml) { return load(xml) ? execute() : "refused"; }

    LogCapture log;
    TreeTexts files;
    const engine::RefPtr<Writer> agent = engine::adopt(new Writer());
};

std::string write(const std::string& text) {
    return "<action>write('" + text + "')</action>";
}

const std::string succeed = "<condition>1 == 1</condition>";
const std::string fail = "<condition>1 == 2</condition>";
const std::string poll = "<action>getState()</action>";

TEST_F(TreeTest, SequenceStopsAtFailureAndSelectorAtSuccess) {
    EXPECT_EQ(execute("<sequence>" + write("a") + write("b") + "</sequence>"), "ab:success");
    EXPECT_EQ(execute("<sequence>" + write("a") + fail + write("b") + "</sequence>"), "a:failure");
    EXPECT_EQ(execute("<selector>" + fail + write("a") + write("b") + "</selector>"), "a:success");
    EXPECT_EQ(execute("<selector>" + fail + fail + "</selector>"), ":failure");
}

TEST_F(TreeTest, ContinuesWithTheActionThatIsRunning) {
    load("<sequence>" + write("a") + poll + write("b") + "</sequence>");
    // The second execution resumes at the poll and does not write a again. Once the sequence has
    // ended, the next one begins at the top, writes a and stops at the failing poll before b.
    EXPECT_EQ(execute(), "a:running");
    EXPECT_EQ(execute(), ":running");
    agent->state = 1;
    EXPECT_EQ(execute(), "b:success");
    agent->state = 2;
    EXPECT_EQ(execute(), "a:failure");
}

TEST_F(TreeTest, ParallelWaitsForAllItsChildren) {
    load("<parallel>" + fail + poll + write("a") + "</parallel>");
    // The failure of the first child does not keep the others from running, and the result waits
    // for the poll. The second execution continues only the poll, so a is not written again, and
    // then reports the failure.
    EXPECT_EQ(execute(), "a:running");
    agent->state = 1;
    EXPECT_EQ(execute(), ":failure");
    EXPECT_EQ(execute(), "a:failure") << "it starts over";
}

TEST_F(TreeTest, LoopRepeatsOnceAnExecution) {
    // One round is done per execution, and the loop is running until the third. Only then does the
    // sequence go on to b, in the same execution.
    load("<sequence><loop times='3'>" + write("a") + "</loop>" + write("b") + "</sequence>");
    EXPECT_EQ(execute(), "a:running");
    EXPECT_EQ(execute(), "a:running");
    EXPECT_EQ(execute(), "ab:success");
    EXPECT_EQ(execute(), "a:running") << "it starts over";
    // Without times the loop goes on for as long as its children succeed, and a failing child ends
    // it.
    load("<loop>" + write("a") + poll + "</loop>");
    agent->state = 1;
    for (int round = 0; round < 5; ++round)
        EXPECT_EQ(execute(), "a:running");
    agent->state = 2;
    EXPECT_EQ(execute(), "a:failure");
}

TEST_F(TreeTest, WaitsForSecondsAndFrames) {
    Workspace* const workspace = Workspace::getInstance();
    workspace->SetTimeSinceStartup(10);
    workspace->SetFrameSinceStartup(7);
    load("<sequence><wait seconds='0.5'/>" + write("a") + "<wait frames='2'/>" + write("b") + "</sequence>");
    // The first wait counts from time 10, when it is reached, and ends at exactly 10.5. The second
    // starts in that same execution at frame 7, so it ends at frame 9. On starting over, the first
    // wait counts from 10.5.
    EXPECT_EQ(execute(), ":running");
    workspace->SetTimeSinceStartup(10.4);
    EXPECT_EQ(execute(), ":running");
    workspace->SetTimeSinceStartup(10.5);
    EXPECT_EQ(execute(), "a:running");
    workspace->SetFrameSinceStartup(9);
    EXPECT_EQ(execute(), "b:success");
    EXPECT_EQ(execute(), ":running") << "it starts over";
}

TEST_F(TreeTest, Conditions) {
    // An operation that returns a number may stand alone, and its 3 counts as success here, not as
    // running. A bare number or a text may not. A text and a number cannot be compared, as neither
    // is converted.
    const std::pair<const char*, const char*> cases[] = {
        {"2 > 1.5", ":success"},
        {"2 &lt; 1", ":failure"},
        {"2 >= 2", ":success"},
        {"'a' &lt;= 'b'", ":success"},
        {"'a' != 'a'", ":failure"},
        {"true == false", ":failure"},
        {"getState() == 3", ":success"},
        {"getState()", ":success"},
        {"textOf(1, 2, true) == '1 2 true'", ":success"},
        {"'1' == 1", "refused"},
        {"textOf(1, 2, true)", "refused"},
        {"1 ==", "refused"},
        {"write('a') == 1", "refused"},
        {"1", "refused"},
    };
    for (const auto& [condition, result] : cases)
        EXPECT_EQ(execute("<condition>" + std::string(condition) + "</condition>"), result) << condition;
}

TEST_F(TreeTest, ConvertsArguments) {
    // A number passed as an integer loses its fraction towards zero, so -2.9 becomes -2, and 7
    // passed as a float is written without one.
    EXPECT_EQ(execute("<action>write(textOf(-2.9, 7, true))</action>"), "-2 7 true:success");
    EXPECT_EQ(execute("<action> write ( textOf(getState(), getState(), false) ) </action>"),
              "3 3 false:success");
    EXPECT_EQ(execute(R"(<action>write('it\'s &lt;a&gt; \\')</action>)"), "it's <a> \\:success");
}

TEST_F(TreeTest, RefusesUnusableTreesAndLogsWhy) {
    // A reader that recursed without a limit could use up the stack on this text. manyNodes stays
    // flat, so that it meets the limit on the number of nodes and not the one on depth.
    const std::string deepNodes = [] {
        std::string text;
        for (int i = 0; i < 100'000; ++i)
            text += "<sequence>";
        for (int i = 0; i < 100'000; ++i)
            text += "</sequence>";
        return text;
    }();
    std::string manyNodes;
    for (int i = 0; i < 2000; ++i)
        manyNodes += succeed;
    // The calls are never closed. The expected message is about depth, so the limit has to stop
    // the reader on the way in, before it misses the brackets.
    std::string deepCall = "1";
    for (int i = 0; i < 1000; ++i)
        deepCall = "textOf(" + deepCall;
    const std::pair<std::string, const char*> cases[] = {
        {"", "No document element"},
        {"<sequence>", "mismatch"},
        {"<dance/>", "no such node"},
        {"<wait/>", "no such node"},
        {"<wait seconds='-1'/>", "seconds must be a number above 0"},
        {"<loop times='many'/>", "times must be a number above 0"},
        {"<loop time='3'/>", "there is no attribute \"time\""},
        {"<sequence times='3'/>", "there is no attribute \"times\""},
        {deepNodes, "nodes are nested too deeply"},
        {"<sequence>" + manyNodes + "</sequence>", "there are too many nodes"},
        {"<action>" + deepCall + "</action>", "calls are nested too deeply"},
        {"<action>fly()</action>", "there is no operation \"fly\""},
        {"<action>write(1)</action>", "argument 1 of write is a number and must be a text"},
        {"<action>write()</action>", "there is no operation \"\""},
        {"<action>write('a', 'b')</action>", "write takes only 1 arguments"},
        {"<action>textOf(1, 2)</action>", "textOf needs 3 arguments"},
        {"<action>textOf(1e99, 2, true)</action>", "a number cannot be read"},
        {"<action>write('a</action>", "a text has no closing quote"},
        {"<action>write('a') write('b')</action>", "something follows the end"},
        {"<action/>", "the text ends too early"},
    };
    for (const auto& [xml, reason] : cases) {
        // The log is emptied first, so that the reason found below comes from this tree.
        log.take();
        EXPECT_FALSE(load(xml)) << reason;
        EXPECT_NE(log.text().find(reason), std::string::npos) << log.text();
        EXPECT_EQ(agent->btexec(), Status::Invalid);
    }
}

TEST_F(TreeTest, ExecutesNeverInsideItself) {
    load("<sequence><action>pause()</action>" + write("a") + "</sequence>");
    // The inner call must report Running and do nothing. If it executed the tree, a would be
    // written more than once or pause would call itself without end.
    agent->onPause = [&] { EXPECT_EQ(agent->btexec(), Status::Running); };
    EXPECT_EQ(execute(), "a:success");
}

TEST_F(TreeTest, ResetEndsTheExecutionInProgress) {
    load("<sequence><action>pause()</action>" + write("a") + "</sequence>");
    // The reset comes from inside the first action, so the sequence must not go on to a. The tree
    // stays current, and the next execution runs it from the top.
    agent->onPause = [&] { agent->btresetcurrent(); };
    EXPECT_EQ(execute(), ":invalid");
    agent->onPause = [] {};
    EXPECT_EQ(execute(), "a:success");
}

}  // namespace
}  // namespace behaviour
