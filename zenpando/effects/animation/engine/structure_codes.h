// Which way an animation is carried over to the user's shapes, and what kind of content these hold.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include <QString>

class Shape;

// The code is the tag of a template slide; it counts as a whole.
using AnimationClass = int;
constexpr AnimationClass noAnimationClass = -1;
namespace animation_class
{
enum : AnimationClass {
    WithShadow = 1,
    OneByOne,
    ThenStepBack,
    StressInTurn,
    AllWithOneClick,
    GatherGrowing,
    GatherShrinking,
    AnswerToClicks,
    GrowOnClicks,
    LightUpInTurn,
    LightUpAmongDimmed,
    ComeInTurn,
    FadeByLines,
    WipeByLines,
    RiseByLines,
    LinesWithoutClicks,
    TakeTurns,
    Cards,
    Marks,
    SwapPictures,
    TitleFirst,
    ColouredEchoes,
    Letters,
    Echoes,
    Pen,
    GatherFromStart,
    LeaderFirst,
    AllFromStart,
    LineUp,
    CountSeconds,
    CountUp,
};
} // namespace animation_class
AnimationClass animationClassOfStructureCode(const QString& code);

enum class ContentKind : int {
    None = -1,
    WidePoints = 1,    // several paragraphs, none indented
    WideOutline = 2,   // with indented ones under several
    WideParagraph = 3, // one paragraph
    WideTree = 4,      // with indented ones under one
    MixedPoints = 6,   // as 1, but the first is narrow
    NarrowOutline = 7, // as 2 to 4, with a narrow first paragraph
    NarrowParagraph = 8,
    NarrowTree = 9,
    NarrowPoints = 10, // as 1, all narrow
    Picture = 11,
    Other = 12
};
int textDisplayWidth(const QString& text); // two for each letter of Chinese, one for Latin ones
ContentKind textContentKind(drawing::AbstractShape* shape);
ContentKind shapeContentKind(Shape* shape);

enum class ListContent : int { None = -1, Pictures = 0, Texts = 1, Mixed = 2 };
ListContent shapeListContentKind(const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

bool isHeadItemUnitType(const QString& unitType); // "l_h_t": a part of a pair in a diagram
