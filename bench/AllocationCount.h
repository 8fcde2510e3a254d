// Counts the main thread's calls of operator new, which this program replaces.
#pragma once

long AllocationCount();
