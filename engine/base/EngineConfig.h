#pragma once

#include <cstdint>
#include <string>

/// Process-wide switches. The application sets some once at start-up; everything else reads them at the
/// moment that the behaviour happens.
class EngineConfig {
public:
    /// Put before the file name of every sound keyframe of a binary scene.
    static std::string getCcbEfxPrefix() { return ccbEfxPrefix_; }
    static void setCcbEfxPrefix(const std::string& value) { ccbEfxPrefix_ = value; }

    /// Whether sound keyframes play.
    static bool getCCBAudioEnable() { return ccbAudioEnable_; }
    static void setCCBAudioEnable(bool value) { ccbAudioEnable_ = value; }

    /// Sends the custom event "CCB_PLAY_SOUND" with the audio id after a binary scene started a sound.
    static bool pushNotificationWhenCCBSoundPlayed() { return pushNotificationWhenCCBSoundPlayed_; }
    static void setPushNotificationWhenCCBSoundPlayed(bool value) {
        pushNotificationWhenCCBSoundPlayed_ = value;
    }

    /// Scene files name sprite frames plainly, without the file's root path before them.
    static bool getIgnoreCCBPath() { return ignoreCCBPath_; }
    static void setIgnoreCCBPath(bool value) { ignoreCCBPath_ = value; }

    /// Nodes bound to a binary scene's timeline get cascading opacity.
    static bool getOpacityCCBEnable() { return opacityCCBEnable_; }
    static void setOpacityCCBEnable(bool value) { opacityCCBEnable_ = value; }

    /// The same for colour.
    static bool getColorCCBEnable() { return colorCCBEnable_; }
    static void setColorCCBEnable(bool value) { colorCCBEnable_ = value; }

    /// A particle system restarts when it is shown and stops when it is hidden.
    static bool getParticleVisibleReset() { return particleVisibleReset_; }
    static void setParticleVisibleReset(bool value) { particleVisibleReset_ = value; }

    /// A particle system's colours follow its displayed opacity; below 100 it draws additively.
    static bool getParticleOpacity() { return particleOpacity_; }
    static void setParticleOpacity(bool value) { particleOpacity_ = value; }

    /// Invisible particle systems skip their update.
    static bool isParticleUpdateOptimize() { return particleUpdateOptimize_; }
    static void setParticleUpdateOptimize(bool value) { particleUpdateOptimize_ = value; }

    /// Changing the total particle count keeps the emission rate.
    static bool isCCBParticleUseEmitrate() { return ccbParticleUseEmitrate_; }
    static void setCCBParticleUseEmitrate(bool value) { ccbParticleUseEmitrate_ = value; }

    /// Particles of binary scenes take their texture from "displayFrame".
    static bool isCCBParticleUseTexturePlist() { return ccbParticleUseTexturePlist_; }
    static void setCCBParticleUseTexturePlist(bool value) { ccbParticleUseTexturePlist_ = value; }

    /// A texture property of a binary scene's particles also sets the grouped position type.
    static bool isCCBParticlePositionTypeSettable() { return ccbParticlePositionTypeSettable_; }
    static void setCCBParticlePositionTypeSettable(bool value) { ccbParticlePositionTypeSettable_ = value; }

    /// The same for a sprite-frame property.
    static bool isParticlePositionTypeGroupWhenSetTexture() {
        return particlePositionTypeGroupWhenSetTexture_;
    }
    static void setParticlePositionTypeGroupWhenSetTexture(bool value) {
        particlePositionTypeGroupWhenSetTexture_ = value;
    }

    /// The picture shown in place of one that is missing.
    static std::string getDefaultEmptyPic() { return defaultEmptyPic_; }
    static void setDefaultEmptyPic(const std::string& value) { defaultEmptyPic_ = value; }

    /// An unknown frame name is loaded as a picture and registered as a frame.
    static bool getAutoAddSingleImage2Cache() { return autoAddSingleImage2Cache_; }
    static void setAutoAddSingleImage2Cache(bool value) { autoAddSingleImage2Cache_ = value; }

