#pragma once
#include <memory>
#include <memory_resource>
#include <string_view>
#include <vector>

// Keeps many texts in few large blocks. They stay where they are as long as it or a copy of it lives.
class TextMemory {
public:
    std::string_view keep(std::string_view text) {
        if (!blocks) blocks = std::make_shared<std::pmr::monotonic_buffer_resource>();
        char* const place = static_cast<char*>(blocks->allocate(text.size(), 1));
        text.copy(place, text.size());
        return {place, text.size()};
    }
    std::vector<std::string_view> keepAll(const auto& texts) {
        std::vector<std::string_view> kept;
        kept.reserve(texts.size());
        for (const std::string_view text : texts) kept.push_back(keep(text));
        return kept;
    }

private:
    std::shared_ptr<std::pmr::monotonic_buffer_resource> blocks;
};
