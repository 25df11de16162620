#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "behaviour/Call.h"

namespace behaviour {

/// Reads calls such as `addCoins('box', 5)` and conditions such as `countCoins('box') >= 10`. FORMAT.md
/// describes how they are written.
class CallReader {
public:
    /// `text` must outlive the reader, and `operations` the calls that it reads.
    CallReader(const OperationTable& operations, std::string_view text)
        : operations_(operations), text_(text) {}

    /// Reads the whole text as one call. Returns false if it is not one, names an operation that does not
    /// exist or passes wrong arguments; getError() then says what is wrong.
    bool readCall(Call* call);
    /// Works like readCall() for a comparison, or a call whose result is a truth value or a number.
    bool readCondition(Call* call);

    const std::string& getError() const { return error_; }

private:
    /// A constant, or a call if `calls` has one.
    struct Operand {
        engine::Value constant;
        std::vector<Call> calls;

        Operation::Type getType() const;
    };

    bool readOperand(int depth, Operand* operand);
    bool readArguments(int depth, Call* call);
    bool readText(Operand* operand);
    bool readNumber(Operand* operand);
    bool readEnd();
    static void addArgument(Call* call, Operand operand);

    void skipSpace();
    /// Skips `symbol` and the space before it. Returns false, and skips no more than the space, if something
    /// else follows.
    bool skip(std::string_view symbol);
    std::string_view readName();
    bool fail(const std::string& error);

    const OperationTable& operations_;
    std::string_view text_;  ///< what is still to be read
    std::string error_;
};

}  // namespace behaviour
