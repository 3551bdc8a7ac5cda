#pragma once

// Hands fields to a visitor, one after the other. A record that is copied or stored whole has a function
// visitFields(record, visitor), which does this with all of them.
template <class Visitor, class... Fields> void visitEach(Visitor& visitor, Fields&... fields) {
    (visitor(fields), ...);
}
