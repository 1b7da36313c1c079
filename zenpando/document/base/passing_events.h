// Long steps that the user can stop.
#pragma once

class QWidget;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

// As letEventsPass of steps.h, but mouse and keys reach this one window. All others lose what was meant for them.
bool letEventsPass(_Presentation& presentation, const QWidget* window);

} // namespace BEAUTIFYDOCUMENT
