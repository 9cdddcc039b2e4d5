#pragma once

#include "charts/midi/chart.h"

// Reads a chart without a main track. A note's number tells the kind of its tile; its lane is drawn.
// Throws ChartFault.
void ParseDataOld(const ChartSource& source, ParsedChart& chart);
