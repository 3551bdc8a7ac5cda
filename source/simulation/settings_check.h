#pragma once

// Checks the settings of the current instance for its model, and corrects some of them with a note. Returns
// 0, or 1 after a message about the first one that cannot be.
int integCheckSettings();
