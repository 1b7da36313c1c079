// Keeps the decorations of a slide's animation true to the shapes that they belong to: they are out of sight while the
// user types, follow the new text, and go with their shape. One for the module:
// ZenPandoManager::getDecorateDemoAnimation.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <QObject>
#include <QRectF>
#include <QString>

#include <vector>

class _Slide;

class KDecorateDemoAnimation : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void onDecoratedShapeEdit(drawing::AbstractShape& shape, bool begins);
    void removeDecorations(drawing::AbstractShape& shape); // inside the step that deletes the shape
    void dropCopiedPieces(const QString& step);            // of a text that was copied with them
    void followMovedShapes();                              // after each step; a theme changes the titles of all slides
    // Shadows and the like have a place of their own beside what they decorate, so only the way counts.
    void notePlaces();       // before each step
    void followByDistance(); // after it

private:
    struct Place {
        int decoration = 0;
        QRectF own;       // points
        QRectF decorated; // around all its shapes
    };
    static std::vector<Place> placesOn(_Slide& slide);

    void followMovedShapesOf(_Slide& slide);
    // What each kind of animation needs once the text has changed. S_FALSE when all is as it should be.
    HRESULT renewEchoes(drawing::AbstractShape& shape, const BEAUTIFYDOCUMENT::DrawingShapes& echoes);
    HRESULT renewLetters(_Slide& slide, drawing::AbstractShape& title, const BEAUTIFYDOCUMENT::DrawingShapes& pieces);
    HRESULT refreshPenDecoration(_Slide& slide, drawing::AbstractShape& title,
                                 const BEAUTIFYDOCUMENT::DrawingShapes& pens);

    bool m_isBusy = false;
    int m_notedSlide = 0;
    std::vector<Place> m_places;
    QString m_textAtStart;
};
