// What a text is made of: characters, their scripts, and the places where a caret can stand.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

namespace engine {

enum class Script : std::uint8_t { Latin, Cyrillic, Devanagari, Common };  // Common: digits, punctuation, signs
inline constexpr int kScripts = 3;                                         // that fonts are made for

struct Character {
    char32_t code;
    int bytes;
};

// The character that starts at the byte. What is no UTF-8 reads as U+FFFD, byte by byte.
Character CharacterAt(std::string_view text, std::size_t at);
Script ScriptOf(char32_t code);
Script ScriptOf(std::string_view text);  // of its first letter that has one
bool IsInvisible(char32_t code);         // joiners and the like, which no font needs to have

// The ends of the character that starts or ends at the byte, with all marks that belong to it. Hindi syllables stay whole.
std::size_t NextCaret(std::string_view text, std::size_t at);
std::size_t PreviousCaret(std::string_view text, std::size_t at);
std::size_t CountCharacters(std::string_view text);

}  // namespace engine
