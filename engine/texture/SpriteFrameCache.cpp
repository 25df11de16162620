/*
 * Turns sprite sheets into frames that can be looked up by name or alias. A sheet is read, its
 * picture comes from the texture cache, and State::add() files each frame under its sheet and in
 * an index by name and load order, and also in the global table if the name is free there. The
 * index decides which frame takes over a name when a sheet goes. After files have changed,
 * noticeReplacedSheets() has to run before loadReplacedSheets(), which reloads what the former
 * flagged. The tables have no lock.
 */
#include "engine/texture/SpriteFrameCache.h"

#include <cmath>
#include <map>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/base/LogOnce.h"
#include "engine/base/RefPtr.h"
#include "engine/files/FailedFiles.h"
#include "engine/files/FileUtils.h"
#include "engine/files/PropertyList.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/Texture.h"
#include "engine/texture/TextureCache.h"

namespace engine {

namespace {

using Frames = std::unordered_map<std::string, RefPtr<SpriteFrame>>;

// Owns its frames by their real names, without aliases. The index framesInSheets holds plain
// pointers to them, so a sheet must leave the index before it is destroyed.
struct Sheet {
    Frames frames;
    // The load order. When several sheets have a frame of the same name, the earliest wins.
    size_t order = 0;
    // Where the sheet was found, or "" if it did not come from a file.
    std::string file;
    // Lookups find another file by now.
    bool isReplaced = false;
};

SpriteFrame* makeFrame(const ValueMap& description, const ValueMap& metadata, Texture* texture) {
    const auto [x, y, width, height] = numbersOf<4>(entryOf(description, "textureRect"));
    const auto [offsetX, offsetY] = numbersOf<2>(entryOf(description, "spriteOffset"));
    const auto [fullWidth, fullHeight] = numbersOf<2>(entryOf(description, "spriteSourceSize"));
    return SpriteFrame::createWithTexture(texture, {x, y, width, height},
                                          entryOf(description, "textureRotated").asBool(), {offsetX, offsetY},
                                          {fullWidth, fullHeight}, scaleRatioOf(description, metadata));
}

// Returns the path of the sheet's image: the file named in its metadata, or else the PNG with
// the sheet's name.
std::string pictureOf(const ValueMap& dictionary, const std::string& plist) {
    const std::string name =
        entryOf(entryOf(dictionary, "metadata").asValueMap(), "textureFileName").asString();
    if (!name.empty())
        return FileUtils::getInstance()->fullPathFromRelativeFile(name, plist);
    // "ui/menu.plist" gives "ui/menu.png". A name without any dot is kept whole and gets the
    // ending added.
    return plist.substr(0, plist.rfind('.')) + ".png";
}

}  // namespace

float scaleRatioOf(const ValueMap& frame, const ValueMap& metadata) {
    const Value& own = entryOf(frame, "scaleRatio");
    // The frame's own ratio comes before that of the sheet. An own ratio of 0 still gives 1, even
    // if the metadata says 2, because SpriteFrame divides by the result.
    const float ratio = (own.isNull() ? entryOf(metadata, "scaleRatio") : own).asFloat();
    return std::isfinite(ratio) && ratio > 0 ? ratio : 1;
}

struct SpriteFrameCache::State {
    void add(const ValueMap& dictionary, Texture* texture, const std::string& plist);
    Sheet takeOut(const std::string& plist);
    template <typename Entry>
    const Entry* findEntry(const std::unordered_map<std::string, Entry>& table,
                           const std::string& name) const;
    SpriteFrame* find(const Frames& table, const std::string& name) const;
    void forget(const std::string& name);
    void forgetFramesOf(const Sheet& removed, const std::string& plist, bool onlyFromSheet);

