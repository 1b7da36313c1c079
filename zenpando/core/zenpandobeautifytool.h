// What the host holds of this module. Bodies stand beside the classes that do the work.
#pragma once

#include "host/addons/aibeautifytool.h"

// These two classes are the surface through which the host calls into the module. The host holds a
// ZenPandoBeautifyTool, asks it for presentationTool() and sends its events and requests about
// slides and shapes to the ZenPandoInterface it gets. That object has no fields of its own, so
// whatever has to last between two calls must be kept elsewhere.
class ZenPandoInterface : public IPandoAiBeautifyTool
{
public:
    void onSmartBeautifyEntrance(const RecognitionSnapshot* snapshot, bool unused, bool fromList,
                                 const QString& entrance) override;
    void onFullTextBeautifyButtonClicked(const QString& source, const QString& button) override;
    void smartLayoutCounts(int* typeOne, int* typeZero) override;
    HRESULT measureDiagramFile(const QString& path, QSizeF* points, const QString& password) override;
    HRESULT insertDiagramFile(IKView* view, const QString& path, const QString& password) override;
    HRESULT insertSlidesFromFile(_Presentation& presentation, const QString& path, int position) override;
    HRESULT insertSlidesFromStream(_Presentation& presentation, const QByteArray& bytes, int position) override;
    void beforeDeleteShape(int shapeId) override;
    void afterDeleteShape() override;
    HRESULT afterCopyShapes(const ShapeRange& copies) override;
    HRESULT afterAddSlide(_Slide& slide) override;
    void enterUnitEdit(int unit, bool begins) override;
    bool extractModel(_Presentation& presentation, _Slide& slide, QString* type, QString* id) override;
    QString diagramOf(Shape& shape) override;
    bool isRecognizedDiagramShape(quint32 docId, int slideId, int shapeId) override;
    void onDecoratedShapeEdit(drawing::AbstractShape& shape, bool begins) override;
    void removeDecorations(drawing::AbstractShape& shape) override;
    IBeautifySmartAnimation* smartAnimation() override;
    void setTextChanged(bool changed) override;
    HRESULT shapeResized(const QPoint& from, const QPoint& to, const ShapeFrames& before, const ShapeFrames& dragged,
                         const ShapeFrames& laidOut) override;
    void closeAutoAdjustPopup() override;
    IBeautifyMediaCover* mediaCover() override;
};

// ZenPandoManager owns this object and sets it in the application from its constructor, so the
// host can call it before the core is initialised.
class ZenPandoBeautifyTool : public IAiBeautifyTool
{
public:
    IPicturePowerMixer* pictureMixer() override;
    // Points to a member, so it is valid only while this tool lives. The manager takes the tool
    // out of the application before destroying it.
    IPandoAiBeautifyTool* presentationTool() override { return &m_presentationTool; }
    IPandoAiBeautifyCopilot* copilot() override;

private:
    ZenPandoInterface m_presentationTool;
};
