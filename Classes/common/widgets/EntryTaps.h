#pragma once

class QzBase;

// An icon also takes the taps on the words below it: all that the layer around both covers.
void takeTapsOfWholeEntry(QzBase* icon);
