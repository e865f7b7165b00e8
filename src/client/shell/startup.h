#pragma once

// The client's start, main loop and end.

void SetMainWindowVars();
void RealMain(int count, char** arguments);
void OSSaysExitProgram();
