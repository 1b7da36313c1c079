// Keeps the decorations of a slide's animation true to the shapes that they belong to: they are out of sight while the
// user types, follow the new text, and go with their shape. One for the module:
// ZenPandoManager::getDecorateDemoAnimation.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <QObject>
#include <QString>

class _Slide;

class KDecorateDemoAnimation : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void onDecoratedShapeEdit(drawing::AbstractShape& shape, bool begins);
    void removeDecorations(drawing::AbstractShape& shape); // inside the step that deletes the shape
    void dropPastedPieces(const QString& step);            // of texts that have stayed on another slide
    void followMovedShapes();                              // after each step; a theme changes the titles of all slides

private:
    void followMovedShapesOf(_Slide& slide);
    // What each kind of animation needs once the text has changed. S_FALSE when all is as it should be.
    HRESULT renewEchoes(drawing::AbstractShape& shape, const BEAUTIFYDOCUMENT::DrawingShapes& echoes);
    HRESULT renewLetters(_Slide& slide, drawing::AbstractShape& title, const BEAUTIFYDOCUMENT::DrawingShapes& pieces);
    HRESULT refreshPenDecoration(_Slide& slide, drawing::AbstractShape& title,
                                 const BEAUTIFYDOCUMENT::DrawingShapes& pens);

    bool m_isBusy = false;
    QString m_textAtStart;
};
