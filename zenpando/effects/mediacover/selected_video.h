#pragma once

class KMainWindow;
class Shape;

// The video that is selected in the window, by itself; also inside a group. Else null.
Shape* selectedVideo(KMainWindow* window);
Shape* selectedVideo(); // in the current main window
