#pragma once
#include <string>

// A text that is put together only when somebody reads it, from a literal, a string or an Expression of the
// model. For arguments: it refers to its source.
class LateText {
public:
    template <class Source> LateText(const Source& source)
        : source(&source),
          read([](const void* s) -> std::string { return *static_cast<const Source*>(s); }) {}
    operator std::string() const { return read(source); }

private:
    const void* source;
    std::string (*read)(const void*);
};
