// Each test program builds its own.
#include "tests/game/PaymentServer.cpp"
