#pragma once
#include <locale.h>

// As long as one of these lives, this thread writes and reads numbers with a decimal point, whatever locale
// the process has.
class CLocale {
public:
    CLocale();
    ~CLocale() { uselocale(previous); }
    CLocale(const CLocale&) = delete;
    CLocale& operator=(const CLocale&) = delete;

private:
    locale_t previous;
};
