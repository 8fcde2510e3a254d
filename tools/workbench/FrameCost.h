// What a frame costs our own thread: the step and the picture, but not the wait for the graphics card that takes it.
#pragma once

namespace workbench {

double ThreadMilliseconds();  // that this thread has worked, whatever else the machine does

// One step and its picture, which is presented after the count.
double FrameCost(float seconds);

// The same at the pace at which players see frames, so that workers have as long as in the game.
double PacedFrameCost();

}  // namespace workbench
