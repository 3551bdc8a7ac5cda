#pragma once
#include "instance/tpl_image.h"

// Takes whole images out of a stream.

struct TplGather {
    TplImage image;     // as far as it has arrived
    size_t room = 0;    // in its memory
};

// Called for each whole image, which it may move away. A result below 0 stops the gathering.
using TplReceiver = std::function<int(TplImage& image)>;

// TPL_DESCRIPTOR: waits for one image and leaves it in the record.
// TPL_DESCRIPTOR + TPL_NO_WAIT, TPL_MEMORY (a TplBuffer): hands over all images there are, and keeps the
// beginning of the next one for the next call.
// 1: done, 0: end of the input, -1: failure, -2: an image longer than the hooks allow, -3: no image.
int tpl_gather(int mode, const TplPlace& source, TplGather& gather, const TplReceiver& receiver = {});
