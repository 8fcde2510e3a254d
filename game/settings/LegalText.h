// Legal documents as readable files, from which the elements of their page are filled:
//
//     # A note, and then a heading:
//
//     = 1. General information
//
//     A paragraph. It may go over several lines and ends with an empty one. {company} stands for what is known of that name.
//
//     * A point of a list.
//
//     ?server This paragraph stands there only when something is known of that name,
//
//     !server and this one only when not.
//
//     ---
//
//     Here the page's next element begins.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/framework/util/TextMap.h"

namespace Taplo {

// What is known, by name. What a text needs and nobody knows shows up in it, in red.
using LegalFacts = TextMap<std::string>;

std::vector<std::string> FillLegalText(std::string_view text, const LegalFacts& facts, int headingSize);

}  // namespace Taplo
