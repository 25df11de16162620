/*
 * Puts the same shuffled pairs through three key-value stores and reports how long our writes and
 * reads take relative to each peer's. The pairs are made once and handed, with one temporary
 * folder, to three measuring functions that run one after another. Each opens its own database,
 * times the writes, then times reads that depend on those writes and check every value. Opening
 * and closing stay outside the timings, and a failed check ends the process before anything is
 * reported.
 */
#include <lmdb.h>
#include <sqlite3.h>

#include <algorithm>
#include <cstdio>
#include <random>
#include <string>
#include <vector>

#include "benchmarks/Bench.h"
#include "kvstore/Store.h"
#include "tests/tools/TemporaryFolder.h"

/// Compares our store with SQLite and LMDB. A setting must survive a killed process, so the peers commit each
/// write in its own transaction. Their reads share a single transaction, which is their fastest mode.
namespace {

// The labels in benchKvstore spell this number out, so change them together.
constexpr int operationCount = 100'000;

struct Pair {
    std::string key;
    std::string value;
};

// Milliseconds for all the operations together, not for one.
struct Times {
    double set = 0;
    double get = 0;
};

// The non-zero exit status also makes the parent process, which waits in bench::inNewProcess,
// report a failed run.
void require(bool condition, const char* what) {
    if (!condition) {
        std::fprintf(stderr, "kvstore bench: %s failed\n", what);
        std::exit(2);
    }
}

// For i = 3 the pair is "setting_key_3" and "value 21". No key occurs twice, so every set adds an
// entry and none overwrites one.
std::vector<Pair> makePairs() {
    std::vector<Pair> pairs;
    for (int i = 0; i < operationCount; ++i)
        pairs.push_back({"setting_key_" + std::to_string(i), "value " + std::to_string(i * 7)});
    // The fixed seed gives each run the same order, and shuffling denies the stores the advantage
    // of keys that arrive sorted.
    std::shuffle(pairs.begin(), pairs.end(), std::mt19937(1));
    return pairs;
}

Times measureStore(const std::string& folder, const std::vector<Pair>& pairs) {
    kv::Store* store = kv::Store::open("bench", folder);
    require(store, "open");
    Times times;
    times.set = bench::milliseconds([&] {
        for (const Pair& pair : pairs)
            require(store->setString(pair.key, pair.value), "set");
    });
    // The comparison is timed too, as it is for both peers.
    times.get = bench::milliseconds([&] {
        std::string value;
        for (const Pair& pair : pairs)
            require(store->readString(pair.key, value) && value == pair.value, "get");
    });
    store->close();
    return times;
}

Times measureSqlite(const std::string& folder, const std::vector<Pair>& pairs) {
    sqlite3* database = nullptr;
    sqlite3_stmt* set = nullptr;
    sqlite3_stmt* get = nullptr;
    require(sqlite3_open((folder + "sqlite").c_str(), &database) == SQLITE_OK, "sqlite open");
    // With synchronous off, SQLite leaves flushing to the system: commits outlive a killed
    // process, though not a power cut. WITHOUT ROWID keeps the values in the key's own tree, so a
    // get needs one search.
    const char* setUp =
        "PRAGMA journal_mode=WAL; PRAGMA synchronous=OFF;"
        "CREATE TABLE pairs (key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;";
    require(sqlite3_exec(database, setUp, nullptr, nullptr, nullptr) == SQLITE_OK, "sqlite set-up");
    sqlite3_prepare_v2(database, "INSERT OR REPLACE INTO pairs VALUES (?, ?)", -1, &set, nullptr);
    sqlite3_prepare_v2(database, "SELECT value FROM pairs WHERE key = ?", -1, &get, nullptr);

    // SQLITE_STATIC makes SQLite use the text in place, so the pairs must stay unchanged while
    // they are bound.
    const auto bind = [](sqlite3_stmt* statement, int index, const std::string& text) {
        sqlite3_bind_text(statement, index, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    };
    Times times;
    // No BEGIN is open here, so each INSERT commits as it finishes.
    times.set = bench::milliseconds([&] {
        for (const Pair& pair : pairs) {
            bind(set, 1, pair.key);
            bind(set, 2, pair.value);
            require(sqlite3_step(set) == SQLITE_DONE, "sqlite set");
            // A statement must be reset before new values can be bound to it.
            sqlite3_reset(set);
        }
    });
    times.get = bench::milliseconds([&] {
        sqlite3_exec(database, "BEGIN", nullptr, nullptr, nullptr);
        std::string value;
        for (const Pair& pair : pairs) {
            bind(get, 1, pair.key);
            require(sqlite3_step(get) == SQLITE_ROW, "sqlite get");
            // Copied before the reset, which invalidates the column's pointer.
            value.assign(reinterpret_cast<const char*>(sqlite3_column_text(get, 0)),
                         static_cast<size_t>(sqlite3_column_bytes(get, 0)));
            require(value == pair.value, "sqlite get");
            sqlite3_reset(get);
        }
        sqlite3_exec(database, "COMMIT", nullptr, nullptr, nullptr);
    });
    // sqlite3_close refuses to close a connection that still has unfinalized statements.
    sqlite3_finalize(set);
    sqlite3_finalize(get);
    sqlite3_close(database);
    return times;
}

Times measureLmdb(const std::string& folder, const std::vector<Pair>& pairs) {
    const auto view = [](const std::string& text) {
        return MDB_val{text.size(), const_cast<char*>(text.data())};
    };
    MDB_env* environment = nullptr;
    MDB_txn* transaction = nullptr;
    MDB_dbi database = 0;
    mdb_env_create(&environment);
    // 256 << 20 is 268,435,456 bytes, the most the database may grow to.
    mdb_env_set_mapsize(environment, size_t{256} << 20);
    require(mdb_env_open(environment, (folder + "lmdb").c_str(), MDB_NOSUBDIR | MDB_NOSYNC | MDB_WRITEMAP,
                         0600) == 0,
            "lmdb open");
    // Committing this transaction keeps the database handle valid for the later ones.
    mdb_txn_begin(environment, nullptr, 0, &transaction);
    mdb_dbi_open(transaction, nullptr, 0, &database);
    mdb_txn_commit(transaction);

    Times times;
    times.set = bench::milliseconds([&] {
        for (const Pair& pair : pairs) {
            MDB_val key = view(pair.key);
            MDB_val value = view(pair.value);
            mdb_txn_begin(environment, nullptr, 0, &transaction);
            mdb_put(transaction, database, &key, &value, 0);
            require(mdb_txn_commit(transaction) == 0, "lmdb set");
        }
    });
    times.get = bench::milliseconds([&] {
        mdb_txn_begin(environment, nullptr, MDB_RDONLY, &transaction);
        std::string copy;
        for (const Pair& pair : pairs) {
            MDB_val key = view(pair.key);
            MDB_val value;
            require(mdb_get(transaction, database, &key, &value) == 0, "lmdb get");
            // The value points into LMDB's map; copying it gives LMDB the same work as the others,
            // which also fill a string.
            copy.assign(static_cast<const char*>(value.mv_data), value.mv_size);
            require(copy == pair.value, "lmdb get");
        }
        mdb_txn_abort(transaction);
    });
    mdb_env_close(environment);
    return times;
}

void benchKvstore(bench::Report& report) {
    const TemporaryFolder folder;
    const std::vector<Pair> pairs = makePairs();
    const Times ours = measureStore(folder.path(), pairs);
    const Times sqlite = measureSqlite(folder.path(), pairs);
    const Times lmdb = measureLmdb(folder.path(), pairs);

    // The bar is the default 1: 30 ms against 60 ms gives 0.50 and passes, while 60 against 30
    // gives 2.00 and falls short.
    report.compare("100,000 sets against SQLite", ours.set, sqlite.set, "ms");
    report.compare("100,000 gets against SQLite", ours.get, sqlite.get, "ms");
    report.compare("100,000 sets against LMDB", ours.set, lmdb.set, "ms");
    report.compare("100,000 gets against LMDB", ours.get, lmdb.get, "ms");
}

const bench::Registration registration("kvstore", benchKvstore);

}  // namespace
