/*
 * Translates baked animations into protobuf records and back. write() serialises each animation as
 * a record of its own, appends them to one buffer, and adds an index by name and a trailer of two
 * integers that tells where the index lies. A single record can thus be located and parsed without
 * the others, and readAnimationBakeModel() accordingly takes one at a time. It fills a model list
 * by list and lets canBePlayed() judge the result at the end. Lists keep their sequence in both
 * directions, because other data refers to entries by position.
 */
#include "lumora/bake/OrvBakeSpineIO.h"

#include <limits>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/LogOnce.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/math/WholeNumber.h"
#include "lumora/bake/BakeCheck.h"
#include "lumora/proto/OrvSpineBakeProto.pb.h"

namespace proto = OrvSpineBakeProto;
using engine::Vec2;

namespace {

// ---- Writing

template <typename Message>
void write(Message* message, Vec2 point) {
    message->set_x(point.x);
    message->set_y(point.y);
}

// A template because the generated slot and animation messages share these setters but no base
// class that declares them.
template <typename Message>
void writeExtent(const BakeExtent& extent, Message* message) {
    message->set_maxxpos(extent.getMaxXPos());
    message->set_maxypos(extent.getMaxYPos());
    message->set_minxpos(extent.getMinXPos());
    message->set_minypos(extent.getMinYPos());
}

// Copies the slot's lists entry by entry in their existing sequence. Empty inner lists are written
// too, so that the position of every later list stays the same.
void _writeSlotBakeModel(const OrvSlotBakeModel& slot, proto::OrvSlotBakeModel* record) {
    record->set_slotname(slot.getSlotName());
    record->set_slottexname(slot.getSlotTexName());
    record->set_slotindex(slot.getSlotIndex());
    proto::PosArray* const posArray = record->mutable_posarray();
    for (const OrvSlotBakeModel::Positions& positions : slot.getPosArray()) {
        proto::PosArray_BakePosArray* const list = posArray->add_bakeposarr();
        for (const BAKE_POS_INT position : positions)
            write(list->add_posarr(), Vec2(position.x, position.y));
    }
    for (const engine::BlendFunc blend : slot.getBlendFuncArray()) {
        proto::BlendFunc* const entry = record->add_blendfuncarr();
        entry->set_src(blend.src);
        entry->set_dst(blend.dst);
    }
    for (const engine::Color3B color : slot.getColorArray()) {
        proto::Color3B* const entry = record->add_colorarr();
        entry->set_r(color.r);
        entry->set_g(color.g);
        entry->set_b(color.b);
    }
    // Protobuf has no 8-bit field type, so bytes are widened here and narrowed again in
    // _readSlotBakeModel().
    for (const uint8_t alpha : slot.getAlphaArray())
        record->add_alphaarray(alpha);
    proto::UVArray* const uvArray = record->mutable_uvarray();
    for (const OrvSlotBakeModel::TexCoords& texCoords : slot.getUvArray()) {
        proto::UVArray_TexArray* const list = uvArray->add_texarr();
        for (const engine::Tex2F texCoord : texCoords) {
            proto::Tex2F* const entry = list->add_uvarr();
            entry->set_u(texCoord.u);
            entry->set_v(texCoord.v);
        }
    }
    proto::IndicesArray* const indicesArray = record->mutable_indicesarray();
    for (const OrvSlotBakeModel::Indices& indices : slot.getIndicesArray())
        indicesArray->add_indicesarr()->mutable_indices()->Add(indices.begin(), indices.end());
    for (const uint8_t changes : slot.getFrameChangeArr())
        record->add_framechangearr(changes);
    writeExtent(slot, record);
    for (const engine::RefPtr<engine::Texture>& texture : slot.getTextureArray()) {
        // Only the file name is stored, so the bake file does not depend on the folder the
        // textures were in. A null texture still gets an entry, which keeps the later ones at
        // their positions.
        const std::string path = texture ? texture->getPath() : "";
        record->add_texfilenamearr(std::string(engine::lastPathComponent(path)));
    }
}

// Writes the slots through _writeSlotBakeModel() and everything else directly. The record must be
// a fresh one, since the add_ calls append to whatever it already holds.
void _writeAnimationBakeModel(const OrvAnimationBakeModel& animation, proto::OrvAnimationBakeModel* record) {
    record->set_filename(animation.getFileName());
    record->set_animatename(animation.getAimationName());
    for (const auto& [bone, points] : animation.getBoneAttachs()) {
        // The map entry is created before the loop, so a bone without points is still recorded by
        // name.
        proto::Vec2Array& list = (*record->mutable_boneattachs())[bone];
        for (const Vec2 point : points)
            write(list.add_vec2arr(), point);
    }
    // The slot index ends up in the file twice, as the map key here and inside the slot's record.
    // The reader compares the two.
    for (const auto& [index, slot] : animation.getSlotArr())
        _writeSlotBakeModel(*slot, &(*record->mutable_slotarr())[index]);
    proto::DrawOrderArray* const drawOrders = record->mutable_draworderarr();
    // The changes below refer to these orders by index, so their sequence must not be altered.
    for (const std::vector<int>& order : animation.getDrawOrderArr())
        drawOrders->add_drawordersarr()->mutable_draworder()->Add(order.begin(), order.end());
    for (const DrawOrderMD& change : animation.getDrawOrderArrIndex()) {
        proto::DrawOrderMD* const entry = record->add_draworderarrindex();
        entry->set_frame(change.frame);
        entry->set_draworderindex(change.drawOrderIndex);
    }
    for (const EventMD& event : animation.getEventArr()) {
        proto::EventMD* const entry = record->add_eventarr();
        entry->set_frame(event.frame);
        for (const std::string& name : event.eventName)
            entry->add_eventname(name);
    }
    record->set_totalbakeframe(animation.getTotalBakeFrame());
    writeExtent(animation, record);
    write(record->mutable_leftbottompos(), animation.getLeftBottom());
    write(record->mutable_righttoppos(), animation.getRightTopPos());
    write(record->mutable_leftbottomsubsizepos(), animation.getLeftBottomSubSizePos());
    write(record->mutable_righttopsubsizepos(), animation.getRightTopSubSizePos());
    record->set_currentframerate(animation.getCurrentFrameRate());
    record->set_lastdrawovertime(animation.getLastDrawOverTime());
}

/// Appends a number in 32 bits, lowest byte first.
void appendInteger(size_t value, std::string* bytes) {
    // The shifts 0, 8, 16 and 24 pick one byte each: 1000, which is 0x3E8, becomes E8 03 00 00.
    // Bits above the 32nd are dropped, so the value has to be below 2^32.
    for (int shift = 0; shift < 32; shift += 8)
        bytes->push_back(static_cast<char>(value >> shift & 0xFF));
}

// ---- Reading

std::unique_ptr<OrvSlotBakeModel> _readSlotBakeModel(const proto::OrvSlotBakeModel& record) {
    // Rebuilds a slot from its record. A nested message that is absent reads as an empty default
    // in protobuf, so the loops need no presence checks.
    auto slot = std::make_unique<OrvSlotBakeModel>(record.slotname(), record.slotindex());
    slot->setSlotTexName(record.slottexname());
    for (const proto::PosArray_BakePosArray& list : record.posarray().bakeposarr()) {
        OrvSlotBakeModel::Positions positions;
        positions.reserve(size_t(list.posarr_size()));
        // Positions travel as floats but are 16-bit whole numbers in the model. A float represents
        // each of those exactly, so written positions come back unchanged.
        for (const proto::Vec2& point : list.posarr())
            positions.push_back({static_cast<int16_t>(engine::toInt(point.x())),
                                 static_cast<int16_t>(engine::toInt(point.y()))});
        slot->addPosArray(std::move(positions));
    }
    for (const proto::BlendFunc& blend : record.blendfuncarr())
        slot->addBlendFuncToArray({blend.src(), blend.dst()});
    for (const proto::Color3B& color : record.colorarr())
        slot->addColorToArray({uint8_t(color.r()), uint8_t(color.g()), uint8_t(color.b())});
    for (const uint32_t alpha : record.alphaarray())
        slot->addAlphaToArray(static_cast<uint8_t>(alpha));
    for (const proto::UVArray_TexArray& list : record.uvarray().texarr()) {
        OrvSlotBakeModel::TexCoords texCoords;
        texCoords.reserve(size_t(list.uvarr_size()));
        for (const proto::Tex2F& texCoord : list.uvarr())
            texCoords.push_back({texCoord.u(), texCoord.v()});
        slot->addUvArray(std::move(texCoords));
    }
    for (const proto::IndicesArray_Indices& list : record.indicesarray().indicesarr())
        slot->addIndicesArray({list.indices().begin(), list.indices().end()});
    for (const uint32_t changes : record.framechangearr())
        slot->addFrameChangeToArr(static_cast<uint8_t>(changes));
    slot->setMaxXPos(record.maxxpos());
    slot->setMaxYPos(record.maxypos());
    slot->setMinXPos(record.minxpos());
    slot->setMinYPos(record.minypos());
    // Has to stay behind the calls above, so that it finds the slot's lists and extents filled in.
    slot->initBakeFrameInfos();
    return slot;
}

}  // namespace

