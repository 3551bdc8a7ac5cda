#pragma once
#include <string>
#include <vector>

// Messages by number. The values replace the placeholders of each kind in their order.
int rpderr_(int number, const std::vector<double>& reals, const std::vector<int>& ints);    // integrators
int dserrs_(int level, int number, const std::vector<double>& reals = {}, const std::vector<int>& ints = {},
            const std::vector<std::string>& strings = {});    // experiment and integration control
int dserru_(int level, int number, const std::vector<double>& reals = {}, const std::vector<int>& ints = {},
            const std::vector<std::string>& strings = {});    // block interface
int dserrr_(int level, int number, const std::vector<double>& reals = {}, const std::vector<int>& ints = {},
            const std::vector<std::string>& strings = {});    // work storage

// The same for a text without a number: %d, %e and %s are its placeholders.
int dserrFormat(int level, const std::string& format, const std::vector<double>& reals = {},
                const std::vector<int>& ints = {}, const std::vector<std::string>& strings = {});

// The texts; 0 stands for a number without one, and 1001 at 1.
extern const char* const rpderrTexts[51];
extern const char* const dserrsTexts[80];
extern const char* const dserruTexts[54];
extern const char* const dserrrTexts[8];
