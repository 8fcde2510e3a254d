// Players copy a backup of their progress back into the save folder, and mostly without its hidden files. Each file counts that
// is whole, also when others are missing or damaged: after a loss, most of a backup is better than none. Whatever has to go, be
// it what was there before or a damaged file, lies in ".replaced", from where it can be copied back in the same way.
#pragma once

namespace Taplo {

// Before any record is loaded.
void TakeOverRestoredSaves();

}  // namespace Taplo
