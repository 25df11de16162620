#pragma once

#include <cstdint>

#include "engine/scene/Node.h"

namespace engine {

/// One entry of a table. It stores its index in the list while the table shows it.
class TableViewCell : public Node {
public:
    static constexpr int64_t noIndex = -1;

    static TableViewCell* create() { return engine::create<TableViewCell>(); }

    void setIndex(int64_t index) { index_ = index; }
    int64_t getIndex() const { return index_; }
    void reset() { index_ = noIndex; }

private:
    int64_t index_ = noIndex;
};

}  // namespace engine
