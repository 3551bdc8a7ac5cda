#pragma once
#include "tables/table_matrix.h"
#include <memory>
#include <string>

// The table of a file. It is read once and shared as long as somebody keeps it. With forceRead it is read
// again, for its only owner; if it has several, that is a model error.
std::shared_ptr<const TableFileMatrix>
tableFileCacheAcquire(const std::string& fileName, const std::string& tableName, int verbose, bool forceRead);
