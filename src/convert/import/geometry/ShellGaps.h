#pragma once

class MbPolygonShell;

namespace aec {

// Closes a shell in which faces are missing or don't reach their neighbours: each gap that is flat gets a face. No
// change when the shell would stay open or enclose nothing, or when the new faces would take up more than the given
// part of its area.
void fillGaps(MbPolygonShell& shell, double greatestPart);

} // namespace aec
