/*
 * Shares the matrices read from files among all tables that name the same file and table. Only
 * weak references are kept, so a matrix goes away with its last owner. Reading happens outside the
 * lock; if two threads read the same table at once, the first to store it wins and the other takes
 * that one.
 */
#include "tables/table_cache.h"
#include "dsmodel/model_error.h"
#include "tables/table_file.h"
#include <mutex>
#include <unordered_map>

static std::unordered_map<std::string, std::weak_ptr<const TableFileMatrix>> tableFileCache;
static std::mutex tableFileCacheLock;    // never held while a file is read or an error is raised

std::shared_ptr<const TableFileMatrix> tableFileCacheAcquire(const std::string& fileName,
                                                             const std::string& tableName, int verbose,
                                                             bool forceRead) {
    // The zero between them keeps "ab" with "c" apart from "a" with "bc".
    const std::string key = fileName + '\0' + tableName;
    if (!forceRead) {
        const std::lock_guard lock(tableFileCacheLock);
        const auto entry = tableFileCache.find(key);
        if (entry != tableFileCache.end())
            if (auto table = entry->second.lock()) return table;
    }

    auto table = std::make_shared<const TableFileMatrix>(tableFileRead(fileName, tableName, verbose));
    {
        const std::lock_guard lock(tableFileCacheLock);
        std::erase_if(tableFileCache, [](const auto& entry) { return entry.second.expired(); });
        auto& entry = tableFileCache[key];
        // Somebody else may have read it in the meantime.
        if (!forceRead)
            if (auto other = entry.lock()) return other;
        // One owner is allowed: it is the table that asks for the new reading and still holds the
        // old matrix.
        if (entry.use_count() < 2) {
            entry = table;
            return table;
        }
    }
    modelError("Not possible to update shared table \"" + tableName + "\" from \"" + fileName +
               "\": File and table name must be unique.\n");
}