    /// A missing picture is looked for as ".astc".
    static bool isPictureReplaceAstc() { return pictureReplaceAstc_; }
    static void setPictureReplaceAstc(bool value) { pictureReplaceAstc_ = value; }

    /// Then as ".webp".
    static bool isPictureReplaceWebp() { return pictureReplaceWebp_; }
    static void setPictureReplaceWebp(bool value) { pictureReplaceWebp_ = value; }

    /// Pictures are decoded on two threads.
    static bool isAddImageAsyncWith2Threads() { return addImageAsyncWith2Threads_; }
    static void setAddImageAsyncWith2Threads(bool value) { addImageAsyncWith2Threads_ = value; }

    /// Labels take a bitmap font's own size, whatever the content scale factor is.
    static bool isIgnoreScaleFactor4Label() { return ignoreScaleFactor4Label_; }
    static void setIgnoreScaleFactor4Label(bool value) { ignoreScaleFactor4Label_ = value; }

    /// The ".ogg" twin of a sound file is played when there is one.
    static bool isAndroidMp3ReplaceOgg() { return androidMp3ReplaceOgg_; }
    static void setAndroidMp3ReplaceOgg(bool value) { androidMp3ReplaceOgg_ = value; }

    /// From this API level on decoded sounds are cached.
    static int32_t minAudioCacheSupportAndroidSystemVersion() {
        return minAudioCacheSupportAndroidSystemVersion_;
    }
    static void setMinAudioCacheSupportAndroidSystemVersion(int32_t value) {
        minAudioCacheSupportAndroidSystemVersion_ = value;
    }

    /// A horizontal, bouncing scroll view set to a positive offset without animation gets 0.
    static bool isScrollViewContentOffsetForceLessThanZero() {
        return scrollViewContentOffsetForceLessThanZero_;
    }
    static void setScrollViewContentOffsetForceLessThanZero(bool value) {
        scrollViewContentOffsetForceLessThanZero_ = value;
    }

    /// Baked animation files are read whole; otherwise by ranges.
    static bool isCharacterObkCache() { return characterObkCache_; }
    static void setCharacterObkCache(bool value) { characterObkCache_ = value; }

    /// Scale of run-time texture merging.
    static float getMergeScale() { return mergeScale_; }
    static void setMergeScale(float value) { mergeScale_ = value; }

    /// Kept for the banner's placement.
    static bool isAdmobBannerMoveToUpByNumPixels() { return admobBannerMoveToUpByNumPixels_; }
    static void setAdmobBannerMoveToUpByNumPixels(bool value) { admobBannerMoveToUpByNumPixels_ = value; }

private:
    static inline std::string ccbEfxPrefix_;
    static inline bool ccbAudioEnable_ = true;
    static inline bool pushNotificationWhenCCBSoundPlayed_ = false;
    static inline bool ignoreCCBPath_ = false;
    static inline bool opacityCCBEnable_ = false;
    static inline bool colorCCBEnable_ = false;
    static inline bool particleVisibleReset_ = false;
    static inline bool particleOpacity_ = false;
    static inline bool particleUpdateOptimize_ = false;
    static inline bool ccbParticleUseEmitrate_ = false;
    static inline bool ccbParticleUseTexturePlist_ = false;
    static inline bool ccbParticlePositionTypeSettable_ = true;
    static inline bool particlePositionTypeGroupWhenSetTexture_ = true;
    static inline std::string defaultEmptyPic_;
    static inline bool autoAddSingleImage2Cache_ = false;
    static inline bool pictureReplaceAstc_ = false;
    static inline bool pictureReplaceWebp_ = false;
    static inline bool addImageAsyncWith2Threads_ = false;
    static inline bool ignoreScaleFactor4Label_ = false;
    static inline bool androidMp3ReplaceOgg_ = false;
    static inline int32_t minAudioCacheSupportAndroidSystemVersion_ = 17;
    static inline bool scrollViewContentOffsetForceLessThanZero_ = false;
    static inline bool characterObkCache_ = true;
    static inline float mergeScale_ = 1;
    static inline bool admobBannerMoveToUpByNumPixels_ = false;
};