    Frames frames;
    // Maps to names, not frames, so an alias follows its name when that passes to another sheet.
    // Entries outlive their sheet: they go only in removeSpriteFrames().
    std::unordered_map<std::string, std::string> aliases;
    std::unordered_map<std::string, Sheet> sheets;
    // The frames of each name in the loaded sheets, by the load order of these.
    std::unordered_map<std::string, std::map<size_t, SpriteFrame*>> framesInSheets;
    // Never reset, so no two sheets get the same order. The first sheet gets 1, which leaves 0 to
    // mean that there was none.
    size_t sheetsLoaded = 0;
};

// Adds a sheet. It takes the place of an earlier one of the same name.
void SpriteFrameCache::State::add(const ValueMap& dictionary, Texture* texture, const std::string& plist) {
    // Must come before the new entry is made under the same name. Holding the old sheet here also
    // keeps its frames alive until the global table has let go of them.
    const Sheet previous = takeOut(plist);
    Sheet& sheet = sheets[plist];
    // A reloaded sheet keeps its rank: if A (1) and B (2) share a name and A is loaded again, A
    // stays 1 and still wins. A new sheet would get 3.
    sheet.order = previous.order > 0 ? previous.order : ++sheetsLoaded;
    const ValueMap& metadata = entryOf(dictionary, "metadata").asValueMap();
    for (const auto& [name, description] : entryOf(dictionary, "frames").asValueMap()) {
        SpriteFrame* frame = makeFrame(description.asValueMap(), metadata, texture);
        frame->setName(name);
        frame->setPlist(plist);
        sheet.frames.emplace(name, frame);
        framesInSheets[name].emplace(sheet.order, frame);
        // A name that is taken keeps its frame for now, be it from another sheet or from the
        // previous version of this one.
        frames.try_emplace(name, frame);
        for (const Value& alias : entryOf(description.asValueMap(), "aliases").asValueVector())
            aliases[alias.asString()] = name;
    }
    // Runs after the new frames are in the index, so that forget() finds them. Names that the new
    // version lacks pass to another sheet or vanish. Frames that came from elsewhere stay.
    forgetFramesOf(previous, plist, true);
    // Nobody looks for the earlier picture any more. Whoever shows it keeps it.
    if (!previous.frames.empty() && previous.frames.begin()->second->getTexture() != texture)
        Director::getInstance()->getTextureCache()->removeTexture(
            previous.frames.begin()->second->getTexture());
}

// Removes a sheet, and returns it, or an empty one if it is not loaded. Its frames stay in the global table.
Sheet SpriteFrameCache::State::takeOut(const std::string& plist) {
    // Takes the whole node out of the table, so the frames stay alive while the index is cleaned
    // up.
    auto taken = sheets.extract(plist);
    if (taken.empty())
        return {};
    for (const auto& [name, frame] : taken.mapped().frames) {
        // Always found, as add() enters each frame of a sheet here too.
        const auto found = framesInSheets.find(name);
        found->second.erase(taken.mapped().order);
        // No empty map may remain, because forget() takes the first element of whatever it finds.
        if (found->second.empty())
            framesInSheets.erase(found);
    }
    return std::move(taken.mapped());
}

// Returns the entry of that name or of the name that it is an alias of, or null.
template <typename Entry>
const Entry* SpriteFrameCache::State::findEntry(const std::unordered_map<std::string, Entry>& table,
                                                const std::string& name) const {
    // A real name comes before an alias, and an alias is followed only once. The returned pointer
    // is good until the table changes.
    auto found = table.find(name);
    if (found == table.end()) {
        if (const auto alias = aliases.find(name); alias != aliases.end())
            found = table.find(alias->second);
    }
    return found == table.end() ? nullptr : &found->second;
}

SpriteFrame* SpriteFrameCache::State::find(const Frames& table, const std::string& name) const {
    const RefPtr<SpriteFrame>* const frame = findEntry(table, name);
    return frame ? frame->get() : nullptr;
}

// Removes the name from the global table, or maps it to the frame of the earliest loaded sheet that has it.
void SpriteFrameCache::State::forget(const std::string& name) {
    // A frame that covered one from a sheet gives way to the latter here, so the name may still be
    // found afterwards.
    const auto found = framesInSheets.find(name);
    if (found == framesInSheets.end())
        frames.erase(name);
    else
        frames[name] = found->second.begin()->second;
}

// Removes the frames of a sheet that was taken out from the global table.
void SpriteFrameCache::State::forgetFramesOf(const Sheet& removed, const std::string& plist,
                                             bool onlyFromSheet) {
    // The names belong to the removed sheet, not to the global table, so erasing entries there
    // does not disturb the loop. Without `onlyFromSheet`, a name is given up even if its current
    // frame came from elsewhere.
    for (const auto& [name, frame] : removed.frames) {
        const auto current = frames.find(name);
        if (current != frames.end() && (!onlyFromSheet || current->second->getPlist() == plist))
            forget(name);
    }
}

SpriteFrameCache* SpriteFrameCache::getInstance() {
    static auto* cache = new SpriteFrameCache();
    return cache;
}

SpriteFrameCache::SpriteFrameCache() : state_(std::make_unique<State>()) {}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist) {
    addSpriteFramesWithFile(plist, nullptr);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, Texture* texture) {
    // A sheet that is flagged as replaced does not count as loaded and gets past this. Its flag is
    // then cleared before the file is read, so a damaged file is not tried again until
    // noticeReplacedSheets() flags it once more.
    if (isSpriteFramesWithFileLoaded(plist))
        return;
    // The earlier sheet stays if the new one is damaged.
    if (const auto replaced = state_->sheets.find(plist); replaced != state_->sheets.end())
        replaced->second.isReplaced = false;
    const ValueMap dictionary = FileUtils::getInstance()->getValueMapFromFile(plist);
    if (dictionary.empty()) {
        logOnce("SpriteFrameCache: sheet %s is missing or damaged", plist.c_str());
        return;
    }
    if (!texture)
        texture = Director::getInstance()->getTextureCache()->addImage(pictureOf(dictionary, plist));
    if (!texture) {
        FailedFiles::addIncomplete(plist);
        logOnce("SpriteFrameCache: sheet %s has no picture", plist.c_str());
        return;
    }
    state_->add(dictionary, texture, plist);
    // Set last, since add() starts a fresh entry without a path. noticeReplacedSheets() compares
    // with this path.
    state_->sheets[plist].file = FileUtils::getInstance()->fullPathForFilename(plist);
}

