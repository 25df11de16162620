#pragma once

/// Gives the class `T` its one instance: `class CtlMoveLimit : public Singleton<CtlMoveLimit>`.
template <typename T>
class Singleton {
public:
    /// Returns the instance, which is created on first use and lives until the process ends.
    static T* getInstance() {
        static T* const instance = new T();
        return instance;
    }
};
