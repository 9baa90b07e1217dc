// Openings of doors and windows that were written before their walls.
#pragma once

class ExportSession;

// All that the session has noted. Doors then stand in their openings; a wall that was never written leaves them where they are.
void createDelayedOpenings(ExportSession& session);
