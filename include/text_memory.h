#pragma once
#include <algorithm>
#include <memory>
#include <memory_resource>
#include <string_view>

// Keeps many texts in few large blocks. They stay where they are as long as it or a copy of it lives.
class TextMemory {
public:
    std::string_view keep(std::string_view text) {
        if (!blocks) blocks = std::make_shared<std::pmr::monotonic_buffer_resource>();
        char* const place = static_cast<char*>(blocks->allocate(text.size(), 1));
        std::ranges::copy(text, place);
        return {place, text.size()};
    }

private:
    std::shared_ptr<std::pmr::monotonic_buffer_resource> blocks;
};
