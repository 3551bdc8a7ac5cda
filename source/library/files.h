#pragma once
#include "array_records.h"

// Files and directories for model code. What fails is a model error with the system's reason. Results are
// temporary texts.

enum class FileType { none = 1, regular, directory, other };
FileType fileTypeOf(const char* name);
int ModelicaInternal_stat(const char* name);    // the number of its type

void ModelicaInternal_mkdir(const char* directory);
void ModelicaInternal_rmdir(const char* directory);
void ModelicaInternal_rename(const char* oldName, const char* newName);    // both refuse a name that exists
void ModelicaInternal_copyFile(const char* oldName, const char* newName);
void ModelicaInternal_removeFile(const char* file);

// Without "." and ".."
int ModelicaInternal_getNumberOfFiles(const char* directory);
void ModelicaInternal_readDirectory(const char* directory, int nFiles, const char** names);
StringArray ModelicaInternal_readDirectoryNames(const char* directory, int nFiles);

const char* ModelicaInternal_fullPathName(const char* name);    // of any name, also of a file to come
const char* ModelicaInternal_temporaryFileName();               // no such file exists
void ModelicaInternal_chdir(const char* directory);
const char* ModelicaInternal_getcwd();
