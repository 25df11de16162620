#pragma once

/// The kind of a clear effect.
enum EFX_TYPE : int {
    EFX_TYPE_NONE = 0,
    /// A striped piece clears its row or its column.
    EFX_TYPE_H = 1,
    EFX_TYPE_V = 2,
    EFX_TYPE_BOMB = 4,
    /// Two striped pieces.
    EFX_TYPE_SMALL_CROSS = 5,
    /// A striped piece and a bomb.
    EFX_TYPE_BIG_CROSS = 6,
    /// Two bombs.
    EFX_TYPE_BIG_BOMB = 8,
    /// A colour bomb on its own.
    EFX_TYPE_RAINBOW = 9,
    /// Two colour bombs.
    EFX_TYPE_RAINBOW_ALL = 10,
    /// A colour bomb and a bomb.
    EFX_TYPE_RAINBOW_BOMB = 11,
    /// A colour bomb and a striped piece.
    EFX_TYPE_RAINBOW_HV = 13,
    /// The blasts of defeated monsters.
    EFX_TYPE_MONSTER_BOMB = 16,
    EFX_TYPE_MONSTER_V = 17,
};
