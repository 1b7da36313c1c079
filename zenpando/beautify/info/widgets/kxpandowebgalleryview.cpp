#include "zenpando/beautify/info/widgets/kxpandowebgalleryview.h"

QSize KxPandoWebGalleryView::defaultViewSize() const
{
    const BEAUTIFYDOCUMENT::ScreenType type = BEAUTIFYDOCUMENT::activePresentationScreenType();
    m_screenType = type;
    return viewSizeForScreenType(type);
}
