/*
 * Supplies the answers that the host gets from an add-on which overrides nothing. Questions are
 * answered with false or an empty string, work that would have to produce something with
 * E_NOTIMPL, and hooks that follow a user's step with S_OK. Output pointers are never written
 * here, so callers may read them only after a success. The free function presentationTool() is how
 * the host reaches the add-on's object, if there is one.
 */
#include "host/addons/aibeautifytool.h"

#include "host/shell/kxapplication.h"

bool IPandoAiBeautifyTool::isNumberingGlyphFont(const QString&)
{
    return false;
}

bool IPandoAiBeautifyTool::numberingGlyphRange(const QString&, int, int*, int*)
{
    return false;
}

IPandoAiBeautifyTool* presentationTool()
{
    // Three things can be null: the application, its tool, and the presentation part, which a tool
    // doesn't have by default. Callers have to test the result each time.
    IAiBeautifyTool* tool = kxApp ? kxApp->aiBeautifyTool() : nullptr;
    return tool ? tool->presentationTool() : nullptr;
}

HRESULT IPicturePowerMixer::render(const std::vector<drawing::AbstractShape*>&, QImage*)
{
    return E_NOTIMPL;
}

bool IPicturePowerMixer::insert(KxView*, const QImage&, const QRectF&, Shape**)
{
    return false;
}

bool IPicturePowerMixer::convert(Shape&, Shape**, int)
{
    return false;
}

bool IPicturePowerMixer::extractModel(_Slide&, QString*, QString*)
{
    return false;
}

bool IPicturePowerMixer::hasOtherModelKey(Shape&, const QString&)
{
    return false;
}

void IPandoAiBeautifyTool::onSmartBeautifyEntrance(const RecognitionSnapshot*, bool, bool, const QString&) {}

void IPandoAiBeautifyTool::onFullTextBeautifyButtonClicked(const QString&, const QString&) {}

// Neither count is written and nothing is returned to tell so; a caller has to set both before the
// call.
void IPandoAiBeautifyTool::smartLayoutCounts(int*, int*) {}

HRESULT IPandoAiBeautifyTool::measureDiagramFile(const QString&, QSizeF*, const QString&)
{
    return E_NOTIMPL;
}

HRESULT IPandoAiBeautifyTool::insertDiagramFile(IKView*, const QString&, const QString&)
{
    return E_NOTIMPL;
}

HRESULT IPandoAiBeautifyTool::insertSlidesFromFile(_Presentation&, const QString&, int)
{
    return E_NOTIMPL;
}

HRESULT IPandoAiBeautifyTool::insertSlidesFromStream(_Presentation&, const QByteArray&, int)
{
    return E_NOTIMPL;
}

void IPandoAiBeautifyTool::beforeDeleteShape(int) {}

void IPandoAiBeautifyTool::afterDeleteShape() {}

// Success, not E_NOTIMPL: a failure here would take back the user's paste.
HRESULT IPandoAiBeautifyTool::afterCopyShapes(const ShapeRange&)
{
    return S_OK;
}

// As with copies, a failure would undo the new slide.
HRESULT IPandoAiBeautifyTool::afterAddSlide(_Slide&)
{
    return S_OK;
}

void IPandoAiBeautifyTool::enterUnitEdit(int, bool) {}

void IPandoAiBeautifyTool::onDecoratedShapeEdit(drawing::AbstractShape&, bool) {}

void IPandoAiBeautifyTool::removeDecorations(drawing::AbstractShape&) {}

bool IPandoAiBeautifyTool::extractModel(_Presentation&, _Slide&, QString*, QString*)
{
    return false;
}

QString IPandoAiBeautifyTool::diagramOf(Shape&)
{
    return {};
}

bool IPandoAiBeautifyTool::isRecognizedDiagramShape(quint32, int, int)
{
    return false;
}

HRESULT IPandoAiBeautifyTool::shapeResized(const QPoint&, const QPoint&, const ShapeFrames&, const ShapeFrames&,
                                           const ShapeFrames&)
{
    return S_OK;
}

void IPandoAiBeautifyTool::closeAutoAdjustPopup() {}

void IPandoAiBeautifyTool::setTextChanged(bool) {}
