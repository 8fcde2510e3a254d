// What the engine takes by itself: drawing, events, tweens, and whether a steady frame allocates.
#pragma once

void MeasureEngine();
