// What players wait for when a page opens for the first time: each opens in a game of its own, in a visible window.
#pragma once

#include <string>
#include <vector>

std::vector<std::string> AllPages();
void MeasureOpenings(const std::vector<std::string>& pages);
