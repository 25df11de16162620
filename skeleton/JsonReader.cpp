/*
 * Parses JSON text into a SkeletonDescription, in which bones, slots and attachments refer to each
 * other by index instead of by name. JsonReader::parse() checks the length and the version and
 * hands the document to a DocumentReader, which fills name maps while it reads and looks names up
 * in them, so whatever is referred to has to be read first. The free functions convert single
 * values and supply defaults for absent ones. Problems in the content, whether found here or by
 * the JSON library, are thrown as exceptions and become the error text in parse().
 */
#include "skeleton/JsonReader.h"

#include <charconv>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

#include "skeleton/SkeletonDescription.h"

namespace skeleton {

namespace {

using nlohmann::json;

// The values of a text can take forty times its memory.
constexpr size_t longestText = 4 << 20;

[[noreturn]] void fail(const std::string& reason) {
    throw std::runtime_error(reason);
}

// Returns the array under `key`, or an empty array if the key is absent. Throws if the value is not an array.
const json& listIn(const json& object, const char* key) {
    // The empty list is static because the function returns a reference, which has to outlive the
    // call.
    static const json empty = json::array();
    const auto found = object.find(key);
    if (found == object.end())
        return empty;
    if (!found->is_array())
        fail(std::string("\"") + key + "\" is no list");
    return *found;
}

// An absent key gives an empty string, while a value of another type, null included, makes value()
// throw.
std::string textIn(const json& object, const char* key) {
    return object.value(key, std::string());
}

uint16_t indexFrom(const json& value) {
    // Do not dump() an array or object for the message: that recurses as deeply as the value is nested.
    if (value.is_structured())
        fail(std::string(value.type_name()) + " is no index");
    // The range is tested in 64 bits before narrowing, since 65536 cut to uint16_t would pass as
    // 0. The value `none` is refused because it stands for a missing index. Negative numbers and
    // floating-point numbers are not unsigned and fail as well, even 3.0.
    if (!value.is_number_unsigned() || value.get<uint64_t>() >= none)
        fail(value.dump() + " is no index");
    return value.get<uint16_t>();
}

engine::Vec2 vectorIn(const json& object, const char* key, engine::Vec2 fallback) {
    const auto found = object.find(key);
    return found == object.end() ? fallback
                                 : engine::Vec2(found->at(0).get<float>(), found->at(1).get<float>());
}

// Parses "#rrggbb" or "#rrggbbaa".
engine::Color4F colorFrom(const std::string& text) {
    uint32_t number = 0;
    const char* const end = text.data() + text.size();
    // from_chars() stops at the first character that is no hexadecimal digit, so only a result
    // pointer at the end proves that all digits were read. The length limits them to eight, which
    // fit into 32 bits.
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, number, 16).ptr != end) {
        fail("\"" + text + "\" is no colour");
    }
    // Without an alpha part the colour is opaque: "#ff8000" becomes 0xFF8000FF, whose channels are
    // 255, 128, 0 and 255.
    if (text.size() == 7)
        number = number << 8 | 0xFF;
    const auto channel = [=](int shift) { return static_cast<uint8_t>(number >> shift); };
    return engine::toColor4F({channel(24), channel(16), channel(8), channel(0)});
}

engine::Color4F colorIn(const json& object) {
    return colorFrom(object.value("color", std::string("#ffffff")));
}

BoneTransform transformIn(const json& object) {
    // A missing scale has to default to 1, as 0 would collapse the bone or picture.
    return {vectorIn(object, "position", {}), object.value("rotation", 0.0f),
            vectorIn(object, "scale", {1, 1}), vectorIn(object, "shear", {})};
}

BlendMode blendIn(const json& slot) {
    const std::string name = slot.value("blend", std::string("normal"));
    // The position of a name is the numeric value of its BlendMode, so this list has to follow the
    // order of the enumeration.
    const char* const names[] = {"normal", "additive", "multiply", "screen"};
    for (int i = 0; i < 4; ++i) {
        if (name == names[i])
            return static_cast<BlendMode>(i);
    }
    fail("\"" + name + "\" is no blend mode");
}

