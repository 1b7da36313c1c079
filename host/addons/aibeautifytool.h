// What an AI beautify add-on hands to the host. Every operation has a neutral default: the host works the same
// when all answers are empty. Calls are direct, on the UI thread, never inside painting.
#pragma once

#include "host/base/result.h"

#include <QImage>
#include <QMap>
#include <QRectF>
#include <QString>

#include <vector>

class IBeautifyMediaCover;
class IKView;
class IPandoAiBeautifyCopilot;
class KxView;
class QWidget;
class Shape;
class ShapeRange;
class _Presentation;
class _Slide;

namespace drawing
{
class AbstractShape;
}

// A finished recognition that a caller hands along. Opaque to the host.
struct RecognitionSnapshot;

class IPicturePowerMixer
{
public:
    virtual ~IPicturePowerMixer() = default;

    // The shapes together on transparent ground. Negative: no image.
    virtual HRESULT render(const std::vector<drawing::AbstractShape*>& shapes, QImage* image);
    virtual bool insert(KxView* view, const QImage& image, const QRectF& points, Shape** out);
    // A shape's own way to become one picture; false for what it doesn't know.
    virtual bool convert(Shape& shape, Shape** out, int options);
    virtual bool extractModel(_Slide& slide, QString* type, QString* id);
    virtual bool hasOtherModelKey(Shape& shape, const QString& key);
};

// Animations that the add-on offers for what is selected.
class IBeautifySmartAnimation
{
public:
    virtual ~IBeautifySmartAnimation() = default;

    virtual QWidget* createWidget(QWidget* parent) = 0; // it hides its parent's parent when it has done its work
};

class IPandoAiBeautifyTool
{
public:
    virtual ~IPandoAiBeautifyTool() = default;

    virtual void onSmartBeautifyEntrance(const RecognitionSnapshot* snapshot, bool unused, bool fromList,
                                         const QString& entrance);
    virtual void onFullTextBeautifyButtonClicked(const QString& source, const QString& button);
    virtual void smartLayoutCounts(int* typeOne, int* typeZero);
    // Diagram files are small presentations. The password opens protected ones.
    virtual HRESULT measureDiagramFile(const QString& path, QSizeF* points, const QString& password);
    virtual HRESULT insertDiagramFile(IKView* view, const QString& path, const QString& password);
    virtual HRESULT insertSlidesFromFile(_Presentation& presentation, const QString& path, int position);
    virtual HRESULT insertSlidesFromStream(_Presentation& presentation, const QByteArray& bytes, int position);
    virtual void beforeDeleteShape(int shapeId);
    virtual void afterDeleteShape();
    // The user has pasted or duplicated these shapes. Stands inside that step; what fails takes it back.
    virtual HRESULT afterCopyShapes(const ShapeRange& copies);
    // The same for the empty slide that "New Slide" has added, before it is shown.
    virtual HRESULT afterAddSlide(_Slide& slide);
    virtual void enterUnitEdit(int unit, bool begins);
    // The same for shapes that others may decorate: these follow its text, and go with it.
    virtual void onDecoratedShapeEdit(drawing::AbstractShape& shape, bool begins);
    virtual void removeDecorations(drawing::AbstractShape& shape);
    virtual bool extractModel(_Presentation& presentation, _Slide& slide, QString* type, QString* id);
    // The key of the diagram that the shape belongs to; empty for other shapes.
    virtual QString diagramOf(Shape& shape);
    // The shape has no tags, but belongs to a diagram that the add-on has found on its slide.
    virtual bool isRecognizedDiagramShape(quint32 docId, int slideId, int shapeId);
    // Bullet fonts whose signs show numbers, and the run of signs that one of them belongs to. None is known.
    virtual bool isNumberingGlyphFont(const QString& font);
    virtual bool numberingGlyphRange(const QString& font, int code, int* first, int* last);
    virtual IBeautifySmartAnimation* smartAnimation() { return nullptr; }
    virtual IBeautifyMediaCover* mediaCover() { return nullptr; } // paints over the posters of videos
    // A drag of a shape's handle from one point to another has ended. The maps hold the frames of the changed shapes,
    // in twips: before, as they were dragged, and as they are now that their texts have been laid out. Answers 0.
    using ShapeFrames = QMap<Shape*, QRect>;
    virtual HRESULT shapeResized(const QPoint& from, const QPoint& to, const ShapeFrames& before,
                                 const ShapeFrames& dragged, const ShapeFrames& laidOut);
    virtual void closeAutoAdjustPopup();       // the selection has left a table
    virtual void setTextChanged(bool changed); // while the user types in a text
};

class IAiBeautifyTool
{
public:
    virtual ~IAiBeautifyTool() = default;

    virtual IPicturePowerMixer* pictureMixer() { return nullptr; }
    virtual IPandoAiBeautifyTool* presentationTool() { return nullptr; }
    virtual IPandoAiBeautifyCopilot* copilot() { return nullptr; } // what the chat can have done to a deck
};

// The application's own way to it: null while no add-on has brought one.
IPandoAiBeautifyTool* presentationTool();