void SpriteFrameCache::addSpriteFramesWithFiles(const std::vector<std::string>& plists) {
    // The sheets are read once just to collect their pictures, so that these can be requested
    // together, and a second time below to build the frames. Damaged sheets add no picture and are
    // logged in the second pass.
    std::vector<std::string> pictures;
    for (const std::string& plist : plists) {
        const ValueMap dictionary = isSpriteFramesWithFileLoaded(plist)
                                        ? ValueMap()
                                        : FileUtils::getInstance()->getValueMapFromFile(plist);
        if (!dictionary.empty())
            pictures.push_back(pictureOf(dictionary, plist));
    }
    Director::getInstance()->getTextureCache()->addImages(pictures);
    for (const std::string& plist : plists)
        addSpriteFramesWithFile(plist);
}

void SpriteFrameCache::addSpriteFramesWithDictionary(const ValueMap& dictionary, Texture* texture,
                                                     const std::string& plist) {
    // Such a sheet has no file path, so it is never flagged as replaced.
    if (texture && !isSpriteFramesWithFileLoaded(plist))
        state_->add(dictionary, texture, plist);
}

bool SpriteFrameCache::isSpriteFramesWithFileLoaded(const std::string& plist) const {
    const auto found = state_->sheets.find(plist);
    return found != state_->sheets.end() && !found->second.isReplaced;
}

void SpriteFrameCache::addSpriteFrame(SpriteFrame* frame, const std::string& name) {
    if (!frame)
        return;
    frame->setName(name);
    // Takes the name over from a sheet's frame, which stays in its sheet and returns once this one
    // is removed by name.
    state_->frames[name] = frame;
}

