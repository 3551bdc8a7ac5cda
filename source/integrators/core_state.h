#pragma once

// What the integration methods keep between calls.
struct CoreState {};
