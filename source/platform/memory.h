#pragma once

// Asks the system for memory in large pages, from now on. A large model touches so much of it at the start
// that in small pages this takes longer than everything else.
void useLargePages();
