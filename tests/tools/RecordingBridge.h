#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "engine/java/JavaCall.h"

/// Replaces the Java side for its lifetime. It records every call and returns the results that the test has
/// set. Without a result, a void method succeeds and any other method is reported as missing. Any thread may
/// call it.
class RecordingBridge : public engine::java::Bridge {
public:
    using Value = engine::java::Value;
    using Arguments = std::vector<Value>;

    struct Call {
        std::string classPath;
        std::string method;
        std::string signature;
        Arguments arguments;
    };

    RecordingBridge() : previous_(engine::java::bridge()) { engine::java::installBridge(this); }
    ~RecordingBridge() override { engine::java::installBridge(previous_); }

    void answer(const std::string& method, Value result) {
        answerBy(method, [result](const Arguments&) { return result; });
    }
    void answerBy(const std::string& method, std::function<Value(const Arguments&)> answer) {
        const std::lock_guard lock(mutex_);
        answers_[method] = std::move(answer);
    }

    /// Returns the recorded calls, oldest first.
    std::vector<Call> calls() const {
        const std::lock_guard lock(mutex_);
        return calls_;
    }
    std::vector<Call> callsOf(const std::string& method) const {
        std::vector<Call> found;
        for (Call& call : calls())
            if (call.method == method)
                found.push_back(std::move(call));
        return found;
    }
    void forgetCalls() {
        const std::lock_guard lock(mutex_);
        calls_.clear();
    }

    bool callStatic(const char* classPath, const char* method, const char* signature,
                    const Arguments& arguments, Value* result) override {
        std::function<Value(const Arguments&)> answer;
        {
            const std::lock_guard lock(mutex_);
            calls_.push_back({classPath, method, signature, arguments});
            if (const auto found = answers_.find(method); found != answers_.end())
                answer = found->second;
        }
        if (!answer)
            return std::string(signature).ends_with(")V");
        *result = answer(arguments);
        return true;
    }

private:
    engine::java::Bridge* const previous_;
    mutable std::mutex mutex_;
    std::map<std::string, std::function<Value(const Arguments&)>> answers_;
    std::vector<Call> calls_;
};