SpriteFrame* SpriteFrameCache::getSpriteFrameByName(const std::string& name) {
    SpriteFrame* frame = findSpriteFrameByName(name);
    if (!frame)
        logOnce("SpriteFrameCache: no frame %s", name.c_str());
    return frame;
}

SpriteFrame* SpriteFrameCache::findSpriteFrameByName(const std::string& name) const {
    return state_->find(state_->frames, name);
}

SpriteFrame* SpriteFrameCache::findSpriteFrameByName(const std::string& name,
                                                     const std::string& sheet) const {
    // The overload with a set logs nothing, so a miss here is silent.
    SpriteFrame* const own = getSpriteFrameByName(name, std::set{sheet});
    return own ? own : findSpriteFrameByName(name);
}

SpriteFrame* SpriteFrameCache::findSpriteFrameInFolder(const std::string& name,
                                                       const std::string& folder) const {
    if (const auto* const frames = state_->findEntry(state_->framesInSheets, name)) {
        // Runs in load order, so the earliest sheet in the folder wins. The folder is compared as
        // plain text: "ui" also matches "uikit/a.plist", while "ui/" does not.
        for (const auto& [order, frame] : *frames) {
            if (frame->getPlist().starts_with(folder))
                return frame;
        }
    }
    return nullptr;
}

SpriteFrame* SpriteFrameCache::getSpriteFrameByName(const std::string& name,
                                                    const std::set<std::string>& plists) const {
    SpriteFrame* result = findSpriteFrameByName(name);
    // If the global frame is from another sheet, the wanted sheets are searched themselves, in the
    // order of their names rather than that of loading.
    if (result && plists.contains(result->getPlist()))
        return result;
    for (const std::string& plist : plists) {
        const auto sheet = state_->sheets.find(plist);
        if (sheet == state_->sheets.end())
            continue;
        result = state_->find(sheet->second.frames, name);
        if (result)
            break;
    }
    return result;
}

void SpriteFrameCache::removeSpriteFramesFromFile(const std::string& plist, bool onlyFromSheet) {
    // The sheet is taken out first, so that forget() sees only those that remain. It lives until
    // the call ends, and is empty if it was not loaded, which changes nothing. The picture stays
    // in the texture cache.
    state_->forgetFramesOf(state_->takeOut(plist), plist, onlyFromSheet);
}

void SpriteFrameCache::removeSpriteFrameByName(const std::string& name) {
    state_->forget(name);
}

void SpriteFrameCache::removeSpriteFrames() {
    state_->frames.clear();
    state_->aliases.clear();
    // Frees frames that framesInSheets still points to, so that has to be cleared along with it.
    state_->sheets.clear();
    state_->framesInSheets.clear();
}

void SpriteFrameCache::noticeReplacedSheets() {
    const FileUtils& files = *FileUtils::getInstance();
    // Only sets flags; the old frames stay in use until the reload. A sheet loaded from
    // "base/ui.plist" is flagged once the lookup gives "patch/ui.plist", and the flag is cleared
    // if the old path is found again.
    for (auto& [plist, sheet] : state_->sheets) {
        // A sheet that only a patch has had is gone with that, and nobody misses it.
        sheet.isReplaced = !sheet.file.empty() && files.isRegularFile(plist) &&
                           files.fullPathForFilename(plist) != sheet.file;
    }
}

void SpriteFrameCache::loadReplacedSheets() {
    // The names are copied first, because reloading removes and adds entries of the table that is
    // being walked. The order of reloading does not matter for the ranks, as each sheet keeps its
    // own.
    std::vector<std::string> replaced;
    for (const auto& [plist, sheet] : state_->sheets) {
        if (sheet.isReplaced)
            replaced.push_back(plist);
    }
    for (const std::string& plist : replaced)
        addSpriteFramesWithFile(plist);
}

}  // namespace engine
