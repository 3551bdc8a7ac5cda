#pragma once
#include "instance/sim_instance.h"

// What the solvers print while this lives.
class CapturedMessages {
public:
    CapturedMessages() {
        simInstance().log.messageCallback = [this](int, const std::string& message) {
            text += message;
            return 0;
        };
    }
    ~CapturedMessages() { simInstance().log.messageCallback = nullptr; }
    CapturedMessages(const CapturedMessages&) = delete;

    bool contain(const std::string& part) const { return text.find(part) != std::string::npos; }
    std::string text;
};
