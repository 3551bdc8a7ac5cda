#include "tables/table_matrix.h"

void transposeInPlace(size_t rows, size_t columns, double* data) {
    // Elements change places in cycles. Each cycle is moved when its first place comes.
    const auto source = [&](size_t i) { return i / columns + i % columns * rows; };
    const auto isFirst = [&](size_t place) {
        size_t i = source(place);
        while (i > place) i = source(i);
        return i == place;
    };
    const size_t count = rows * columns;
    for (size_t first = 1; first + 1 < count; first++) {
        if (!isFirst(first)) continue;
        const double saved = data[first];
        size_t to = first;
        for (size_t from; (from = source(to)) != first; to = from) data[to] = data[from];
        data[to] = saved;
    }
}
