// The web pages as a script meets them.
#pragma once

class KxWebViewContainer;

namespace script
{

KxWebViewContainer* pageInFront(); // of a popup or modal window if there is one, else the newest that can be seen

} // namespace script
