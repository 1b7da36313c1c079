#pragma once

class KQuickHelpShadowButton;
class KxPandoSlideSmartWidget;
class KxView;

// The small widget in a slide view whose button adds a slide. False, and nothing written, when the view has none.
bool findNewSlideSmartButton(const KxView* view, KxPandoSlideSmartWidget** widget, KQuickHelpShadowButton** button,
                             bool show);
