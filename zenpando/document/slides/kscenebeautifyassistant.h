// Finds out which model the content of a slide belongs to, so that its pages and commands can be offered. Who inserts
// something marks beforehand what is there; the first model without a mark is the new one:
//
//     const KSceneBeautifyAssistant::Marks marks;
//     ... insert ...
//     KSceneBeautifyAssistant::extractModel(&type, &id);
//
// Types are those of shapeModelType, and "cover", "sectionTitle" and "endPage" for whole slides. By the id the same
// content is found again: for diagrams it is the unit's key. Without a model nothing is written.
#pragma once

#include <QString>

class Shape;
class _Slide;

class KSceneBeautifyAssistant
{
public:
    static void markSlideShape(); // of the current slide, in place of all earlier marks
    static void markSlideShape(_Slide* slide);
    static void clearShapeMark();
    static bool isShapeMarked(const Shape* shape); // groups never are; their members are

    class Marks
    {
    public:
        Marks() { markSlideShape(); }
        explicit Marks(_Slide* slide) { markSlideShape(slide); }
        ~Marks() { clearShapeMark(); }
        Marks(const Marks&) = delete;
        Marks& operator=(const Marks&) = delete;
    };

    static bool extractModel(Shape* shape, QString* type, QString* id);
    static bool extractModel(_Slide* slide, QString* type, QString* id);
    static bool extractModel(QString* type, QString* id); // of the current slide

    enum SceneSlideType : int { Cover = 1, SectionTitle = 2, EndPage = 3, OtherSlide = 4 };
    static SceneSlideType getSceneSlideType(_Slide* slide);
};
