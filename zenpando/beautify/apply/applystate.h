// What one apply knows while it moves the content of a user's slide into a template. It starts empty and ends with the
// apply. What the service said, and what the caller is told, stands in the FeatureResult.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/online/matching/featureresult.h"

class KPandoBeautifyUnit;
class _Presentation;
class _Slide;

using UnitPairs = FeatureResult::UidPairs; // the user's unit and the template's, each as id*type*index
using Units = std::vector<KPandoBeautifyUnit*>;

// As FeatureResult::errorCode tells the step that failed.
enum ApplyError : int {
    TemplateWithoutSlides = 1,
    SlideGone = 2,
    SlideNotCopied = 3,
    SlideNotAdded = 4,
    TemplateNotInserted = 6,
    OldShapesNotDeleted = 10,
    NewShapesNotCopied = 11,
    SlideWithoutUnits = 13,
    NothingToPair = 14,
    NoTemplatePath = 33
};

// Features that arrange some of the user's objects once those stand on the template's slide.
enum class ArrangingFeature { Carousel, Collage, Table, Chart, CreativeCrop };

struct PlacedObjects {
    ArrangingFeature feature;
    int entry;    // its position in the feature's list of the FeatureResult
    QRectF place; // of the template's unit; points
    std::vector<Shape*> shapes;
    QMap<QString, Shape*> byUserUnit;
};

// A part of the slide that has a template of its own, filled beforehand on a slide of its own.
struct PreparedPart {
    ShapeRange shapes;
    TakenContent taken; // counts once the shapes are placed
};

struct ApplyState {
    ApplyState(_Slide& slide, FeatureResult* answer);

    HRESULT fail(ApplyError error, HRESULT code = E_FAIL) const; // tells the caller, and answers the code
    _Presentation* textUnitReferenceFile();                      // null while it isn't downloaded
    bool joinsEvents() const;                                    // of a timeline that gets fewer of them

    _Slide& userSlide;
    FeatureResult* features;                        // may be null
    ShapeRange::Look look = ShapeRange::TargetLook; // of what comes from a template
    bool keepsEmphasis = false;                     // the user's bold, colour and the like hold in the template, too
    bool takesFewerItems = false;                   // the user wants no more than the template has
    bool hasHeadedLines = true;                     // where a line and a sentence are an item, the line is a heading
    bool keepsDrawings = false;                     // what he has drawn stays around the template's shapes

    TakenContent taken;
    std::vector<PlacedObjects> placedObjects;

    std::vector<_Slide*> preparedSlides;
    QMap<QString, PreparedPart> preparedDiagrams; // by the user's diagram
    QMap<QString, PreparedPart> preparedGroups;   // by the key of their entry of "titleContents"

private:
    std::shared_ptr<DocumentOpenHelper> m_referenceFile;
};

std::shared_ptr<DocumentOpenHelper> createTextUnitReferenceFile();
