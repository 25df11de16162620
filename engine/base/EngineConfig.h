#pragma once

#include <cstdint>
#include <string>

/// Process-wide settings. The application sets some of them at start-up. Other code reads a setting each time
/// it needs the value.
class EngineConfig {
public:
    /// The prefix added to the file name of every sound keyframe in a binary scene.
    static std::string getCcbEfxPrefix() { return ccbEfxPrefix_; }
    static void setCcbEfxPrefix(const std::string& value) { ccbEfxPrefix_ = value; }

    /// Whether sound keyframes play.
    static bool getCCBAudioEnable() { return ccbAudioEnable_; }
    static void setCCBAudioEnable(bool value) { ccbAudioEnable_ = value; }

    /// Whether the custom event "CCB_PLAY_SOUND" is dispatched, with the audio id, after a binary scene
    /// starts a sound.
    static bool pushNotificationWhenCCBSoundPlayed() { return pushNotificationWhenCCBSoundPlayed_; }
    static void setPushNotificationWhenCCBSoundPlayed(bool value) {
        pushNotificationWhenCCBSoundPlayed_ = value;
    }

    /// Whether sprite frame names in scene files are used as they are, without prepending the
    /// file's root path.
    static bool getIgnoreCCBPath() { return ignoreCCBPath_; }
    static void setIgnoreCCBPath(bool value) { ignoreCCBPath_ = value; }

    /// Whether nodes bound to a binary scene's timeline have cascading opacity enabled.
    static bool getOpacityCCBEnable() { return opacityCCBEnable_; }
    static void setOpacityCCBEnable(bool value) { opacityCCBEnable_ = value; }

    /// Whether nodes bound to a binary scene's timeline have cascading colour enabled.
    static bool getColorCCBEnable() { return colorCCBEnable_; }
    static void setColorCCBEnable(bool value) { colorCCBEnable_ = value; }

    /// Whether a particle system restarts when it is shown and stops when it is hidden.
    static bool getParticleVisibleReset() { return particleVisibleReset_; }
    static void setParticleVisibleReset(bool value) { particleVisibleReset_ = value; }

    /// Whether particle colours fade with the parent's displayed opacity. Below an opacity of 100 the
    /// particles are then drawn with additive blending.
    static bool getParticleOpacity() { return particleOpacity_; }
    static void setParticleOpacity(bool value) { particleOpacity_ = value; }

    /// Whether invisible particle systems skip their update.
    static bool isParticleUpdateOptimize() { return particleUpdateOptimize_; }
    static void setParticleUpdateOptimize(bool value) { particleUpdateOptimize_ = value; }

    /// Whether the emission rate is kept, rather than recomputed, when the total particle count changes.
    static bool isCCBParticleUseEmitrate() { return ccbParticleUseEmitrate_; }
    static void setCCBParticleUseEmitrate(bool value) { ccbParticleUseEmitrate_ = value; }

    /// Whether particle systems in binary scenes take their texture from the "displayFrame" property.
    static bool isCCBParticleUseTexturePlist() { return ccbParticleUseTexturePlist_; }
    static void setCCBParticleUseTexturePlist(bool value) { ccbParticleUseTexturePlist_ = value; }

    /// Whether setting a texture property on a binary scene's particle system also selects the grouped
    /// position type.
    static bool isCCBParticlePositionTypeSettable() { return ccbParticlePositionTypeSettable_; }
    static void setCCBParticlePositionTypeSettable(bool value) { ccbParticlePositionTypeSettable_ = value; }

    /// Whether setting a sprite frame property on such a particle system also selects the grouped
    /// position type.
    static bool isParticlePositionTypeGroupWhenSetTexture() {
        return particlePositionTypeGroupWhenSetTexture_;
    }
    static void setParticlePositionTypeGroupWhenSetTexture(bool value) {
        particlePositionTypeGroupWhenSetTexture_ = value;
    }

    /// The placeholder image that is shown instead of a missing one.
    static std::string getDefaultEmptyPic() { return defaultEmptyPic_; }
    static void setDefaultEmptyPic(const std::string& value) { defaultEmptyPic_ = value; }

    /// Whether an unknown sprite frame name is loaded as an image file and added to the sprite frame cache.
    static bool getAutoAddSingleImage2Cache() { return autoAddSingleImage2Cache_; }
    static void setAutoAddSingleImage2Cache(bool value) { autoAddSingleImage2Cache_ = value; }

    /// Whether a missing image is looked up again with the extension ".astc".
    static bool isPictureReplaceAstc() { return pictureReplaceAstc_; }
    static void setPictureReplaceAstc(bool value) { pictureReplaceAstc_ = value; }

    /// Whether a missing image is looked up again with the extension ".webp". ".astc" is tried first.
    static bool isPictureReplaceWebp() { return pictureReplaceWebp_; }
    static void setPictureReplaceWebp(bool value) { pictureReplaceWebp_ = value; }

    /// Whether asynchronous loading decodes images on two threads instead of one.
    static bool isAddImageAsyncWith2Threads() { return addImageAsyncWith2Threads_; }
    static void setAddImageAsyncWith2Threads(bool value) { addImageAsyncWith2Threads_ = value; }

    /// Whether an ".ogg" file with the same base name, if there is one, is played instead of the
    /// requested sound file.
    static bool isAndroidMp3ReplaceOgg() { return androidMp3ReplaceOgg_; }
    static void setAndroidMp3ReplaceOgg(bool value) { androidMp3ReplaceOgg_ = value; }

    /// The lowest Android API level on which decoded sounds are cached.
    static int32_t minAudioCacheSupportAndroidSystemVersion() {
        return minAudioCacheSupportAndroidSystemVersion_;
    }
    static void setMinAudioCacheSupportAndroidSystemVersion(int32_t value) {
        minAudioCacheSupportAndroidSystemVersion_ = value;
    }

    /// Whether a horizontal scroll view with bouncing enabled clamps a positive offset to 0 when the offset
    /// is set without animation.
    static bool isScrollViewContentOffsetForceLessThanZero() {
        return scrollViewContentOffsetForceLessThanZero_;
    }
    static void setScrollViewContentOffsetForceLessThanZero(bool value) {
        scrollViewContentOffsetForceLessThanZero_ = value;
    }

    /// Whether baked animation files are read whole rather than in ranges.
    static bool isCharacterObkCache() { return characterObkCache_; }
    static void setCharacterObkCache(bool value) { characterObkCache_ = value; }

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
    static inline bool androidMp3ReplaceOgg_ = false;
    static inline int32_t minAudioCacheSupportAndroidSystemVersion_ = 17;
    static inline bool scrollViewContentOffsetForceLessThanZero_ = false;
    static inline bool characterObkCache_ = true;
};
