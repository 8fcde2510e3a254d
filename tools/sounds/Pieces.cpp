/*
 * Holds the two background pieces as data: tunes and accompaniment figures as text, then the
 * pieces that combine them. Player in Music.cpp reads the text only when a piece is played, so a
 * slip in a name, a bar or a length shows up there as an exception and not when this compiles. The
 * first group of tunes and figures counts eight eighths to a bar and the second six, which must
 * agree with the number of shaker values in the piece that uses them. A tune can serve several
 * parts, with another lead, figure or rhythm each time.
 */
#include "tools/sounds/Music.h"

namespace sounds {

namespace {

// --- The meadow: for the board. In f major, four beats, unhurried ---

const Tune kMorning{"F Dm7 Bb C F Am7 Bb C",
                    "a5/3 g5/1 f5/2 c5/2 | d5/3 f5/1 a5/4 | f5/3 d5/1 c5/2 d5/2 | e5/2 g5/4 -/2 | "
                    "a5/3 g5/1 f5/2 a5/2 | c6/3 a5/1 g5/4 | f5/2 g5/1 f5/1 d5/2 f5/2 | g5/6 -/2"};
// Both parts that use this tune have answers on. The closing rest starts at eighth 61 over F, so
// the glockenspiel plays 65 + 24 = 89 there and 69 + 24 = 93 at 62, and leaves the third eighth
// empty.
const Tune kPath{"F Am7 Bb C Dm7 Bb C7 F",
                 "c5/2 f5/2 a5/3 g5/1 | e5/2 g5/2 c6/4 | d6/2 c6/1 a5/1 f5/2 a5/2 | g5/6 -/2 | "
                 "f5/3 e5/1 d5/2 f5/2 | a5/3 f5/1 d5/2 f5/2 | g5/3 a5/1 g5/2 e5/2 | f5/5 -/3"};
// In bars one, three and five the rest takes the fifth eighth, which would carry an accent; the
// note after it is softer and, on an odd eighth, a little late. Where a part adds a second voice,
// it follows only notes longer than an eighth: bb5 over C7 is 82 and gets 79 below it.
const Tune kMeadow{"Bb C Am7 Dm7 Gm7 C7 F F",
                   "d5/1 f5/1 a5/2 -/1 a5/1 g5/1 f5/1 | g5/3 e5/1 c5/4 | c5/1 e5/1 g5/2 -/1 g5/1 e5/1 c5/1 | f5/3 d5/1 a4/4 | "
                   "bb4/1 d5/1 f5/2 -/1 f5/1 g5/1 f5/1 | e5/2 g5/2 bb5/2 g5/2 | a5/6 g5/1 f5/1 | c5/2 d5/2 f5/2 -/2"};
// Long notes for the quietest part: its rhythm of 0 leaves out shaker and wood and selects the
// calm bass. The final rest of four eighths still gets just two answering notes.
const Tune kClouds{"Dm7 Bb F C Gm7 Dm7 Bb C",
                   "a5/4 f5/4 | d5/6 c5/2 | c5/4 a5/4 | g5/6 -/2 | bb5/4 a5/2 g5/2 | f5/4 a5/4 | d5/4 f5/4 | g5/4 -/4"};
// Five of the bars open with a rest of one eighth. That is too short for an answer, so the
// glockenspiel comes in only at the two rests of length 2, in bars four and eight.
const Tune kBrook{
    "F Am7 Dm7 C Bb F Gm7 C7",
    "-/1 c5/1 f5/1 a5/2 g5/1 f5/2 | -/1 c5/1 e5/1 g5/2 e5/1 c5/2 | -/1 a4/1 d5/1 f5/2 e5/1 d5/2 | e5/3 d5/1 c5/2 -/2 | "
    "-/1 d5/1 f5/1 a5/2 g5/1 f5/2 | -/1 c5/1 f5/1 a5/2 f5/1 a5/2 | g5/1 f5/1 d5/2 bb4/2 d5/2 | e5/4 g5/2 -/2"};

// One word for each of the eight eighths, and each digit an index into the notes of the harmony,
// so 3 needs a harmony of four. Over F with {60, 65, 69, 72}, kRolling plays 60, 69, 65, 72, 69,
// 65, 72, 69.
const std::string kCalm = "0 . 1 . 2 . 1 .", kRolling = "0 2 1 3 2 1 3 2", kSkipping = "0 . 2 3 . 2 1 .";

// --- The fair: for small games and prizes. A waltz in b flat major, where the notes of all effects are at home, too ---

// The carousel turns: the bass walks down the scale while the melody climbs and falls back.
const Tune kCarousel{"Bb F/A Gm Dm7 Eb Bb/D Cm7 F7 Bb F/A Gm Dm7 Eb C7 F7 Bb",
                     "f5/2 bb5/2 d6/2 | c6/3 bb5/1 a5/2 | bb5/2 g5/2 d5/2 | f5/4 a5/2 | "
                     "g5/2 bb5/2 eb6/2 | d6/3 c6/1 bb5/2 | g5/2 c6/2 bb5/2 | a5/4 -/2 | "
                     "f5/2 bb5/2 d6/2 | c6/3 d6/1 c6/2 | bb5/2 a5/1 g5/1 d5/2 | f5/2 a5/2 c6/2 | "
                     "eb6/3 d6/1 bb5/2 | c6/2 g5/2 bb5/2 | a5/2 c6/1 bb5/1 a5/2 | bb5/4 -/2"};
// Tin soldiers: small steps in g minor that end in the sun.
const Tune kSoldiers{"Gm Dm7 Eb Bb Cm7 Gm C7 F7 Gm Dm7 Eb Bb/D Cm7 F7 Bb Bb",
                     "g5/1 a5/1 bb5/2 d6/2 | c6/1 bb5/1 a5/2 f5/2 | eb5/1 f5/1 g5/2 bb5/2 | a5/1 g5/1 f5/2 d5/2 | "
                     "eb5/1 f5/1 g5/2 c6/2 | bb5/1 a5/1 g5/2 d5/2 | e5/2 g5/2 bb5/2 | a5/2 c6/2 -/2 | "
                     "d6/1 c6/1 bb5/2 g5/2 | c6/1 bb5/1 a5/2 f5/2 | bb5/1 a5/1 g5/2 eb5/2 | f5/2 bb5/2 d6/2 | "
                     "eb6/3 d6/1 c6/2 | a5/2 c6/2 f5/2 | d6/1 c6/1 bb5/2 f5/2 | bb5/3 -/3"};
// Lanterns over the meadow, late in the evening.
const Tune kLanterns{"Eb F Dm7 Gm7 Eb F Bb Bb Eb F Dm7 Gm7 Cm7 F7 Bb F7",
                     "g5/4 bb5/2 | a5/4 c6/2 | f5/2 a5/2 d6/2 | bb5/4 -/2 | "
                     "bb5/2 c6/2 d6/2 | c6/3 bb5/1 a5/2 | f5/2 bb5/2 d6/2 | c6/2 bb5/2 -/2 | "
                     "eb6/4 d6/2 | c6/4 f5/2 | d6/2 c6/2 a5/2 | bb5/4 g5/2 | "
                     "eb5/2 g5/2 bb5/2 | a5/2 c6/2 eb6/2 | d6/4 bb5/2 | c6/2 a5/2 -/2"};
// Hopscotch on the brighter side of the key, two hops a bar instead of three beats.
const Tune kHopscotch{"F C7 F Bb Gm7 F/A C7 F F C7 Dm7 Bb Eb Bb/D Cm7 F7",
                      "f5/1 a5/1 c6/1 a5/3 | e5/1 g5/1 bb5/1 g5/3 | a5/1 c6/1 f6/1 c6/3 | d6/3 bb5/3 | "
                      "bb5/1 a5/1 g5/1 d6/3 | c6/1 bb5/1 a5/1 f5/3 | g5/3 bb5/1 a5/1 g5/1 | f5/3 -/3 | "
                      "f5/1 a5/1 c6/1 a5/3 | e5/1 g5/1 bb5/1 g5/3 | f5/1 a5/1 d6/1 a5/3 | bb5/1 d6/1 f6/1 d6/3 | "
                      "eb6/3 bb5/1 g5/1 bb5/1 | d6/3 bb5/1 f5/1 bb5/1 | c6/3 eb6/1 c6/1 g5/1 | a5/3 -/3"};
// Fireflies: they sink from fifth to fifth, and something glitters in each pause.
const Tune kFireflies{"Cm7 F7 Bb Gm7 Cm7 F7 Dm7 Gm7 Eb F Dm7 Gm7 C7 C7 F7 F7",
                      "eb6/3 d6/3 | c6/3 a5/3 | bb5/1 c6/1 d6/4 | f5/2 -/4 | "
                      "g5/3 bb5/3 | a5/3 c6/3 | a5/1 c6/1 f6/4 | d6/2 -/4 | "
                      "g5/1 bb5/1 eb6/2 d6/2 | c6/1 a5/1 f5/2 a5/2 | f5/1 a5/1 d6/2 c6/2 | bb5/1 g5/1 d5/2 g5/2 | "
                      "e5/2 g5/2 c6/2 | bb5/3 a5/1 g5/2 | a5/2 c6/2 eb6/2 | f5/2 -/4"};

// Six words for the bars of six eighths. Over Bb with {62, 65, 70, 74}, kWaltz plays 62 on the
// first beat and 65 with 70 on the other two. kTiptoe leaves the first beat, where the
// accompaniment would be loudest, to bass and pad.
const std::string kWaltz = "0 . 12 . 12 .", kMusicBox = "0 1 2 3 2 1", kHops = "0 . 2 13 . 2", kTiptoe = ". . 13 . 2 .";

}  // namespace

// Built on the first call, when the strings above exist. Each Part copies its figure but only
// refers to its tune and lead, so those must outlive the pieces; a temporary Tune in the table
// would leave a dangling reference.
const std::vector<Piece>& AllPieces() {
    // Harmony names are plain keys, looked up in the piece's own map: "F/A" is not parsed, it just
    // has the notes of F over bass 45 instead of 41, and "Bb" differs between the pieces. A tune
    // therefore fits a piece only if all its names are listed there. Bass and knock eighths must
    // stay below the bar length, or they sound in the next bar. The first piece lasts 8 parts * 8
    // bars * 8 eighths * 30 / 92, about 167 seconds; the second 10 * 16 * 6 * 30 / 138, about 209.
    static const std::vector<Piece> kPieces{
        {.key = "bg/BGM",
         .beatsPerMinute = 92,
         .harmonies = {{"F", {41, {60, 65, 69, 72}}},
                       {"Gm7", {43, {62, 65, 70, 74}}},
                       {"Am7", {45, {60, 64, 67, 72}}},
                       {"Bb", {46, {62, 65, 69, 74}}},
                       {"C", {48, {60, 64, 67, 72}}},
                       {"C7", {48, {64, 67, 70, 72}}},
                       {"Dm7", {50, {60, 65, 69, 74}}}},
         .calmBass = {{0, 0, 0.3f}, {4, 7, 0.18f}},
         .fullBass = {{0, 0, 0.3f}, {3, 12, 0.18f}, {6, 7, 0.19f}},
         .shaker = {0.12f, 0.22f, 0.12f, 0.22f, 0.12f, 0.22f, 0.12f, 0.22f},
         .knocks = {2, 6},
         .parts = {{kMorning, kKalimba, 1, kCalm, 0, 0, 1},
                   {kPath, kKalimba, 1, kRolling, 0.6f, 0, 1},
                   {kMeadow, kMarimba, 1.15f, kSkipping, 1, 0.5f, 0},
                   {kMorning, kMarimba, 1.1f, kRolling, 0.8f, 0, 1},
                   {kClouds, kGlockenspiel, 0.9f, kCalm, 0, 0, 1},
                   {kBrook, kKalimba, 1.05f, kSkipping, 0.7f, 0, 1},
                   {kMeadow, kKalimba, 1, kRolling, 1, 0.6f, 0},
                   {kPath, kKalimba, 0.95f, kCalm, 0.3f, 0.4f, 1}}},
        {.key = "bg/Games",
         .beatsPerMinute = 138,
         .harmonies = {{"Bb", {46, {62, 65, 70, 74}}},
                       {"Bb/D", {50, {62, 65, 70, 74}}},
                       {"C7", {48, {64, 67, 70, 76}}},
                       {"Cm7", {48, {63, 67, 70, 75}}},
                       {"Dm7", {50, {65, 69, 72, 77}}},
                       {"Eb", {51, {63, 67, 70, 75}}},
                       {"F", {41, {60, 65, 69, 72}}},
                       {"F/A", {45, {60, 65, 69, 72}}},
                       {"F7", {41, {63, 69, 72, 75}}},
                       {"Gm", {43, {62, 67, 70, 74}}},
                       {"Gm7", {43, {62, 65, 70, 74}}}},
         .calmBass = {{0, 0, 0.3f}},
         .fullBass = {{0, 0, 0.3f}, {4, 7, 0.15f}},
         .shaker = {0.08f, 0.06f, 0.2f, 0.08f, 0.2f, 0.1f},
         .knocks = {2, 4},
         .chime = 0.35f,
         .parts = {{kCarousel, kKalimba, 1, kWaltz, 0, 0, 1},
                   {kSoldiers, kMarimba, 1.1f, kTiptoe, 0.7f, 0, 1},
                   {kCarousel, kGlockenspiel, 0.8f, kMusicBox, 0.5f, 0.4f, 0},
                   {kHopscotch, kKalimba, 1, kHops, 1, 0.5f, 1},
                   {kLanterns, kGlockenspiel, 0.8f, kMusicBox, 0, 0, 0},
                   {kFireflies, kKalimba, 1, kWaltz, 0.6f, 0, 1},
                   {kSoldiers, kKalimba, 0.95f, kWaltz, 1, 0.5f, 1},
                   {kLanterns, kKalimba, 0.95f, kMusicBox, 0.4f, 0.5f, 1},
                   {kHopscotch, kMarimba, 1.1f, kTiptoe, 0.8f, 0, 1},
                   {kCarousel, kMarimba, 1.1f, kMusicBox, 1, 0.6f, 1}}},
    };
    return kPieces;
}

}  // namespace sounds
