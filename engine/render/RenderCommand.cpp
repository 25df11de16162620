/*
 * Fills in the drawing commands that nodes keep and reuse, and hands out the ids that link a group
 * command to its own queue in the renderer. An id is taken when a GroupCommand is constructed and
 * goes back to a shared free list when it is destroyed, so the ids stay small enough to index a
 * container.
 */
#include "engine/render/RenderCommand.h"

#include <vector>

namespace engine {

namespace {

// Queue 0 is the renderer's own. Never destroyed: nodes may outlive every static object.
struct QueueIds {
    std::vector<int> free;
    int last = 0;
};
QueueIds& queueIds() {
    static auto* const ids = new QueueIds();
    return *ids;
}

}  // namespace

void QuadCommand::init(float globalOrder, Texture* texture, GLProgramState* programState, BlendFunc blend,
                       const Quad* quads, size_t quadCount, const Mat4& transform, uint32_t /*flags*/) {
    globalOrder_ = globalOrder;
    this->texture = texture;
    this->programState = programState;
    this->blend = blend;
    this->quads = quads;
    this->quadCount = quadCount;
    this->transform = transform;
}

void TrianglesCommand::init(float globalOrder, Texture* texture, GLProgramState* programState,
                            BlendFunc blend, const Triangles& triangles, const Mat4& transform,
                            uint32_t /*flags*/) {
    globalOrder_ = globalOrder;
    this->texture = texture;
    this->programState = programState;
    this->blend = blend;
    this->triangles = triangles;
    this->transform = transform;
}

// Leaves `func` as it was, so a reused command keeps its function until another is assigned.
void CustomCommand::init(float globalOrder, const Mat4& transform, uint32_t /*flags*/) {
    globalOrder_ = globalOrder;
    this->transform = transform;
}

// Prefers the id freed last. With groups 1 and 2 alive the next one gets 3, but if group 1 is
// destroyed first, it gets 1 again.
GroupCommand::GroupCommand() : RenderCommand(Type::Group) {
    QueueIds& ids = queueIds();
    if (ids.free.empty()) {
        queueId_ = ++ids.last;
    } else {
        queueId_ = ids.free.back();
        ids.free.pop_back();
    }
}

// A later group may get this id and with it the same queue, so commands must not be left waiting
// in it.
GroupCommand::~GroupCommand() {
    queueIds().free.push_back(queueId_);
}

void GroupCommand::init(float globalOrder) {
    globalOrder_ = globalOrder;
}

}  // namespace engine
