#include "dsmodel/model_error.h"
#include "messages/log.h"

void modelMessage(const std::string& text) { simPutText(text); }
