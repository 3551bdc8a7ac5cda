#pragma once
#include "tables/table_matrix.h"
#include <string>

// Text files of tables. After the first line, which begins with "#1", each table has a header such as
// double name(3,2) and its values row by row, with any line breaks. What follows a # is a comment.

TableFileMatrix tableFileReadText(const std::string& fileName, const std::string& tableName);
bool tableExistsText(const std::string& tableName, const std::string& fileName);

bool textIsNumber(std::string_view token);    // written with digits: 5. .5 1e-5
