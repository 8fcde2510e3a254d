// What the workbench can do. Each command gets the words after its name and returns the program's exit code.
#pragma once

#include "tools/workbench/Options.h"

namespace workbench {

int Check(Options options);
int Content(Options options);
int Economy(Options options);
int Film(Options options);
int Levels(Options options);
int Pages(Options options);
int Play(Options options);
int Shot(Options options);
int Texts(Options options);

}  // namespace workbench
