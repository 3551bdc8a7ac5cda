/*
 * Makes one C locale at first use and switches only the calling thread to it.
 */
#include "platform/c_locale.h"

CLocale::CLocale() {
    static const locale_t c = newlocale(LC_ALL_MASK, "C", nullptr);
    previous = uselocale(c);
}