// Parses the optional easing after a keyframe's values: either "stepped" or the four numbers of a curve.
Easing easingFrom(const json& key, size_t place) {
    if (key.size() <= place)
        return {};
    const json& value = key[place];
    if (value == "stepped")
        return {Easing::Kind::Stepped, {}, {1, 1}};
    // The numbers [0.2, 0, 0.8, 1] give the control points (0.2, 0) and (0.8, 1). A string other
    // than "stepped" also gets here and makes at() throw.
    return {Easing::Kind::Curve,
            {value.at(0).get<float>(), value.at(1).get<float>()},
            {value.at(2).get<float>(), value.at(3).get<float>()}};
}

// A key is an array of a time, the values and an optional easing. For a channel of width 2, [0.5,
// 10, 20, "stepped"] has its values at 1 and 2 and its easing at 3. A colour is one text that
// yields four values, so its easing stands at 2.
ValueKey valueKeyFrom(const json& key, Channel channel) {
    ValueKey result;
    result.time = key.at(0).get<float>();
    if (channel == Channel::Color) {
        const engine::Color4F color = colorFrom(key.at(1).get<std::string>());
        result.values[0] = color.r;
        result.values[1] = color.g;
        result.values[2] = color.b;
        result.values[3] = color.a;
        result.easing = easingFrom(key, 2);
        return result;
    }
    const int width = widthOf(channel);
    for (int i = 0; i < width; ++i)
        result.values[i] = key.at(i + 1).get<float>();
    result.easing = easingFrom(key, width + 1);
    return result;
}

// Converts a JSON document to a SkeletonDescription, resolving names to indices.
class DocumentReader {
public:
    explicit DocumentReader(SkeletonDescription* result) : result_(result) {}

    // The order follows the references: slots and weights name bones, attachments name slots, and
    // animations name all three. `result_` must start out empty, because indices are counted from
    // the sizes of its lists.
    void read(const json& document) {
        for (const json& bone : listIn(document, "bones"))
            readBone(bone);
        const json& slots = listIn(document, "slots");
        for (const json& slot : slots)
            readSlot(slot);
        for (const json& skin : listIn(document, "skins"))
            readSkin(skin);
        // The slots' attachment names can be resolved only after the skins have been read.
        for (size_t i = 0; i < slots.size(); ++i) {
            // The test is needed because operator[] on a const object must not be given an absent
            // key.
            if (slots[i].contains("attachment")) {
                result_->slots[i].attachment =
                    attachmentNamed(static_cast<uint16_t>(i), slots[i]["attachment"]);
            }
        }
        for (const json& animation : listIn(document, "animations"))
            readAnimation(animation);
    }

private:
    using Names = std::map<std::string, uint16_t>;

    static uint16_t find(const Names& names, const std::string& name, const char* kind) {
        const auto found = names.find(name);
        if (found == names.end())
            fail(std::string("no ") + kind + " \"" + name + "\"");
        return found->second;
    }

    uint16_t boneIn(const json& object, const char* key) const {
        return find(bones_, object.at(key).get<std::string>(), "bone");
    }

    uint16_t slotNamed(const json& name) const { return find(slots_, name.get<std::string>(), "slot"); }

    // Returns the index of a slot's attachment name. JSON null means no attachment.
    uint16_t attachmentNamed(uint16_t slot, const json& name) const {
        if (name.is_null())
            return none;
        const auto found = attachments_.find({slot, name.get<std::string>()});
        if (found == attachments_.end())
            fail("slot \"" + result_->slots[slot].name + "\" has no attachment " + name.dump());
        return found->second;
    }

    void readBone(const json& bone) {
        const std::string name = textIn(bone, "name");
        // The parent is looked up before the bone's own name is added, so it must be an earlier
        // bone and cannot be the bone itself.
        const uint16_t parent = bone.contains("parent") ? boneIn(bone, "parent") : none;
        // emplace() keeps an existing entry, so among bones of the same name the first is the one
        // that gets found.
        bones_.emplace(name, static_cast<uint16_t>(result_->bones.size()));
        result_->bones.push_back({name, parent, transformIn(bone)});
    }

    void readSlot(const json& slot) {
        const std::string name = textIn(slot, "name");
        slots_.emplace(name, static_cast<uint16_t>(result_->slots.size()));
        result_->slots.push_back({name, boneIn(slot, "bone"), colorIn(slot), blendIn(slot), none});
    }

    void readSkin(const json& skin) {
        SkinDescription& result = result_->skins.emplace_back();
        result.name = textIn(skin, "name");
        for (const json& attachment : listIn(skin, "attachments"))
            readAttachment(attachment, &result.attachments.emplace_back());
    }

