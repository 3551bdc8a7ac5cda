#pragma once
#include "instance/sim_instance.h"

// What the solvers print while this lives.
class CapturedMessages {
public:
    CapturedMessages() {
        simInstance().log.messageCallback = [this](int type, const std::string& message) {
            text += message;
            if (type == 0 && !message.ends_with('\n')) text += '\n';    // a host gets bare lines
            return 0;
        };
    }
    ~CapturedMessages() { simInstance().log.messageCallback = nullptr; }
    CapturedMessages(const CapturedMessages&) = delete;

    bool contain(const std::string& part) const { return text.find(part) != std::string::npos; }
    std::string text;
};
