// Players copy a backup of their progress back into the save folder, and mostly without its hidden files. What they have put
// there counts when it is whole. What it replaces goes to ".replaced", from where it can be copied back in the same way.
#pragma once

namespace Taplo {

// Before any record is loaded.
void TakeOverRestoredSaves();

}  // namespace Taplo
