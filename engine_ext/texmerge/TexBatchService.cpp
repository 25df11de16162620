#include "engine_ext/texmerge/TexBatchService.h"

#include <algorithm>
#include <utility>

#include "engine/files/FileUtils.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "engine_ext/texmerge/MergeCenter.h"
#include "engine_ext/texmerge/MergeFolder.h"

namespace mtp {

namespace {

/// Returns everything that the requested texts may show.
std::string textsOf(const RequestMergeFont1::ReqFnt& font) {
    LocalizationMgrV2& localization = *LocalizationMgrV2::getInstance();
    std::string text = font.text;
    if (!font.lanKey.empty() && !font.lanFile.empty())
        text += localization.getString({true, font.lanFile, font.lanKey});
    else if (!font.lanKey.empty())
        text += localization.getTextInAllLanguages(font.lanKey);
    // Labels show Arabic letters in their contextual forms.
    return text + localization.transormArabic(text);
}

/// Adds the characters of a requested font. Returns true if any of them is new.
bool updateFont(const RequestMergeFont1::ReqFnt& font, ModAreaDat* dat) {
    OldFNTData& source = dat->oldFntInfo[font.fntFile];
    NewFNTData& reduced = dat->newFntInfo[font.newFntName];
    source.newFntName = font.newFntName;
    const std::string text = textsOf(font);
    source.needPickFnt |= !text.empty();
    if (isInCharSet(text, reduced.charSet))
        return false;
    stringInsertToUtf32CodePoint(text, &reduced.charSet);
    reduced.isMerged = false;
    return true;
}

/// Adds the names to `*set`. Returns true if any of them is new.
bool addNames(const std::set<std::string>& names, std::set<std::string>* set) {
    const size_t previous = set->size();
    set->insert(names.begin(), names.end());
    return set->size() > previous;
}

/// Adds the names of a sheet's frames, where no names stand for the whole sheet. Returns true if any frame is
/// new.
bool addFrames(const std::set<std::string>& names, std::set<std::string>* frames) {
    if (frames->empty())
        return false;
    if (!names.empty())
        return addNames(names, frames);
    frames->clear();
    return true;
}

/// Adds the requested images. Returns true if any of them is new.
bool updateRequestPlist(const RequestMergeImage& request, ModAreaDat* dat) {
    bool isChanged = false;
    for (const RequestMergeImage::ReqPlist& sheet : request.plists) {
        const auto [entry, isNew] = dat->rawPlistInfo.try_emplace(sheet.plist, sheet.frames);
        isChanged |= isNew || addFrames(sheet.frames, &entry->second);
    }
    if (addNames(request.singleImages, &dat->sigleFrameNames)) {
        isChanged = true;
        addNames(request.singleImages, &dat->rawPlistInfo[""]);
    }
    return isChanged;
}

/// Adds the pictures of the reduced fonts to the images to merge.
void pickFnt2Plist(ModAreaDat* dat) {
    for (const auto& [name, font] : dat->newFntInfo) {
        if (font.canBeUsed())
            dat->rawPlistInfo[""].insert(getPictureOfReducedFont(name));
    }
}

bool usesImage(const ModAreaDat& dat, const std::string& image) {
    return dat.sigleFrameNames.contains(image) ||
           std::any_of(dat.rawPlistInfo.begin(), dat.rawPlistInfo.end(),
                       [&image](const auto& sheet) { return sheet.second.contains(image); });
}

}  // namespace

TexBatchService* TexBatchService::getInstance() {
    static TexBatchService* const instance = new TexBatchService;
    return instance;
}

TexBatchService::TexBatchService() {
    engine::FileUtils& files = *engine::FileUtils::getInstance();
    files.addSearchPath(files.getInsyncPath());
    openMergeFolder();
}

ModArea* TexBatchService::getArea(const std::string& areaId) {
    std::unique_ptr<ModArea>& area = areas_[areaId];
    if (!area)
        area = std::make_unique<ModArea>(areaId, this);
    return area.get();
}

// ---- Requests

void TexBatchService::preSetMerge(const RequestMergeImage& image, const RequestMergeFont1& font) {
    if (__TextureBatchService_Enable)
        preset_.insert_or_assign(image.areaId, MergeTaskData{image, font.fonts});
}

void TexBatchService::requestMerge(const std::string& areaId) {
    if (!__TextureBatchService_Enable || preset_.empty())
        return;
    if (auto request = preset_.extract(areaId)) {
        queue_.push_back(std::move(request.mapped()));
        startNextRequest();
    }
}

void TexBatchService::requestMerge(const RequestMergeImage& image, const RequestMergeFont1& font) {
    if (!__TextureBatchService_Enable)
        return;
    queue_.push_back({image, font.fonts});
    startNextRequest();
}

void TexBatchService::startNextRequest() {
    if (current_)
        return;
    const auto next = std::find_if(queue_.begin(), queue_.end(), [this](const MergeTaskData& request) {
        return !packing_.contains(request.image.areaId);
    });
    if (next == queue_.end())
        return;
    current_ = std::move(*next);
    queue_.erase(next);
    updateMergeArea();
}

void TexBatchService::updateMergeArea() {
    const RequestMergeImage& request = current_->image;
    ModArea* const area = getArea(request.areaId);
    ModAreaDat& dat = area->getData();
    area->setRequest(request);
    area->checkSources();

    // New characters alone change no page. The font stage makes a new reduced font, unless the font has none
    // of the area's characters, and only that has to be merged.
    bool hasNewText = false;
    for (const RequestMergeFont1::ReqFnt& font : current_->fonts)
        hasNewText |= updateFont(font, &dat);
    bool needMerge = request.force || dat.version < request.version || dat.status != AreaStatus::Merged;
    needMerge |= updateRequestPlist(request, &dat);
    if (needMerge)
        dat.status = AreaStatus::Merging;
    if (needMerge || hasNewText) {
        dat.sources = findSourceFiles(dat);
        // Not later: the merge replaces files one by one, and if the process is killed in between, the next
        // one must not use them.
        area->saveDataNoDelay();
    }
    fontStage_.checkArea(area, [this] { endPickNewFontTask(); });
}

void TexBatchService::endPickNewFontTask() {
    const std::string areaId = current_->image.areaId;
    ModArea* const area = getArea(areaId);
    ModAreaDat& dat = area->getData();
    pickFnt2Plist(&dat);
    area->saveData(0.1f);
    if (dat.status == AreaStatus::Merging) {
        packing_.insert(areaId);
        MergeCenter::getInstance()->startMerge(area, dat.rawPlistInfo);
    }
    current_.reset();
    startNextRequest();
}

void TexBatchService::areaMergeEnded(const std::string& areaId) {
    packing_.erase(areaId);
    startNextRequest();
}

// ---- Lookups

ResponseMergeResult TexBatchService::getMergeResult(const std::string& areaId) {
    if (!__TextureBatchService_Enable)
        return {};
    ModArea* const area = getArea(areaId);
    area->checkSources();
    const ModAreaDat& dat = area->getData();
    if (dat.status != AreaStatus::Merged)
        return {dat.status, dat.version, {}};
    return {dat.status, dat.version, dat.plist};
}

ResponseMergeResult TexBatchService::getMergeResultOfSigleImg(const std::string& areaId,
                                                              const std::string& image) {
    const bool isKnown = __TextureBatchService_Enable && usesImage(getArea(areaId)->getData(), image);
    return isKnown ? getMergeResult(areaId) : ResponseMergeResult();
}

ResponseMergeFntResult TexBatchService::getMergeResultOfFnt(const std::string& areaId,
                                                            const std::string& fntFile,
                                                            const std::string& text) {
    using Code = ResponseMergeFntResult::Code;
    if (!__TextureBatchService_Enable)
        return {};
    const ModAreaDat& dat = getArea(areaId)->getData();
    const auto source = dat.oldFntInfo.find(fntFile);
    if (source == dat.oldFntInfo.end())
        return {false, dat.newFntInfo.contains(fntFile) ? Code::IsReducedFont : Code::UnknownFont, ""};
    const std::string& name = source->second.newFntName;
    const auto reduced = dat.newFntInfo.find(name);
    if (reduced == dat.newFntInfo.end())
        return {false, Code::NoReducedFont, ""};
    if (!isInCharSet(text, reduced->second.charSet))
        return {false, Code::LacksCharacters, name};
    return {dat.status == AreaStatus::Merged && reduced->second.canBeUsed(), Code::Covered, name};
}

}  // namespace mtp
