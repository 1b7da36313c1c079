// The page of a gallery whose size goes by the shape of the active presentation's slides.
#pragma once

#include "zenpando/document/base/slide_size.h"
#include "zenpando/web/webgallery.h"

class KxPandoWebGalleryView : public KxQuarxWebGalleryView
{
    Q_OBJECT

public:
    using KxQuarxWebGalleryView::KxQuarxWebGalleryView;

    int screenType() const { return m_screenType; } // when the size was last asked for; 0 before

protected:
    QSize defaultViewSize() const override;
    virtual QSize viewSizeForScreenType(BEAUTIFYDOCUMENT::ScreenType) const { return {}; }

private:
    mutable int m_screenType = 0;
};
