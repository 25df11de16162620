#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"
#include "lumora/bake/BakeExtent.h"
#include "lumora/bake/BakeRecords.h"
#include "lumora/bake/OrvSlotBakeModel.h"

/// One baked animation of a skeleton: its slots, their draw order, its events, and the ways of some bones.
/// Frames are numbered from 1. All nodes that play the animation share the model.
class OrvAnimationBakeModel : public engine::RefCounted, public BakeExtent {
public:
    using Slots = std::map<int, std::unique_ptr<OrvSlotBakeModel>>;  ///< by slot index
    using BonePoints = std::map<std::string, std::vector<engine::Vec2>>;

    OrvAnimationBakeModel() = default;
    OrvAnimationBakeModel(std::string fileName, std::string animationName);

    // ---- Playing. The slots and lists that these return belong to the model.

    /// Returns the number of slots in each draw order.
    virtual int getSlotCount() const { return slotCount_; }
    /// Returns true for a cross-fade, which is an OrvMixAnimationBakeModel.
    virtual bool isMixAnimation() const { return false; }
    /// Returns the indices of all slots. The list is empty if the model has no draw order.
    const std::vector<int>& getAllSlotKey() const;
    /// These return the slot with this index, or null if there is none.
    OrvSlotBakeModel* getSlotFromKey(int key) const { return findSlotFromKey(key); }
    OrvSlotBakeModel* findSlotFromKey(int key) const;
    /// Returns the slot that is drawn at `position` in `frame`, counting from 0 at the back. `cursor` is the
    /// caller's place among the changes of the draw order: 0 at the start of the animation. Each call moves
    /// it on by at most one change, so begin each frame with findDrawOrder() if frames may be left out.
    OrvSlotBakeModel* getSlotByDrawOrder(int position, int frame, int* cursor) const;
    /// Returns the cursor with which all slots of `frame` are drawn in the same order.
    int findDrawOrder(int frame) const;
    /// Calls `callback` with the events of each frame from the position `begin` on and before `end`. Those of
    /// frame 0 are at the start, which is position 1. The callback may do anything but destroy the model.
    void handleEventByFrame(float begin, float end,
                            const std::function<void(const EventMD&)>& callback) const;

    /// Returns the index of an attach bone, or -1 if there is none with this name.
    int getBoneAttachsSearchIndex(const std::string& name) const;
    /// These return how far an attach bone has moved, or (0, 0) if it is unknown. Here `frame` counts from 0.
    engine::Vec2 getABakeModePoint(int index, int frame) const;
    virtual engine::Vec2 getABakeModePoint(const std::string& name, int frame) const;
    /// Returns the names of the attach bones in ascending order.
    std::vector<std::string> getAllgetBoneAttachs() const;

    const std::string& getFileName() const { return fileName_; }
    void setFileName(const std::string& name) { fileName_ = name; }
    const std::string& getAimationName() const { return animationName_; }
    void setAimationName(const std::string& name) { animationName_ = name; }
    int getTotalBakeFrame() const { return totalBakeFrame_; }
    void setTotalBakeFrame(int count) { totalBakeFrame_ = count; }
    /// Frames per second. It applies to every node that plays the animation.
    int getCurrentFrameRate() const { return currentFrameRate_; }
    void setCurrentFrameRate(int rate) { currentFrameRate_ = rate; }
    /// How many frames playback runs past the last one before it ends.
    float getLastDrawOverTime() const { return lastDrawOverTime_; }
    void setLastDrawOverTime(float frames) { lastDrawOverTime_ = frames; }

    const Slots& getSlotArr() const { return slotArr_; }
    void setSlotArr(Slots slots);
    const std::vector<std::vector<int>>& getDrawOrderArr() const { return drawOrderArr_; }
    void setDrawOrderArr(std::vector<std::vector<int>> orders) { drawOrderArr_ = std::move(orders); }
    const std::vector<DrawOrderMD>& getDrawOrderArrIndex() const { return drawOrderArrIndex_; }
    void setDrawOrderArrIndex(std::vector<DrawOrderMD> changes);
    const std::vector<EventMD>& getEventArr() const { return eventArr_; }
    void setEventArr(std::vector<EventMD> events) { eventArr_ = std::move(events); }
    const BonePoints& getBoneAttachs() const { return boneAttachs_; }
    void setBoneAttachs(BonePoints points);