OrvBakeSpineIO* OrvBakeSpineIO::getInstance() {
    // Created on the first call. The object has no fields, so callers share no state through it.
    static OrvBakeSpineIO instance;
    return &instance;
}

bool OrvBakeSpineIO::write(const std::string& path, const Animations& animations) const {
    // Having nothing to write counts as success, and an existing file at the path stays as it is.
    if (animations.empty())
        return true;
    std::string file;
    proto::BakeDataIndex index;
    // The map is unordered, so the sequence of the records is arbitrary. That does no harm,
    // because the index finds them by name.
    for (const auto& [name, animation] : animations) {
        proto::OrvAnimationBakeModel record;
        _writeAnimationBakeModel(*animation, &record);
        const size_t offset = file.size();
        // The limit keeps every offset and the end of the records within 31 bits, so recordsEnd
        // fits the 32-bit trailer. One animation that fails gives up the whole write, and as the
        // buffer goes to disk only at the end, the old file is still intact then.
        if (!record.AppendToString(&file) || file.size() > std::numeric_limits<int32_t>::max()) {
            engine::log("%s: \"%s\" does not fit into a bake file", path.c_str(), name.c_str());
            return false;
        }
        // With two records of 600 and 400 bytes, the places are offset 0, length 600 and offset
        // 600, length 400.
        proto::DataInfo& place = (*index.mutable_dataindex())[name];
        place.set_offset(static_cast<int64_t>(offset));
        place.set_length(static_cast<int64_t>(file.size() - offset));
    }
    const size_t recordsEnd = file.size();
    index.AppendToString(&file);
    const size_t indexLength = file.size() - recordsEnd;
    // The trailer comes last and has a fixed size of eight bytes, so a reader can start from the
    // end of the file. For 1000 bytes of records and an index of 60, the file has 1068 bytes and
    // ends with the numbers 1000 and 60.
    appendInteger(recordsEnd, &file);
    appendInteger(indexLength, &file);
    return engine::FileUtils::getInstance()->writeStringToFile(file, path);
}

