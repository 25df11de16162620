#pragma once

namespace engine::java {

/// Sends every line of the engine's log and of the key-value store's log to the method `log` of the engine's
/// Java support class, on the thread that logs it. Lines that cannot be delivered to Java, and those logged
/// while the process exits, go to standard error. It is called once, when the library is loaded.
void sendLogToJava();

}  // namespace engine::java