    // Corners of the extent. Like the extent itself, only captured models have them.
    engine::Vec2 getLeftBottom() const { return leftBottom_; }
    engine::Vec2 getRightTopPos() const { return rightTopPos_; }
    engine::Vec2 getLeftBottomSubSizePos() const { return leftBottomSubSizePos_; }
    void setLeftBottomSubSizePos(engine::Vec2 point) { leftBottomSubSizePos_ = point; }
    engine::Vec2 getRightTopSubSizePos() const { return rightTopSubSizePos_; }
    void setRightTopSubSizePos(engine::Vec2 point) { rightTopSubSizePos_ = point; }

    // ---- Capturing
    //
    // Add the slots, with the indices 0 to n - 1, and the attach bones. For each frame, call drawOneFrame()
    // and then have every slot record what it draws. End with setBakeFinish().

    /// Adds a slot. Does nothing if its index is taken.
    void addSlotByName(std::unique_ptr<OrvSlotBakeModel> slot);
    /// Starts the next frame.
    void drawOneFrame();
    /// Records the order in which the slots are drawn, as their indices from back to front. It applies from
    /// the next frame that is started.
    void updateDrawOrder(const std::vector<uint16_t>& drawOrder);
    /// Records an event. It fires getTotalBakeFrame() frames after the start of the animation.
    void addEventData(const std::string& name);
    /// Adds a bone whose way is recorded.
    void addboneAttachNames(const std::string& name);
    /// Sets the position from which the way of an attach bone is measured.
    void bakeAModePointBeginPos(const std::string& name, engine::Vec2 position);
    /// Records where an attach bone is in this frame.
    void bakeAModePoint(const std::string& name, engine::Vec2 position);
    /// Marks the frame that is recorded next as the last one.
    void setBeginLastDraw() { beginLastDraw_ = true; }
    bool isBeginLastDraw() const { return beginLastDraw_; }
    /// Ends the capture, removes the slots that were never drawn and hands the model to OrvSpineBakeManage.
    /// Logs an error instead if a slot changed more often than a bake file can tell.
    void setBakeFinish(float lastDrawOverTime);

    // ---- Other operations

    /// Returns the names of the captured attach bones in the order in which they were added.
    const std::vector<std::string>& getAllboneAttachNames() const { return allboneAttachNames_; }
    /// Returns true after a capture that has ended.
    bool isBakeFinish() const { return bakeFinish_; }
    void setLeftBottom(engine::Vec2 point) { leftBottom_ = point; }
    void setRightTopPos(engine::Vec2 point) { rightTopPos_ = point; }

protected:
    ~OrvAnimationBakeModel() override = default;

private:
    void indexBoneAttachs();

    bool bakeFinish_ = false;
    bool beginLastDraw_ = false;
    std::vector<std::string> allboneAttachNames_;
    std::map<std::string, engine::Vec2> boneAttachBeginPos_;

    std::vector<OrvSlotBakeModel*> slotByIndex_;  ///< slotArr_ for quick access; gaps are null
    int slotCount_ = 0;                           ///< 0 until setSlotArr()
    int drawOrderCount_ = 0;                      ///< 0 until setDrawOrderArrIndex()
    std::vector<const std::vector<engine::Vec2>*> boneAttachByIndex_;  ///< boneAttachs_ in name order

    std::string fileName_;
    std::string animationName_;
    BonePoints boneAttachs_;
    Slots slotArr_;
    std::vector<std::vector<int>> drawOrderArr_;  ///< slot indices, from back to front
    std::vector<DrawOrderMD> drawOrderArrIndex_;
    std::vector<EventMD> eventArr_;
    int totalBakeFrame_ = 0;
    float lastDrawOverTime_ = 0;
    engine::Vec2 leftBottom_;
    engine::Vec2 rightTopPos_;
    engine::Vec2 leftBottomSubSizePos_;
    engine::Vec2 rightTopSubSizePos_;
    int currentFrameRate_ = 30;
};