// Hands each finished list to the model by move. A false result can come halfway, with names and
// bones already set but no slots, so the caller must discard the model.
bool OrvBakeSpineIO::readAnimationBakeModel(const proto::OrvAnimationBakeModel& record,
                                            OrvAnimationBakeModel* model) const {
    model->setFileName(record.filename());
    model->setAimationName(record.animatename());
    OrvAnimationBakeModel::BonePoints bones;
    for (const auto& [bone, list] : record.boneattachs()) {
        // Looking the bone up first creates its entry, so one without points is kept with an empty
        // list.
        std::vector<Vec2>& points = bones[bone];
        for (const proto::Vec2& point : list.vec2arr())
            points.emplace_back(point.x(), point.y());
    }
    model->setBoneAttachs(std::move(bones));
    model->setTotalBakeFrame(record.totalbakeframe());

    OrvAnimationBakeModel::Slots slots;
    // A key that differs from the index inside the slot, such as 3 against 4, marks the record as
    // damaged. So does an index that is negative or above 65535.
    for (const auto& [index, slot] : record.slotarr()) {
        // Models keep a table of all indices, and a skeleton's slots are numbered with 16 bits.
        if (index != slot.slotindex() || index < 0 || index > std::numeric_limits<uint16_t>::max()) {
            engine::logOnce("Baked animation \"%s\" of \"%s\": wrong slot index %d",
                            record.animatename().c_str(), record.filename().c_str(), index);
            return false;
        }
        slots[index] = _readSlotBakeModel(slot);
    }
    model->setSlotArr(std::move(slots));

    std::vector<std::vector<int>> drawOrders;
    for (const proto::DrawOrderArray_DrawOrders& order : record.draworderarr().drawordersarr())
        drawOrders.emplace_back(order.draworder().begin(), order.draworder().end());
    model->setDrawOrderArr(std::move(drawOrders));
    std::vector<DrawOrderMD> changes;
    for (const proto::DrawOrderMD& change : record.draworderarrindex())
        changes.push_back({change.frame(), change.draworderindex()});
    model->setDrawOrderArrIndex(std::move(changes));
    std::vector<EventMD> events;
    for (const proto::EventMD& event : record.eventarr())
        events.push_back({event.frame(), {event.eventname().begin(), event.eventname().end()}});
    model->setEventArr(std::move(events));
    model->setCurrentFrameRate(record.currentframerate());
    model->setLastDrawOverTime(record.lastdrawovertime());
    // Must remain the last step, because the check needs the complete model. Playback does not
    // check again, so anything it takes for granted has to be verified by this call.
    return canBePlayed(*model);
}
