#include "zenpando/beautify/info/widgets/kxpandoslidetipwidgetbase.h"

#include "zenpando/document/base/edit_state.h"

#include "host/shell/ikview.h"
#include "host/shell/kxview.h"

KxPandoSlideTipWidgetBase::KxPandoSlideTipWidgetBase(QWidget* parent)
    : QWidget(parent)
    , m_slideView(qobject_cast<KxView*>(BEAUTIFYDOCUMENT::findFrameWidgetFor(IKView::SlideFrame, this, false)))
{
    if (parent)
        parent->installEventFilter(this);
    if (m_slideView)
        m_slideView->installEventFilter(this);
}

KxView* KxPandoSlideTipWidgetBase::slideView() const
{
    return m_slideView;
}

bool KxPandoSlideTipWidgetBase::slideRectInView(const IKView* view, int position, QRect* rectangle)
{
    QRectF slide;
    if (!view || !rectangle || !view->slideRectangle(position, slide) || !view->mapRect(slide, IKView::PageToViewExact))
        return false;
    *rectangle = QRect(QPoint(int(slide.left()), int(slide.top())), QPoint(int(slide.right()), int(slide.bottom())));
    return true;
}
