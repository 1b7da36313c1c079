// The button for new slides, beside the picture of a slide in the slide list.
#pragma once

#include <QRect>
#include <QString>

class KQuickHelpShadowButton;
class KxPandoSlideSmartWidget;
class KxView;

// In pixels of the slide list, from 0; false, and nothing written, where there is no such picture.
bool slideThumbnailRect(const KxView& view, int position, QRect* rectangle);

// Slides count from 1. Selects the slide and brings the button below its picture. False when that can't be seen.
bool showSmartWidgetAtSlide(int slideIndex, KQuickHelpShadowButton** button, KxPandoSlideSmartWidget** widget);
