/*
 * Hands out triangle draw commands from one shared pool and queues them with the renderer.
 * addCommand() takes the next unused entry, fills it and queues it, and the "director_after_draw"
 * event sets the pool back to its first entry. A command is therefore good for the current frame
 * and is filled anew in a later one.
 */
#include "lumora/bake/CommandBuff.h"

#include <memory>

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/render/Renderer.h"

namespace {

constexpr size_t initialCommands = 10'000;

std::unique_ptr<CommandBuff>& instance() {
    // Never destroyed at exit, when the event dispatcher may be gone.
    static auto* const pool = new std::unique_ptr<CommandBuff>();
    return *pool;
}

}  // namespace

CommandBuff* CommandBuff::getInstance() {
    std::unique_ptr<CommandBuff>& pool = instance();
    if (!pool)
        pool = std::make_unique<CommandBuff>();
    return pool.get();
}

// Empties the inner pointer, so the next getInstance() creates a new pool.
void CommandBuff::destroyInstance() {
    instance().reset();
}

CommandBuff::CommandBuff() : commands_(initialCommands) {
    engine::Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        "director_after_draw", this, [this](engine::EventCustom*) { reset(); });
}

engine::TrianglesCommand* CommandBuff::addCommand(engine::Renderer* renderer, float globalZOrder,
                                                  engine::Texture* texture,
                                                  engine::GLProgramState* programState,
                                                  engine::BlendFunc blend, const engine::Triangles& triangles,
                                                  const engine::Mat4& transform, uint32_t flags) {
    engine::TrianglesCommand* const command = nextFreeCommand();
    command->init(globalZOrder, texture, programState, blend, triangles, transform, flags);
    renderer->addCommand(command);
    return command;
}

engine::TrianglesCommand* CommandBuff::nextFreeCommand() {
    // More than doubles the pool: 10,000 entries become 20,001. They are added at the end of the
    // deque, so references to queued commands stay valid.
    if (nextIndex_ >= commands_.size())
        commands_.resize(2 * commands_.size() + 1);
    return &commands_[nextIndex_++];
}
