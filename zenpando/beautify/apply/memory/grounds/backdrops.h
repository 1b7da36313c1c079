// Panels, bands and sheets of paper that a slide has of its own make one ground with the page behind them.
#pragma once

class _Slide;

// Another page has come behind them: an edge can't be seen any more, or there is one where none was.
bool tearsBackdrop(_Slide& former, _Slide& now);

// Words stand in a window or on a card that only their layout has for them.
bool standsOnPanel(_Slide& slide);

// Words stood in a window or on a card that the former layout had for them. They stand there still, on bare ground.
bool losesPanel(_Slide& former, _Slide& now);

// Words made room for a panel or a drawing of the former look. They do so still, and nothing is there.
bool leavesRoomEmpty(_Slide& former, _Slide& now);

// A picture has nearly the colour of its new ground. Shapes take another colour by themselves.
bool fadesPictures(_Slide& former, _Slide& now);
