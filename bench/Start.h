// What the game takes besides its pages: its start, its memory, and a board on which nobody plays.
#pragma once

void MeasureStart();
void MeasureRest();