    void readAttachment(const json& attachment, AttachmentDescription* result) {
        const uint16_t slot = slotNamed(attachment.at("slot"));
        result->picture = attachment.at("picture").get<std::string>();
        const std::string name = attachment.value("name", result->picture);
        // The same name on the same slot gets one index in all skins, so a pose can keep its index
        // when the skin changes. If one skin adds "sword" for slot 2 as index 0, another skin's
        // "sword" for slot 2 leaves the map alone and takes over 0.
        const auto added = attachments_.emplace(std::pair(slot, name),
                                                static_cast<uint16_t>(result_->attachmentNames.size()));
        if (added.second)
            result_->attachmentNames.push_back({slot, name});
        result->name = added.first->second;
        result->color = colorIn(attachment);
        result->place = transformIn(attachment);
        for (const json& vertex : listIn(attachment, "vertices")) {
            result->vertices.push_back({{vertex.at(0).get<float>(), vertex.at(1).get<float>()},
                                        {vertex.at(2).get<float>(), vertex.at(3).get<float>()}});
        }
        for (const json& triangle : listIn(attachment, "triangles")) {
            for (int corner = 0; corner < 3; ++corner)
                result->triangles.push_back(indexFrom(triangle.at(corner)));
        }
        for (const json& weight : listIn(attachment, "weights")) {
            result->weights.push_back({indexFrom(weight.at(0)),
                                       find(bones_, weight.at(1).get<std::string>(), "bone"),
                                       weight.at(2).get<float>()});
        }
    }

    void readAnimation(const json& animation) {
        AnimationDescription& result = result_->animations.emplace_back();
        result.name = textIn(animation, "name");
        result.duration = animation.value("duration", 0.0f);
        for (const json& bone : listIn(animation, "bones")) {
            const uint16_t target = boneIn(bone, "bone");
            readValues(bone, "rotation", Channel::Rotation, target, &result);
            readValues(bone, "position", Channel::Position, target, &result);
            readValues(bone, "scale", Channel::Scale, target, &result);
            readValues(bone, "shear", Channel::Shear, target, &result);
        }
        for (const json& entry : listIn(animation, "slots")) {
            const uint16_t slot = slotNamed(entry.at("slot"));
            readValues(entry, "color", Channel::Color, slot, &result);
            if (entry.contains("attachment")) {
                AttachmentTimeline& timeline = result.attachments.emplace_back();
                timeline.slot = slot;
                for (const json& key : listIn(entry, "attachment"))
                    timeline.keys.push_back({key.at(0).get<float>(), attachmentNamed(slot, key.at(1))});
            }
        }
        for (const json& key : listIn(animation, "drawOrder")) {
            DrawOrderKey& order = result.drawOrders.emplace_back();
            order.time = key.at(0).get<float>();
            for (const json& slot : key.at(1))
                order.slots.push_back(slotNamed(slot));
        }
        for (const json& key : listIn(animation, "events"))
            result.events.push_back({key.at(0).get<float>(), key.at(1).get<std::string>()});
    }

    static void readValues(const json& object, const char* name, Channel channel, uint16_t target,
                           AnimationDescription* animation) {
        const json& keys = listIn(object, name);
        // Empty lists are dropped here because SkeletonBuilder rejects a value timeline without
        // keys.
        if (keys.empty())
            return;
        ValueTimelineDescription& timeline = animation->values.emplace_back();
        timeline.channel = channel;
        // The target is a slot index for Channel::Color and a bone index for the other channels.
        timeline.target = target;
        for (const json& key : keys)
            timeline.keys.push_back(valueKeyFrom(key, channel));
    }

    SkeletonDescription* const result_;
    Names bones_;
    Names slots_;
    std::map<std::pair<uint16_t, std::string>, uint16_t> attachments_;
};

}  // namespace

bool JsonReader::parse(std::string_view content, SkeletonDescription* description) {
    try {
        // This comes before parsing because it bounds the memory that the parsed values take: 4
        // MiB of text at forty times its size is 160 MiB.
        if (content.size() > longestText)
            fail("too long");
        const json document = json::parse(content);
        if (!acceptVersion(indexFrom(document.at("version"))))
            return false;
        // An exception can come halfway through, so after a failure the description may be partly
        // filled.
        DocumentReader(description).read(document);
        return true;
    } catch (const std::exception& error) {
        error_ = error.what();
        return false;
    }
}

}  // namespace skeleton
