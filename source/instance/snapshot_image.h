#pragma once
#include "instance/snapshot.h"

// A snapshot as bytes, for another process or another day. The size is the same from the first step on.
// Results: 0, or 1 after a message.
int SerializedFMUstateSize(SimInstance* instance, FmuStateRecord* snapshot, size_t* size);
int SerializeFMUstate(SimInstance* instance, FmuStateRecord* snapshot, char* buffer, size_t size);

// Only of the same model. The slot keeps what it has if the image is refused.
int DeSerializeFMUstate(SimInstance* instance, const char* image, size_t size, FmuStateSlot* slot);
