// Small answers about the view that the user works in, and short texts for codes in requests.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

#include <QJsonObject>
#include <QString>
#include <QVariantMap>

class IKView;
class KMainWindow;
class Shape;
class ViewEditContext;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// The shapes selected in the window's view; inside a group the chosen members. Empty: S_FALSE.
HRESULT getViewSelectedShapes(KMainWindow* window, ShapeRange* out);
ViewEditContext* getViewEditContext(); // belongs to the active view; null without one
// A diagram by its unit's key, or a shape by its id.
bool selectInView(const QString& id);

// Where a shape stands in a view, before it is turned, and from there in the view's widget, in pixels. Null when there
// is no such place.
QRect shapeRectInView(IKView* view, Shape* shape);
QRect mapRectToView(IKView* view, const QRect& rectangle);

struct CurrentSlideState {
    _Slide* slide = nullptr; // null while the view shows none
    int index = 0;
    int shapeCount = 0;
    bool hasContent = false; // more than what a template put there
};
// Lines, empty shapes and objects of unknown programs don't count unless all shapes do.
CurrentSlideState getCurrentSlideState(IKView* view, bool countAll);

// Shows the animations of the current slide in its view, without clicks, from the next turn of the event loop on. Any
// input, edit or change of slide ends that. E_FAIL without a presentation.
HRESULT refreshActiveView();
// Ends what the user is in the middle of in the main window: popups, drags, previews.
HRESULT sendRightPressToMainWindow();

// Names the active presentation and the slide on the screen: "7_256". Empty without either.
QString getActiveViewKey();
int getSlideMasterId(_Slide* slide); // -1 without one

QString countKindName(int count);      // "none", "single", "multiple"
QString itemCountBucket(int count);    // "all", "1-2", "3", "4", "5", "ge6"
QString hostActionText(int operation); // name of a request's "operate"; empty for unknown codes

enum UseSourceFormat : int { SourceFormatNotGiven = 0, UsesSourceFormat = 1, UsesTargetFormat = 2 };
UseSourceFormat readUseSourceFormat(const QVariantMap& arguments);

// What the text of a shape gives as a diagram. E_FAIL while the module's beautify operations are not there.
HRESULT getTextToSmartArtInfo(Shape* shape, const QJsonObject& recognition, QVariantMap* out);
HRESULT getShapeTextToSmartArtInfo(Shape* shape, QVariantMap* out);
HRESULT textToSmartArtItemCount(Shape* shape, int* count);
HRESULT buildCommonDataTree(Shape* shape, const QJsonObject& recognition, QJsonObject* out);

// The letter of the diagram that a shape belongs to; empty for shapes outside of diagrams.
QString recognizedUnitGraphicType(drawing::AbstractShape* shape);

} // namespace BEAUTIFYDOCUMENT
