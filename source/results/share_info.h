#pragma once
#include <string>
#include <vector>

// What a program has to know that shares memory with a run. The parameters stand in the order real, integer,
// logical.
struct ShareInfo {
    int ndp = 0, nip = 0, nlp = 0;    // numbers of parameters
    int memkey = 0;                   // of the shared memory
    std::vector<std::string> parameterNames = {}, resultNames = {};
    std::vector<double> parameterValues = {};
};
ShareInfo shareDescribe();    // the current instance, once its result file is open

// Results: 0, or 1 after a message.
int shareWrite(const std::string& path, const ShareInfo&, const std::string& description);
int shareRead(const std::string& path, ShareInfo&);
