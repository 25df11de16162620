#include "engine/audio/VorbisHeader.h"

#include <gtest/gtest.h>

#include <bit>

#include "tests/tools/OggFile.h"

namespace engine {
namespace {

/// Writes the header packet of an Ogg Vorbis file that describes its tables.
class HeaderWriter {
public:
    explicit HeaderWriter(int tables) {
        oggpack_writeinit(&bits_);
        for (const char c : {'\x05', 'v', 'o', 'r', 'b', 'i', 's'})
            write(uint8_t(c), 8);
        write(tables - 1, 8);
    }
    ~HeaderWriter() { oggpack_writeclear(&bits_); }

    /// Adds a table as the encoder writes it: three dimensions, 27 entries, and three numbers for all values.
    void addUsualTable() {
        begin(3, 27);
        write(0, 2);
        for (int i = 0; i < 27; ++i)
            write(4, 5);
        write(1, 4);
        write(0, 32);
        write(0, 32);
        write(7, 4);
        write(0, 1);
        for (int i = 0; i < 3; ++i)
            write(100, 8);
    }
    /// Adds a table of which each entry has the same length and no value.
    void addPlainTable(unsigned entries) {
        begin(1, entries);
        write(1, 1);
        write(22, 5);
        write(entries, std::bit_width(entries));
        write(0, 4);
    }

    std::vector<uint8_t> makeFile() { return makeOggFile(oggpack_get_buffer(&bits_), oggpack_bytes(&bits_)); }

private:
    void begin(unsigned dimensions, unsigned entries) {
        write(0x564342, 24);
        write(dimensions, 16);
        write(entries, 24);
    }
    void write(unsigned long value, int size) { oggpack_write(&bits_, value, size); }

    oggpack_buffer bits_;
};

TEST(VorbisHeaderTest, TablesOfMillionsOfValuesAreRefused) {
    constexpr int tables = 256;
    HeaderWriter usual(tables), huge(tables);
    for (int i = 0; i < tables; ++i) {
        usual.addUsualTable();
        if (i < tables / 2)
            huge.addUsualTable();
        else
            huge.addPlainTable((1 << 23) - 1);
    }
    EXPECT_TRUE(hasReasonableTables(usual.makeFile()));
    EXPECT_FALSE(hasReasonableTables(huge.makeFile()));
}

}  // namespace
}  // namespace engine
