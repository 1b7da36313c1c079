// What kind of slide a slide is. Tags say it: "title", "sectionTitle", "contents", "endPage", "text". Numbers count
// from 1.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <vector>

class Shape;
class _Presentation;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

QString slideTypeOf(_Slide* slide); // as written, else as the slide looks; empty without a slide
QString currentSlideType();
bool isTitleSlide(_Slide* slide);           // only when its tag says so
bool isTextSlide(_Slide* slide);            // likewise
bool isFirstOrLast(const _Slide& slide);    // of its presentation: where covers and ends stand
bool hasHeadingLayout(const _Slide& slide); // that of titles or sections
bool slideHasGraphicUnit(_Slide* slide);
bool slideHasContent(_Slide* slide); // more than lines, shapes without text and objects of unknown programs
// What a slide is to be laid out as, whatever the recognition takes it for. It isn't told of objects from other
// programs, nor of effects: a drawing that has its own on a section page is more than an ornament of the old look.
QString slideTypeToLayOut(_Slide& slide, const QString& recognized);

// Covers and ends show the art of each other, sections that of other sections, however far away they are.
std::vector<_Slide*> slidesWithArtLike(const _Slide& slide);

// What its page shows besides the content is art of ours, which goes when another look comes. On our blank templates
// it is the user's.
bool isOfOurDesign(const _Slide& slide);

// Nothing of its own, but a picture or words on its layout, which another layout would take away. The layouts of our
// own designs only have art.
bool showsOnlyItsLayout(_Slide& slide);

// The first one whose tag names the kind; null without one. Slides with contents can be asked for by their number of
// items, too.
_Slide* findSlideOfType(_Presentation* presentation, const QString& type, int itemCount = 0);

int slideItemCount(_Presentation* presentation, int number); // 0 when nothing is written
QString currentSlideItemCount();                             // as written

HRESULT removeSlideFamilyTags(_Slide* slide); // all of the module's own

enum ItemArrangement : int { SideBySide = 1, OneBelowTheOther = 2 };
ItemArrangement itemArrangement(_Slide* slide); // of the items of the slide's diagram

// What a new presentation starts with.
bool isDefaultBlankSlide(_Slide* slide);
bool isEmptyTitleSlide(_Slide* slide);                 // two placeholders without text
bool isBlankPresentation(_Presentation* presentation); // nothing was done in it yet

enum ModelTypeKind : int { ListModel = 1, SpecialModel = 2, OtherModel = 3 };
// Lists on a slide with contents are special, too: it is the current slide that counts.
ModelTypeKind modelTypeKind(const QString& modelType);
// The shape's slide follows the model of a list, which pages can restyle. Both texts come along when there is any
// model.
bool isVirtualSceneDiagram(Shape* shape, QString* modelType, QString* modelId);

// Which background a slide takes, out of those that its tag allows: "topBottom", "frame" ...; else "general".
QString slideBackgroundStyle(const QString& json);

} // namespace BEAUTIFYDOCUMENT
