// Lines that a new arrangement has pushed off their panel: white letters on a white page.
#pragma once

class _Slide;

bool sinksWords(_Slide& former, _Slide& now);
